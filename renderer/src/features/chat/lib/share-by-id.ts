import { asRecord } from '@shared/core/guards';
import { isSameList } from '@shared/core/same-list';
import { replaceEqualDeep } from '@/lib/query/view-query';

/**
 * Structural sharing for lists that shift. The cache's own compares by position, so one new
 * message would give every row a new identity and render all of them again.
 */
export function shareById(previous: unknown, next: unknown): unknown {
  if (!Array.isArray(previous) || !Array.isArray(next)) return replaceEqualDeep(previous, next);
  const known = new Map(previous.map((item) => [asRecord(item).id, item]));
  const shared = next.map((item) => replaceEqualDeep(known.get(asRecord(item).id), item));
  return isSameList(shared, previous) ? previous : shared;
}
