/** User rights on the pages of this area. */
export const rights = { workPermits: 7, certificates: 47, skills: 48, tests: 51 };
