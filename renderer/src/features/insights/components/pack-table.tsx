/*
 * Extends the column builders of the figure table with a `drift` kind, whose cells show a signed,
 * toned change instead of a plain figure.
 */
import { roundTo } from '@shared/core/numbers';
import { columnKinds, type FigureTableProps } from '@/components/ui/figure-table';
import { StatTable } from '@/components/ui/stat-table';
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
  // The tone comes from the rounded value so that it fits the printed figure: 0.04 at one decimal
  // is classed as 0, not as a rise. Null skips the rounding and also drops the unit.
  return (
    <span className={driftClass(value && roundTo(value, decimals))}>
      {signed(value, decimals)}
      {value !== null && unit}
    </span>
  );
}

const packKinds = <Row,>() => {
  const kinds = columnKinds<Row>();
  return {
    ...kinds,
    drift: (id: string, header: string, value: (row: Row) => number | null, decimals = 1) =>
      kinds.figure(id, header, (row) => <Drift value={value(row)} decimals={decimals} />),
  };
};

/** A `FigureTable` that also has columns of changes. */
export const PackTable = <Row,>({
  columns,
  ...table
}: FigureTableProps<Row, ReturnType<typeof packKinds<Row>>>) => (
  <StatTable {...table} columns={columns(packKinds<Row>())} />
);
