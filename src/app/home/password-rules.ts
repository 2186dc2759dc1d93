/** One line of the checklist under a new password. */
export interface PasswordRule {
  /**
   * Several labels are alternatives, shown joined by " / ".
   */
  labels: string[];
  params?: object;
  met: (password: string) => boolean;
}

const digit: PasswordRule = { labels: ['HAS_NUMBER'], met: (text) => /[0-9]/.test(text) };
const lower: PasswordRule = { labels: ['HAS_LOWER_LETTER'], met: (text) => /[a-z]/.test(text) };
const upper: PasswordRule = { labels: ['HAS_UPPER_LETTER'], met: (text) => /[A-Z]/.test(text) };
/**
 * Whatever isn't an ASCII letter or digit counts, so a space or é does too.
 */
const special: PasswordRule = { labels: ['HAS_SPECIAL_CHARACTER'], met: (text) => /[^A-Za-z0-9]/.test(text) };
const letter: PasswordRule = { labels: ['HAS_LOWER_LETTER', 'HAS_UPPER_LETTER'], met: (text) => /[A-Za-z]/.test(text) };
/**
 * Met by a capital or a special character: both abC123 and abc12_ pass, abc123 doesn't.
 */
const upperOrSpecial: PasswordRule = { labels: ['HAS_UPPER_LETTER_OR_SPECIAL'], met: (text) => /[^a-z0-9]/.test(text) };

const levels: Record<number, PasswordRule[]> = {
  2: [digit, letter],
  3: [digit, lower, upperOrSpecial],
  4: [digit, lower, upper, special],
};

/** `length` and `level` as the server's settings hold them: an empty length asks for none, a missing one for 6. */
export function passwordRules({ length, level }: { length?: string; level?: string }): PasswordRule[] {
  // Number turns an empty string into 0, while a missing or unreadable length gives NaN and so 6.
  const asked = Number(length ?? NaN);
  const pwd_min_length = Number.isNaN(asked) ? 6 : asked;
  // Always lands on 2, 3 or 4: "9" is cut to 4, "1" raised to 2, and "0", empty or unreadable text
  // becomes 2.
  const rules = levels[Math.min(4, Math.max(2, parseInt(level ?? '', 10) || 2))];
  return [
    { labels: ['HAS_CHARACTER_LENGTH'], params: { pwd_min_length }, met: (text: string) => text.length >= pwd_min_length },
    ...rules,
  ].map((rule) => ({ ...rule, labels: rule.labels.map((label) => `EMPLOYEE_P.PASSWORD.${label}`) }));
}
