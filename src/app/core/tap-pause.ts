/** How many ms after a tap no other is taken. The build for the browser tests, which tap once, has a shorter one. */
export const TAP_PAUSE = 350;
