import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { RemoveButton } from './remove-button';

function Rows() {
  const [rows, setRows] = useState(['a', 'b', 'c']);
  return (
    <ul>
      {rows.map((row) => (
        <li key={row} aria-label={row}>
          <button type="button">open</button>
          <RemoveButton
            icon="trash"
            label="remove"
            onClick={() => setRows(rows.filter((other) => other !== row))}
          />
        </li>
      ))}
    </ul>
  );
}

it('passes the focus on to the next row, or else to the last one', async () => {
  render(<Rows />);
  const removal = (row: string) =>
    within(screen.getByRole('listitem', { name: row })).getByRole('button', { name: 'remove' });
  removal('b').focus();
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(removal('c')).toHaveFocus());
  await userEvent.keyboard('{Enter}');
  await vi.waitFor(() => expect(removal('a')).toHaveFocus());
});
