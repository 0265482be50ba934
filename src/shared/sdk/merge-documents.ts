/**
 * Joins what two people made of one JSON document: a prescription, a plan's meals, a questionnaire.
 * Each keeps what they have changed, item by item and field by field.
 */
import { canonicalJson, isSameJson } from '../core/canonical-json';
import { asArray, asRecord, isRecord, isText, parseJson, type UnknownRecord } from '../core/guards';
import { decodedDocument, listInBraces } from '../core/json-column';
import { finiteOrNull } from '../core/numbers';
import { memberMeanings, memberSums } from './schema/tables';

/** Whose version stands where both have changed the same thing. */
export type Winner = 'own' | 'latest';

type List = readonly unknown[];

/** Figures and flags may arrive as their text. */
const isTextOf = (text: unknown, value: unknown): boolean =>
  isText(text) && ['number', 'boolean'].includes(typeof value) && parseJson(text) === value;

const decoded = (value: unknown): unknown => listInBraces(value) ?? decodedDocument(value);

const TIME = /^\d{4}-\d\d-\d\d(T[\d:.]+(Z|[+-][\d:]+))?$/;

/** Other programs write days as their midnight, instants to the second, and no text as an empty one. */
function plain(value: unknown): unknown {
  if (value === '') return null;
  return isText(value) && TIME.test(value) ? Date.parse(value) || value : decoded(value);
}

export const isSameDocument = (a: unknown, b: unknown): boolean =>
  isSameJson(plain(a), plain(b)) || isTextOf(a, b) || isTextOf(b, a);

/** What `own` changed since `base`, on top of `latest`. */
export function mergeDocuments(
  own: unknown,
  base: unknown,
  latest: unknown,
  winner: Winner,
): unknown {
  return merge(decoded(own), decoded(base), decoded(latest), winner);
}

/** The same for what is written as a whole, such as a text. */
export function mergeWhole(own: unknown, base: unknown, latest: unknown, winner: Winner): unknown {
  if (isSameDocument(own, base)) return latest;
  return isSameDocument(latest, base) || winner === 'own' ? own : latest;
}

function merge(own: unknown, base: unknown, latest: unknown, winner: Winner): unknown {
  if (isSameJson(own, latest) || isSameJson(own, base)) return latest;
  if (isSameJson(latest, base)) return own;
  if (isRecord(own) && isRecord(latest)) {
    return mergeFields(own, asRecord(base), latest, winner);
  }
  if (Array.isArray(own) && Array.isArray(latest)) {
    return mergeLists(own, asArray(base), latest, winner);
  }
  return winner === 'own' ? own : latest;
}

/** Where one version means something else by them, such fields are taken from one version. */
function mergeMeanings(
  own: UnknownRecord,
  base: UnknownRecord,
  latest: UnknownRecord,
  winner: Winner,
): UnknownRecord {
  const changed = [...memberMeanings].filter(([name]) => !isSameJson(own[name], latest[name]));
  const merged = changed.flatMap(([name, meant]) => {
    const pick = (item: UnknownRecord) =>
      Object.fromEntries([name, ...meant.split(' ')].map((each) => [each, item[each]]));
    return Object.entries(asRecord(mergeWhole(pick(own), pick(base), pick(latest), winner)));
  });
  return Object.fromEntries(merged);
}

/**
 * A sum that follows the figures in two versions follows them in what was joined of both: nobody has
 * typed either, and neither fits the figures of the other.
 */
function joinedSums(joined: UnknownRecord, versions: readonly UnknownRecord[]): UnknownRecord {
  const sums = [...memberSums].flatMap(([name, counts]) => {
    const sumOf = (item: UnknownRecord) =>
      Object.entries(counts)
        .map(([part, count]) => count * (finiteOrNull(item[part]) ?? 0))
        .reduce((total, part) => total + part, 0);
    const follows = versions.every((each) => each[name] === Math.round(sumOf(each)));
    return follows ? [[name, Math.round(sumOf(joined))]] : [];
  });
  return Object.fromEntries(sums);
}

function mergeFields(
  own: UnknownRecord,
  base: UnknownRecord,
  latest: UnknownRecord,
  winner: Winner,
): UnknownRecord {
  const names = [...new Set([...Object.keys(latest), ...Object.keys(own)])];
  const merged = {
    ...Object.fromEntries(
      names.map((name) => [name, merge(own[name], base[name], latest[name], winner)]),
    ),
    ...mergeMeanings(own, base, latest, winner),
  };
  const fields = Object.fromEntries(
    Object.entries(merged).filter(([, value]) => value !== undefined),
  );
  return { ...fields, ...joinedSums(fields, [own, latest]) };
}

// --- lists ------------------------------------------------------------------------

/** Without ids, a template's goals are known by metric or field, and clips by file or address. */
const idOf = (item: unknown): unknown =>
  isRecord(item)
    ? (item.id ?? item.metric_key ?? item.field_definition_id ?? item.media_id ?? item.url)
    : undefined;
const textOf = (item: unknown): unknown => (isRecord(item) ? undefined : canonicalJson(item));

/** Items with the same key are versions of one another. */
type Keyed = ReadonlyMap<string, unknown>;

