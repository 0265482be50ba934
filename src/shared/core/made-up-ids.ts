/**
 * Other apps store some items of a list without an id. The one that is made up here follows from the
 * item's name, so that it is the same at every reading: an edit has to find its item again.
 */
import { fnv1a } from './fnv1a';
import { textOrNull } from './guards';
import { WIRE_RAW, type WireRawCarrier } from './wire-raw';

/** In the form of a UUID that an application has made by its own rule. */
const uuidOf = (text: string): string =>
  ['a', 'b', 'c', 'd']
    .map((part) => fnv1a(part + text))
    .join('')
    .replace(/^(.{8})(.{4}).(.{3}).(.{3})/, '$1-$2-8$3-8$4-');

/** An id that no other item has, and marks it as taken. */
export function madeUpId(name: string, taken: Set<unknown>, idOf = uuidOf): string {
  let place = 1;
  while (taken.has(idOf(`${name} ${place}`))) place++;
  const id = idOf(`${name} ${place}`);
  taken.add(id);
  return id;
}

/**
 * What was read of a list, with such ids in place of those that are new at every call. `within` is the
 * id of the item that has the list, since one exercise may stand in two days.
 */
export function withMadeUpIds<Item extends WireRawCarrier & { readonly id: string }>(
  items: readonly Item[],
  within = '',
): Item[] {
  const stored = items.map((item) => item[WIRE_RAW] ?? {});
  const taken = new Set(stored.map(({ id }) => id));
  return items.map((item, index) => {
    const { id, name, exercise_id } = stored[index] ?? {};
    if (textOrNull(id)) return item;
    const title = textOrNull(name) ?? textOrNull(exercise_id) ?? '';
    return { ...item, id: madeUpId(within + title, taken) };
  });
}
