import { roundTo } from '@shared/core/numbers';
import type { ReactNode } from 'react';
import { type StatColumn, StatTable, type StatTableProps } from '@/components/ui/stat-table';
import { driftClass, signed } from '../lib/pack-format';

/** A signed figure in the tone of its direction. */
export function Drift({
  value,
  decimals = 1,
  unit = '',
}: {
  value: number | null;
  decimals?: number;
  unit?: string;
}) {
  return (
    <span className={driftClass(value && roundTo(value, decimals))}>
      {signed(value, decimals)}
      {value !== null && unit}
    </span>
  );
}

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
  const figure = aligned('right');
  return {
    text: aligned('left'),
    date: aligned('left', 'figures whitespace-nowrap'),
    figure,
    drift: (id: string, header: string, value: (row: Row) => number | null, decimals = 1) =>
      figure(id, header, (row) => <Drift value={value(row)} decimals={decimals} />),
  };
}

interface PackTableProps<Row> extends Omit<StatTableProps<Row>, 'columns'> {
  columns: (kinds: ReturnType<typeof columnKinds<Row>>) => readonly StatColumn<Row>[];
}

/** A `StatTable` whose columns take one line each. */
export function PackTable<Row>({ columns, ...table }: PackTableProps<Row>) {
  return <StatTable {...table} columns={columns(columnKinds<Row>())} />;
}
