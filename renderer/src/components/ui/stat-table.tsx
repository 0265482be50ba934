/*
 * Renders rows of any type as a table whose columns say how to get a cell's content from a row.
 * Header and cells share one class function, so that they stay aligned. Content passes through
 * `asFigure` before it is checked for emptiness, and a dash fills what is left blank. Without rows
 * the `empty` content takes the place of the whole table, header included.
 */
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { asFigure, NO_VALUE as EM_DASH } from '@/lib/format/numbers';
import { NoneYet } from './none-yet';

export { EM_DASH };

export interface StatColumn<Row> {
  /** Stable, never the header's text. */
  id: string;
  header: string;
  /** Nothing or an empty text shows as a dash; a zero is a value. */
  cell: (row: Row) => ReactNode;
  /**
   * Left when omitted. Right also adds the `figures` class and keeps the content on one line.
   */
  align?: 'left' | 'right';
  className?: string;
  /** The header in full, where it is abbreviated. */
  title?: string;
}

export interface StatTableProps<Row> {
  columns: readonly StatColumn<Row>[];
  rows: readonly Row[];
  /** The row's own id: positions and texts change. */
  rowKey: (row: Row) => string;
  /** Shown in place of the table when there are no rows. */
  empty: ReactNode;
  /**
   * Called once for each row at every render; undefined adds no class.
   */
  rowClassName?: (row: Row) => string | undefined;
  className?: string;
  /**
   * Limits the height of the scrolling box, within which the head stays in view.
   */
  maxHeightClass?: string;
}

/**
 * React draws nothing for booleans, so a cell written as `condition && text` gets a dash when the
 * condition is false. The number 0 matches none of these tests and is shown.
 */
const isEmpty = (content: ReactNode): boolean =>
  content === null || content === undefined || content === '' || typeof content === 'boolean';

/** The figures behind a gauge or chart, in full. */
export function StatTable<Row>({
  columns,
  rows,
  rowKey,
  empty,
  rowClassName,
  className,
  maxHeightClass,
}: StatTableProps<Row>) {
  if (rows.length === 0) {
    return (
      <NoneYet className={className}>
        <p className={cn('text-2xs text-foreground-subtle', className)}>{empty}</p>
      </NoneYet>
    );
  }
  // The column's own classes come last, after those for spacing and alignment.
  const columnClass = ({ align, className: own }: StatColumn<Row>) =>
    cn(
      'pr-3 last:pr-0',
      align === 'right' ? 'figures whitespace-nowrap text-right' : 'text-left',
      own,
    );

  // The head sticks to the top of this box because the box is what scrolls. Borders are kept
  // separate since collapsed ones would not travel with the sticky cells.
  return (
    <div className={cn('overflow-auto', maxHeightClass, className)}>
      <table className="w-full border-separate border-spacing-0">
        <thead className="sticky top-0 z-sticky bg-surface-1">
          <tr>
            {columns.map((column) => (
              <th
                key={column.id}
                scope="col"
                title={column.title}
                className={cn(
                  'whitespace-nowrap border-hairline border-b pb-2 font-medium text-2xs text-foreground-subtle uppercase tracking-[0.04em]',
                  columnClass(column),
                )}
              >
                {column.header}
              </th>
            ))}
          </tr>
        </thead>
        <tbody>
          {rows.map((row) => (
            <tr key={rowKey(row)} className={cn('group', rowClassName?.(row))}>
              {columns.map((column) => {
                // Computed once and kept, as it is both tested and rendered.
                const content = asFigure(column.cell(row));
                return (
                  <td
                    key={column.id}
                    className={cn(
                      'border-hairline border-b pt-1.25 pb-1.5 group-last:border-b-0',
                      columnClass(column),
                    )}
                  >
                    {isEmpty(content) ? (
                      <span className="text-foreground-subtle">{EM_DASH}</span>
                    ) : (
                      content
                    )}
                  </td>
                );
              })}
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}
