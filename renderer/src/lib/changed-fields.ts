import type { UnknownRecord } from '@shared/core/guards';

/** An edit sends only these, so that it doesn't undo what a colleague changed meanwhile. */
export function changedFields<Fields extends object>(
  next: Fields,
  before: Fields | UnknownRecord,
): Partial<Fields> {
  const changed: Partial<Fields> = {};
  for (const key in next)
    if (JSON.stringify(next[key]) !== JSON.stringify(before[key])) changed[key] = next[key];
  return changed;
}
