/** Whether a tap counts however fast it follows another one: only the build for the browser tests says so. */
export const takesAllTaps = () => false;
