/** How ids and amounts are called, and written. */
const kinds = [
  [/(^|_)id$/, /^(0|[1-9]\d*)$/],
  [/(^|_)((qty|quantity)(_|$)|(price|cost)$)/, /^-?(0|[1-9]\d*)(\.\d+)?$/],
];
const isNumber = (name: string, text: string) =>
  text.length <= 15 && !name.endsWith('push_id') && kinds.some(([names, numbers]) => names.test(name) && numbers.test(text));

/**
 * The server writes a record's number as 5 or as "5", and an amount as 12.5 or as "12.500", here so and there so. Within the app
 * they are numbers, so that equal ids are equal, and nobody reads thousands; codes stay texts, and so do the names by which the push
 * node knows people, as it tells them itself. The reply itself is changed: it is new.
 */
export function numbered<T>(reply: T): T {
  if (typeof reply !== 'object' || reply === null) return reply;
  const fields = reply as Record<string, unknown>;
  for (const [name, value] of Object.entries(fields)) {
    if (typeof value === 'object') numbered(value);
    else if (typeof value === 'string' && isNumber(name, value)) fields[name] = Number(value);
  }
  return reply;
}
