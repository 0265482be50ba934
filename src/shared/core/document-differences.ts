/*
 * Walks two versions of a document together and returns one entry for each place where they part.
 * Values are decoded at every level, so JSON text equals its parsed form. Records are followed by
 * field; lists of records go to `listDifferences`, which pairs items and hands each pair back with
 * a longer path.
 */
import { isSameJson } from './canonical-json';
import { isRecord, textOrNull } from './guards';
import { decodedDocument } from './json-column';

/** A member of a document, or an item of a list: by its name, or else by its place, from 1. */
export type PathStep = { readonly field: string } | { readonly item: string | number };

export interface Difference {
  readonly path: readonly PathStep[];
  readonly own: unknown;
  readonly latest: unknown;
}

const nameOf = (item: unknown): string | null =>
  isRecord(item) ? (textOrNull(item.title) ?? textOrNull(item.name)) : null;

/** Where two versions of a value differ, down to single figures and texts. */
export function documentDifferences(
  given: unknown,
  against: unknown,
  path: readonly PathStep[] = [],
): readonly Difference[] {
  const [own, latest] = [decodedDocument(given), decodedDocument(against)];
  if (own === latest) return [];
  // A list with any plain value in it is not entered: `['a', 'b']` against `['a', 'c']` gives one
  // entry with both whole lists.
  if (Array.isArray(own) && Array.isArray(latest) && [...own, ...latest].every(isRecord)) {
    return listDifferences(own, latest, path);
  }
  // Missing and null count as equal here; a record against nothing is reported whole.
  if (!isRecord(own) || !isRecord(latest))
    return isSameJson(own ?? null, latest ?? null) ? [] : [{ path, own, latest }];
  return [...new Set([...Object.keys(latest), ...Object.keys(own)])].flatMap((field) =>
    documentDifferences(own[field], latest[field], [...path, { field }]),
  );
}

function listDifferences(
  own: readonly Readonly<Record<string, unknown>>[],
  latest: readonly Readonly<Record<string, unknown>>[],
  path: readonly PathStep[],
): readonly Difference[] {
  // Paired by id, so a mere change of order is no difference; items without an id are paired by
  // position.
  const keyed = (items: typeof own) => new Map(items.map((item, at) => [item.id ?? at, item]));
  const [mine, theirs] = [keyed(own), keyed(latest)];
  return [...new Set([...theirs.keys(), ...mine.keys()])].flatMap((key, at) => {
    const [item, other] = [mine.get(key), theirs.get(key)];
    // An unnamed item is numbered by its place among the joined keys: with a, b in `latest` and a,
    // c in `own`, c is 3.
    const step = { item: nameOf(other ?? item) ?? at + 1 };
    return documentDifferences(item, other, [...path, step]);
  });
}
