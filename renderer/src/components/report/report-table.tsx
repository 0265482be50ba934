import type { ReactNode } from 'react';
import { TableScroller } from '@/components/ui/table-scroller';
import { useShownRows } from '@/hooks/use-shown-rows';
import { cn } from '@/lib/cn';
import { asFigure } from '@/lib/format';

export interface ReportColumn<Row> {
  readonly header: string;
  readonly cell: (row: Row) => ReactNode;
  /** Figures are right-aligned, which is the default for all columns but the first. */
  readonly align?: 'left' | 'center' | 'right';
  readonly className?: string;
  readonly sort?: { readonly direction: 'asc' | 'desc' | null; readonly toggle: () => void };
}

interface ReportTableProps<Row> {
  columns: readonly ReportColumn<Row>[];
  rows: readonly Row[];
  rowKey: (row: Row) => string;
  /** Makes rows clickable, and the first cell a button for the keyboard. */
  onOpen?: (row: Row) => void;
  /** The key of the row that the page shows already. */
  current?: string;
  /** How many rows are added at a time: about a screenful. */
  batch?: number;
  /** Called when the last of the rows comes into view. */
  onEnd?: () => void;
}

const ALIGN = {
  left: 'not-first:pl-3 text-left',
  center: 'figures text-center',
  right: 'figures text-right',
} as const;
const ARIA_SORT = { asc: 'ascending', desc: 'descending', none: 'none' } as const;
const ARROWS = { asc: ' ↑', desc: ' ↓', none: '' } as const;

/** Rows are added as their place comes into view, so that thousands open and sort at once. */
export function ReportTable<Row>({
  columns,
  rows,
  rowKey,
  onOpen,
  current,
  batch = 30,
  onEnd,
}: ReportTableProps<Row>) {
  const { shown, endRef, showFirstBatch } = useShownRows(rows, batch, onEnd);

  const look = ({ align }: ReportColumn<Row>, index: number) =>
    cn(
      'border-hairline border-b pr-3 last:pr-0',
      ALIGN[align ?? (index === 0 ? 'left' : 'right')],
      // A long word widens the first column only as far as the table has room.
      index === 0 && 'wrap-break-word max-w-80',
    );

  return (
    <div className="relative">
      <TableScroller>
        <table className="w-full border-separate border-spacing-0">
          <thead className="sticky top-0 z-sticky bg-surface-1">
            <tr>
              {columns.map((column, index) => {
                const { header, sort } = column;
                const state = sort?.direction ?? 'none';
                const resort = () => {
                  showFirstBatch();
                  sort?.toggle();
                };
                return (
                  <th
                    key={header}
                    scope="col"
                    aria-sort={sort && ARIA_SORT[state]}
                    className={cn(
                      'h-8 font-medium text-2xs text-foreground-subtle uppercase tracking-[0.04em]',
                      look(column, index),
                    )}
                  >
                    {sort ? (
                      <button
                        type="button"
                        onClick={resort}
                        className="uppercase hover:text-foreground"
                      >
                        {header}
                        {ARROWS[state]}
                      </button>
                    ) : (
                      header
                    )}
                  </th>
                );
              })}
            </tr>
          </thead>
          <tbody>
            {shown.map((row) => (
              <tr
                key={rowKey(row)}
                onClick={onOpen && (() => onOpen(row))}
                className={cn(
                  'last:*:border-b-0',
                  rowKey(row) === current && 'bg-surface-2',
                  onOpen && 'cursor-pointer hover:bg-surface-2 hover:shadow-row',
                )}
              >
                {columns.map((column, index) => (
                  <td
                    key={column.header}
                    className={cn('h-8 py-1', look(column, index), column.className)}
                  >
                    {onOpen && index === 0 ? (
                      // Its click, by key as by pointer, bubbles to the row.
                      <button
                        type="button"
                        aria-current={rowKey(row) === current || undefined}
                        className="block max-w-full text-left font-medium"
                      >
                        {column.cell(row)}
                      </button>
                    ) : (
                      asFigure(column.cell(row))
                    )}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </TableScroller>
      <div ref={endRef} className="pointer-events-none absolute bottom-0 h-80 max-h-full w-px" />
    </div>
  );
}
