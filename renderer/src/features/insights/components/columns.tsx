/** The kinds of column in the pack's tables. `id` must be unique within a table. */
import type { ReactNode } from 'react';
import type { StatColumn } from '@/components/ui';
import { driftClass, signed } from '../lib/pack-format';

type Cell<Row> = (row: Row) => ReactNode;

export const text = <Row,>(id: string, header: string, cell: Cell<Row>): StatColumn<Row> => ({ id, header, cell });

export const figure = <Row,>(id: string, header: string, cell: Cell<Row>): StatColumn<Row> => ({ id, header, cell, align: 'right' });

/** A signed figure in the tone of its direction. */
export function Drift({ value, decimals = 1, unit = '' }: { value: number | null; decimals?: number; unit?: string }) {
  return (
    <span className={driftClass(value)}>
      {signed(value, decimals)}
      {value !== null && unit}
    </span>
  );
}

export const drift = <Row,>(id: string, header: string, value: (row: Row) => number | null, decimals = 1) =>
  figure<Row>(id, header, (row) => <Drift value={value(row)} decimals={decimals} />);
