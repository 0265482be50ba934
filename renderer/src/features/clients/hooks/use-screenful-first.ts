import { startTransition, useEffect, useState } from 'react';
import { afterPaint } from '@/lib/after-paint';

const SCREENFUL = 24;

/**
 * Of a new list, the rows at its top at once and the others in a later frame, so that neither step
 * takes a whole frame. A row that is shown already stays, and with it the scroll position.
 */
export function useScreenfulFirst<Row extends { readonly id: string }>(
  rows: readonly Row[],
): readonly Row[] {
  const [settled, setSettled] = useState(rows);
  // `useDeferredValue` would be done before the first paint, and leave it all the rows to lay out.
  useEffect(() => afterPaint(() => startTransition(() => setSettled(rows))), [rows]);
  if (settled === rows) return rows;
  const shown = new Set(settled.map(({ id }) => id));
  return rows.filter(({ id }, index) => index < SCREENFUL || shown.has(id));
}
