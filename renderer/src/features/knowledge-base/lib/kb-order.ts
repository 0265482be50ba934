import { writeForEach } from '@/lib/write-for-each';
import type { KBRow } from './kb-rows';

type Sibling = Pick<KBRow, 'id' | 'sort_order'>;

/** After a deletion the count alone could land in the middle of the list. */
export const nextSortOrder = (rows: readonly Sibling[]): number =>
  rows.reduce((next, { sort_order }) => Math.max(next, (sort_order ?? 0) + 1), rows.length);

/** Moves a row, numbers the list from 0, and writes the rows whose number changed. */
export async function persistKBReorder(
  rows: readonly Sibling[],
  from: number,
  to: number,
  update: (id: string, updates: { sort_order: number }) => Promise<unknown>,
): Promise<void> {
  const moved = rows.toSpliced(from, 1).toSpliced(to, 0, ...rows.slice(from, from + 1));
  const { failed } = await writeForEach(
    [...moved.entries()].filter(([sort_order, row]) => row.sort_order !== sort_order),
    async ([sort_order, { id }]) => update(id, { sort_order }),
  );
  if (failed[0]) throw failed[0].error;
}
