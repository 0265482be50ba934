/*
 * Lets a caller describe columns by kind: its function receives the three kinds, typed for the
 * row, and the list it returns goes to `StatTable` unchanged.
 */
import type { ReactNode } from 'react';
import { type StatColumn, StatTable, type StatTableProps } from './stat-table';

/**
 * Works in two steps: the first call fixes alignment and classes, the second takes id, header and
 * cell. `Row` is bound once here, so callers need not repeat it for each column.
 */
function columnKinds<Row>() {
  const aligned =
    (align: 'left' | 'right', className = '') =>
    (id: string, header: string, cell: (row: Row) => ReactNode): StatColumn<Row> => ({
      id,
      header,
      cell,
      align,
      className,
    });
  return {
    text: aligned('left'),
    date: aligned('left', 'figures whitespace-nowrap'),
    figure: aligned('right'),
  };
}

export interface FigureTableProps<Row> extends Omit<StatTableProps<Row>, 'columns'> {
  columns: (kinds: ReturnType<typeof columnKinds<Row>>) => readonly StatColumn<Row>[];
}

/** A `StatTable` whose columns take one line each. */
export function FigureTable<Row>({ columns, ...table }: FigureTableProps<Row>) {
  return <StatTable {...table} columns={columns(columnKinds<Row>())} />;
}
