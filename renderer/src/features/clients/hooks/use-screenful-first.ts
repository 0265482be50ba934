import { useDeferredValue } from 'react';

const SCREENFUL = 24;

/**
 * Of a new list, the rows at its top at once and the others a moment later, so that neither step
 * takes a whole frame. A row that is shown already stays, and with it the scroll position.
 */
export function useScreenfulFirst<Row extends { readonly id: string }>(
  rows: readonly Row[],
): readonly Row[] {
  const settled = useDeferredValue(rows);
  if (settled === rows) return rows;
  const shown = new Set(settled.map(({ id }) => id));
  return rows.filter(({ id }, index) => index < SCREENFUL || shown.has(id));
}
