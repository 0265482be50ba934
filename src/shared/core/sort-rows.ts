export type SortDirection = 'asc' | 'desc';

export interface Sortable<Row> {
  /** Having one is what makes a column sortable. */
  readonly sortValue?: (row: Row) => string | number | null | undefined;
}

/** A stable, sorted copy. Rows without a value come last in both directions. */
export function sortRows<Row>(
  rows: readonly Row[],
  column: Sortable<Row> | undefined,
  direction: SortDirection,
): Row[] {
  const sortValue = column?.sortValue;
  if (!sortValue) return [...rows];
  const { compare } = new Intl.Collator(undefined, { numeric: true, sensitivity: 'base' });
  const factor = direction === 'asc' ? 1 : -1;
  return rows
    .map((row) => ({ row, value: sortValue(row) ?? '' }))
    .sort(({ value: a }, { value: b }) => {
      if (a === '' || b === '') return Number(a === '') - Number(b === '');
      const areNumbers = typeof a === 'number' && typeof b === 'number';
      return factor * (areNumbers ? a - b : compare(String(a), String(b)));
    })
    .map(({ row }) => row);
}