function mergeLists(own: List, base: List, latest: List, winner: Winner): List {
  const keyed = (items: List) => keyedAs(base, items);
  const [mine, before, theirs] = [keyed(own), keyed(base), keyed(latest)];
  const isReordered = (items: Keyed) => {
    const known = [...before.keys()].filter((key) => items.has(key));
    return known.join() !== [...items.keys()].filter((key) => before.has(key)).join();
  };
  const isTheirOrder = isReordered(theirs) && !isReordered(mine);
  const order = isTheirOrder ? joinOrders(theirs, mine) : joinOrders(mine, theirs);
  const mergeItem = [own, latest].every((items) => nameIn(base, items)) ? merge : mergeUnnamed;
  return order.flatMap((key) => {
    if (mine.has(key) && theirs.has(key)) {
      return [mergeItem(mine.get(key), before.get(key), theirs.get(key), winner)];
    }
    const left = mine.has(key) ? mine.get(key) : theirs.get(key);
    if (!before.has(key)) return [left];
    // One has removed the item, which counts unless the other has changed it.
    const isRemoved = isSameContent(left, before.get(key));
    return isRemoved || mine.has(key) !== (winner === 'own') ? [] : [left];
  });
}

/** What tells the items of both lists apart, if anything does. */
function nameIn(base: List, items: List): ((item: unknown) => unknown) | undefined {
  return [idOf, textOf].find((nameOf) => {
    const isUnique = (list: List) => {
      const names = new Set(list.map(nameOf));
      return names.size === list.length && !names.has(undefined) && !names.has(null);
    };
    const known = new Set(base.map(nameOf));
    // Ids that are made up at each reading identify nothing.
    const isRelated =
      known.size === 0 || items.length === 0 || items.some((item) => known.has(nameOf(item)));
    return isUnique(base) && isUnique(items) && isRelated;
  });
}

/** Known items go by their place in `base`. */
function keyedAs(base: List, items: List): Keyed {
  const nameOf = nameIn(base, items);
  if (!nameOf) return new Map(alignedWith(base, items));
  const places = new Map(base.map((item, index) => [nameOf(item), `#${index}`]));
  return new Map(items.map((item) => [places.get(nameOf(item)) ?? `+${nameOf(item)}`, item]));
}

/** Without the ids of list items, which may have been made up. */
function contentOf(value: unknown): unknown {
  if (Array.isArray(value)) {
    return value.map((item) => contentOf(isRecord(item) ? { ...item, id: undefined } : item));
  }
  if (!isRecord(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, contentOf(field)]));
}

const isSameContent = (a: unknown, b: unknown): boolean =>
  isSameJson(a, b) || isSameJson(contentOf([a]), contentOf([b]));

/**
 * Items without a name, such as the sets of an exercise, are known by their place. Where a list has
 * grown or shrunk, what is equal at both ends shows where that happened.
 */
function alignedWith(base: List, items: List): [string, unknown][] {
  const shorter = Math.min(base.length, items.length);
  let head = 0;
  while (head < shorter && isSameContent(base[head], items[head])) head++;
  let tail = 0;
  while (tail < shorter - head && isSameContent(base.at(-1 - tail), items.at(-1 - tail))) tail++;
  if (base.length === items.length) tail = 0;
  const added = new Map<string, number>();
  return items.map((item, index) => {
    if (index >= items.length - tail) return [`#${index + base.length - items.length}`, item];
    if (index < base.length - tail) return [`#${index}`, item];
    const text = canonicalJson(contentOf([item])) ?? '';
    const count = (added.get(text) ?? 0) + 1;
    added.set(text, count);
    return [`+${count} ${text}`, item];
  });
}

/** The order of `first`; what only `second` has follows whatever precedes it there. */
function joinOrders(first: Keyed, second: Keyed): readonly string[] {
  const order = [...first.keys()];
  let place = 0;
  for (const key of second.keys()) {
    const known = order.indexOf(key);
    if (known === -1) order.splice(place, 0, key);
    place = (known === -1 ? place : known) + 1;
  }
  return order;
}

const withId = (item: unknown, id: unknown): unknown =>
  isRecord(item) && id !== undefined ? { ...item, id } : item;

/**
 * Joins items that are known by their place. Ids that were made up here stay, since an editor may
 * hold on to them.
 */
const mergeUnnamed: typeof merge = (own, base, latest, winner) =>
  withId(mergeFigures(own, base, latest, winner), asRecord(own).id);

/**
 * The figures of a set belong together: from the weight of one version and the repetitions of the
 * other would come a set that nobody has prescribed.
 */
const mergeFigures: typeof merge = (own, base, latest, winner) => {
  const isPlain = (item: unknown): item is UnknownRecord =>
    isRecord(item) && !Object.values(item).some(Array.isArray);
  if (!isPlain(own) || !isPlain(latest) || !isRecord(base)) return merge(own, base, latest, winner);
  // Whoever reads a list may also write an old member under its newer name.
  const names = Object.keys(base).filter(
    (name) => name !== 'id' && !isSameJson(own[name], latest[name]),
  );
  const isEdited = (item: UnknownRecord) =>
    names.some((name) => name in item && !isSameJson(item[name], base[name]));
  if (!isEdited(own) || !isEdited(latest)) return mergeFields(own, base, latest, winner);
  return winner === 'own' ? own : latest;
};
