const SHOWN = 10;
const STEP = 5;

const range = (from: number, to: number) => Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => from + i);

/** The pages of a long table that have a button: the first ten, then five at a time. So 6 to 10 come twice, after 1 to 10. */
export const firstPages = (total: number) => range(1, Math.min(SHOWN, total));
export const laterPages = ([first]: number[], total: number) => range(first + STEP, Math.min(first + 2 * STEP - 1, total));
export const earlierPages = ([first]: number[]) => range(first - STEP, first - 1);
