/*
 * Checks what a user notices in the table: the order of sorted rows, what a selection covers,
 * which page stays in view, and what a double click does to rows that move. The labels it looks
 * for are the German ones.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { type AdminColumn, AdminDataTable, type AdminDataTableProps } from './admin-data-table';

const columns: AdminColumn<string>[] = [
  { id: 'name', header: 'Name', cell: (name) => name, sortValue: (name) => name },
];
const table = (rows: string[], props?: Partial<AdminDataTableProps<string>>) => (
  <AdminDataTable
    columns={columns}
    rows={rows}
    rowKey={String}
    empty={{ title: 'None' }}
    {...props}
  />
);
/**
 * Heads have another ARIA role, so only body cells are read, row by row.
 */
const cells = () => screen.getAllByRole('cell').map((cell) => cell.textContent);

// Digits compare as numbers, so 9 comes before 10, and case doesn't count. The second click
// reverses the names but leaves the empty one at the end.
it('sorts like a person would, with empty values last in both directions', () => {
  render(table(['', 'Room 10', 'alice', 'Room 9', 'Bob']));
  fireEvent.click(screen.getByText('Name'));
  expect(cells()).toEqual(['alice', 'Bob', 'Room 9', 'Room 10', '']);
  fireEvent.click(screen.getByText('Name'));
  expect(cells()).toEqual(['Room 10', 'Room 9', 'Bob', 'alice', '']);
});

// At 30 rows a page, 32 rows leave two for the second page. The refresh drops row 31 and passes no
// selection, so the cell of row 30 is the only one left.
it('selects only the page in view, and keeps that page through a refresh but not a search', () => {
  const rows = Array.from({ length: 32 }, (_, index) => String(index));
  const selection = { selectedIds: new Set<string>(), onToggle: vi.fn(), onToggleAll: vi.fn() };
  const { rerender } = render(table(rows, { selection }));
  fireEvent.click(screen.getByText('Weiter'));
  fireEvent.click(screen.getByLabelText('Alle auswählen'));
  expect(selection.onToggleAll).toHaveBeenCalledWith(['30', '31']);
  rerender(table(rows.slice(0, 31)));
  expect(cells()).toEqual(['30']);
  rerender(table(rows, { scope: 'another search' }));
  expect(cells()[0]).toBe('0');
});

/**
 * Restoring removes the row, which moves the next one's button to the place just clicked.
 */
function Bin() {
  const [rows, setRows] = useState(['a', 'b', 'c']);
  const restore = (row: string) => setRows(rows.filter((each) => each !== row));
  return table(rows, {
    rowActions: (row) => [{ id: 'restore', label: 'Restore', onClick: () => restore(row) }],
  });
}

// `detail` is the browser's click count, so 2 marks the second half of a double click. Each press
// looks up the first button anew and would hit row b, yet two of the three rows must remain.
it('leaves the next row alone when a double click has taken the first away', () => {
  refuseStrayPresses();
  render(<Bin />);
  for (const detail of [1, 2]) {
    for (const press of ['mouseDown', 'click'] as const)
      fireEvent[press](screen.getAllByText('Restore')[0] ?? document.body, { detail });
  }
  expect(screen.getAllByText('Restore')).toHaveLength(2);
});
