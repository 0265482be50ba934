import { isText, isUuid, type UnknownRecord } from '@shared/core/guards';
import {
  isSameDocument,
  mergeDocuments,
  mergeWhole,
  type Winner,
} from '@shared/sdk/merge-documents';
import { changedFields } from './changed-fields';

export interface MergedEdit<Fields> {
  readonly updates: Partial<Fields>;
  /** What was wanted here where a colleague had changed the same text or item. */
  readonly lost?: Partial<Fields>;
}

const isDocument = (value: unknown): boolean => typeof value === 'object' && value !== null;

/** Forms write an empty text as null, and the other way round. */
const isEmpty = (value: unknown): boolean => value === '' || value === null || value === undefined;

function mergeField(own: unknown, base: unknown, latest: unknown, winner: Winner): unknown {
  if ([own, base, latest].some(isDocument)) return mergeDocuments(own, base, latest, winner);
  // A position, a figure or another exercise holds nobody's words.
  const hasWords = [own, latest].some((value) => isText(value) && !isUuid(value));
  if (!hasWords || (isEmpty(base) && isEmpty(latest))) return own;
  return mergeWhole(own, base, latest, winner);
}

/**
 * What an editor writes: its changes since `base`, on top of what a colleague may have stored
 * meanwhile. Null when nothing is left to write. Whoever changed one of the `joined` fields has changed
 * them all: another's target says nothing without its own unit.
 */
export function mergeEdit<Fields extends object>(
  own: Fields,
  base: Fields | UnknownRecord,
  latest: Fields | UnknownRecord,
  joined: readonly string[] = [],
): MergedEdit<Fields> | null {
  const updates: Partial<Fields> = {};
  const lost: Partial<Fields> = {};
  const edited = changedFields(own, base);
  const theirs = changedFields(latest, base);
  const overtaken = joined.some((name) => name in theirs) ? joined : [];
  for (const key in edited) {
    const stored = latest[key];
    const merge = (winner: Winner) =>
      (winner === 'latest' && overtaken.includes(key)
        ? stored
        : mergeField(own[key], base[key], stored, winner)) as Fields[typeof key];
    const standing = merge('latest');
    const wanted = merge('own');
    if (!isSameDocument(standing, stored)) updates[key] = standing;
    if (!isSameDocument(standing, wanted)) lost[key] = wanted;
  }
  if (Object.keys(lost).length > 0) return { updates, lost };
  return Object.keys(updates).length > 0 ? { updates } : null;
}
