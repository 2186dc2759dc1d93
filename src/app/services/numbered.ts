/**
 * The server writes a record's number as 5 or as "5", here so and there so. Within the app it is a number, so that equal ids are
 * equal; codes stay texts, and so do the names by which the push node knows people, as it tells them itself. The reply itself is
 * changed: it is new.
 */
export function numbered<T>(reply: T): T {
  if (typeof reply !== 'object' || reply === null) return reply;
  const fields = reply as Record<string, unknown>;
  for (const [name, value] of Object.entries(fields)) {
    if (typeof value === 'object') numbered(value);
    else if (/(^|_)id$/.test(name) && !name.endsWith('push_id') && /^(0|[1-9]\d{0,14})$/.test(String(value))) fields[name] = Number(value);
  }
  return reply;
}
