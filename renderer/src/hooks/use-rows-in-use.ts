import { useState } from 'react';

/** The rows, and after them those that were deleted elsewhere while they are in use. */
export function useRowsInUse<Row extends { readonly id: string }>(
  rows: readonly Row[],
  isInUse: (row: Row) => boolean,
): readonly Row[] {
  const [shown, setShown] = useState(rows);
  const kept = shown.filter((row) => isInUse(row) && !rows.some(({ id }) => id === row.id));
  const next = kept.length > 0 ? [...rows, ...kept] : rows;
  if (next.length !== shown.length || next.some((row, index) => row !== shown[index]))
    setShown(next);
  return next;
}
