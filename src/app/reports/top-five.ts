type Code = string | number;

/**
 * The codes that most rows carry, with their number. Of codes that are equally frequent, whole numbers come first, then those
 * that were met first: the order in which an object keeps its keys.
 */
export function topFive(rows: Record<string, unknown>[], field: string): { code: Code; nb: number }[] {
  const counts: Record<Code, { code: Code; nb: number }> = Object.create(null); // a code may be any word
  for (const row of rows) {
    const code = (row[field] ?? '') as Code;
    (counts[code] ??= { code, nb: 0 }).nb++;
  }
  return Object.values(counts)
    .sort((a, b) => b.nb - a.nb)
    .slice(0, 5);
}
