/*
 * Checks that a StoredTable merges five generated rows with written and removed ones, in stamp
 * order and without showing a replaced row.
 */
import { expect, test } from 'vitest';
import { type GeneratedRows, type Row, StoredTable } from './stored-table';

/**
 * Index 1 ends in .000010Z; the fixed width makes text order equal to time order.
 */
const stampAt = (index: number) => `2026-01-01T00:00:00.${String(index * 10).padStart(6, '0')}Z`;
const rowAt = (index: number): Row => ({ id: `g${index}`, updated_at: stampAt(index) });

const generated: GeneratedRows = {
  count: 5,
  at: rowAt,
  indexOf: (key) => (key.startsWith('g') ? Number(key.slice(1)) : -1),
  indexesOfUser: () => [0, 1, 3],
};

test('generated rows and written ones come in one order, and a written one replaces its like', () => {
  const table = new StoredTable('things', 'id');
  table.generate(generated);
  const between: Row = { id: 'a', updated_at: '2026-01-01T00:00:00.000015Z' };
  const changed: Row = { id: 'g0', updated_at: stampAt(9) };
  // Put before the earlier stamp of the next row, so the table has to sort its stored rows.
  table.put(changed);
  table.put(between);
  table.remove('g3');

  expect([...table.after('')]).toEqual([rowAt(1), between, rowAt(2), rowAt(4), changed]);
  expect([...table.after(stampAt(1))]).toHaveLength(4);
  expect(table.get('g0')).toBe(changed);
  // The size is 2 stored + 5 generated - 2 overtaken (g0 and g3) = 5.
  expect([table.get('g3'), table.size, table.latest()]).toEqual([undefined, 5, stampAt(9)]);
  expect([...table.rows()]).toHaveLength(5);
  expect([...table.rowsOfUser('kim')]).toEqual([rowAt(1)]);
});
