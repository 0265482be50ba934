import type { MirrorRow } from '../../../persistence/sdk-storage';

/**
 * Marks that this computer sets on its own copies of rows. They are never sent, and the server's
 * version of a row wipes them out.
 */
const MARKS = {
  /**
   * A deleted row that the server has never had, because it was created and deleted while nothing
   * could be sent. Restoring it has to create it.
   */
  neverSent: '__neverSent',
  /** A row whose change was refused: the server may not have it at all. */
  unconfirmed: '__unconfirmed',
} as const;

export type RowMark = keyof typeof MARKS;

export const marked = (row: MirrorRow, mark: RowMark): MirrorRow => ({
  ...row,
  [MARKS[mark]]: true,
});

export const hasMark = (row: MirrorRow, mark: RowMark): boolean => row[MARKS[mark]] === true;

export function withoutMarks(row: MirrorRow): MirrorRow {
  const names: readonly string[] = Object.values(MARKS);
  return Object.fromEntries(Object.entries(row).filter(([name]) => !names.includes(name)));
}
