import { asText } from '../values';

/** Pictures and files are looked at, not decided on; who has changed a record last, and when, follows from what he has changed. */
const besides = /^(base64|src|attachments|(\w+_)?(updater|last_update_time|updated_(by|by_id|at|time)))$/;
const isStamp = /_(by|by_id|at|time)$/;
const isObject = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** A record as a text, without what nobody decides on; `ignored` names more of that. */
export const stateOf = (record: object, ignored?: RegExp): string =>
  JSON.stringify(record, (field, value) => (besides.test(field) || ignored?.test(field) ? undefined : value));

/** The same with states as texts; `ignored`: what doesn't matter to the step that is taken. */
export function changesIn(states: { now: string; before: string; mine: string; shows: string }, ignored?: RegExp): string[] {
  const read = (state: string) => JSON.parse(state, (field, value) => (ignored?.test(field) ? undefined : value));
  return changesByOthers(read(states.now), read(states.before), read(states.mine), read(states.shows));
}

/**
 * What others have changed in a record since it was read (`before`), by the names of its fields and lists: what is there `now`
 * neither stood there, nor is what the user has made of it (`mine`). Where he has changed a row himself, the server's stamps and
 * what it has filled in are his too. `shows`: the page by now; what he has made isn't stored yet, as long as it stands there.
 */
export function changesByOthers(now: unknown, before: unknown, mine: unknown, shows = mine, name = ''): string[] {
  if (!isObject(now) && !isObject(before)) {
    const [is, was, own, stays] = [now, before, mine, shows].map(asText);
    return is !== own && (is !== was || own !== stays) ? [name] : [];
  }
  const [current, former, own, shown] = [now, before, mine, shows].map((value) => (isObject(value) ? value : {}));
  const isNew = isObject(mine) && !isObject(before);
  const isOwn = (field: string) => !isObject(own[field]) && asText(own[field]) !== asText(former[field]);
  const isTouched = isNew || Object.keys(own).some(isOwn);
  const isFilledIn = (field: string) => isTouched && (isStamp.test(field) || (isNew && asText(own[field]) === ''));
  const fields = [...new Set([...Object.keys(current), ...Object.keys(former)])].filter((field) => !isFilledIn(field));
  const changes = fields.flatMap((field) => changesByOthers(current[field], former[field], own[field], shown[field], field));
  return changes.length && (Array.isArray(now) || Array.isArray(before)) ? [name] : changes;
}
