import type { Where } from '../persistence/reader/query';
import type { Steps } from '../persistence/reader/read-memo';

/** Ids are random, so these select a quarter of the people each. */
const QUARTERS = [{ lt: '4' }, { gte: '4', lt: '8' }, { gte: '8', lt: 'c' }, { gte: 'c' }] as const;

/** Queries all profiles, of whom a large company has thousands, without blocking the event loop. */
export function* profileQuarters<Row>(
  read: (where: Where<'profiles'>) => readonly Row[],
): Steps<readonly Row[]> {
  const rows: Row[] = [];
  for (const id of QUARTERS) {
    rows.push(...read({ id }));
    yield;
  }
  return rows;
}
