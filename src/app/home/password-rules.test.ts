/*
 * Checks which passwords pass all the rules for given settings of length and level.
 */
import { passwordRules } from './password-rules';

describe('passwordRules', () => {
  // The last two rows cover the fallbacks: an empty length with a level below the range, and both
  // settings missing.
  const cases: [length: string | undefined, level: string | undefined, accepted: string[], refused: string[]][] = [
    ['6', '2', ['abc123', 'ABC123'], ['abcdef', '123456', 'ab123']],
    ['6', '3', ['abc12_', 'abC123'], ['abc123', 'ABC123']],
    ['6', '9', ['abC12_'], ['abC123', 'abc12_']],
    ['', '1', ['a1'], []],
    [undefined, undefined, ['abc123'], ['abc12']],
  ];
  it.each(cases)('length %s, level %s', (length, level, accepted, refused) => {
    const fits = (password: string) => passwordRules({ length, level }).every(({ met }) => met(password));
    expect(accepted.filter(fits)).toEqual(accepted);
    expect(refused.filter(fits)).toEqual([]);
  });
});
