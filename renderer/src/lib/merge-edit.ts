import { isSameDocument, mergeDocuments } from '@shared/core/merge-documents';
import { changedFields } from './changed-fields';

export interface MergedEdit<Fields> {
  readonly updates: Partial<Fields>;
  /** Documents as they were wanted here, where a colleague had changed the same item. */
  readonly lost?: Partial<Fields>;
}

/**
 * What an editor writes: its changes since `base`, on top of what a colleague may have stored
 * meanwhile. Null when nothing is left to write.
 */
export function mergeEdit<Fields extends object>(
  own: Fields,
  base: Fields,
  latest: Fields,
): MergedEdit<Fields> | null {
  const updates: Partial<Fields> = {};
  const lost: Partial<Fields> = {};
  const edited = changedFields(own, base);
  for (const key in edited) {
    const merge = (winner: 'own' | 'latest') =>
      typeof own[key] === 'object'
        ? (mergeDocuments(own[key], base[key], latest[key], winner) as Fields[typeof key])
        : own[key];
    const standing = merge('latest');
    const wanted = merge('own');
    if (!isSameDocument(standing, latest[key])) updates[key] = standing;
    if (!isSameDocument(standing, wanted)) lost[key] = wanted;
  }
  if (Object.keys(lost).length > 0) return { updates, lost };
  return Object.keys(updates).length > 0 ? { updates } : null;
}
