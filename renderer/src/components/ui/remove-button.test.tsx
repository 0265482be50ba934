/*
 * Follows the keyboard focus through a list whose focused remove button vanishes with its row.
 * `Rows` drops a row at once or, with `waits`, first marks it as loading until its "server is
 * done" button is clicked. Both runs start with rows a, b and c: removing b must focus c, and
 * removing c, which has no next row, must focus a.
 */
import { render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it, vi } from 'vitest';
import { RemoveButton } from './remove-button';

function Rows({ waits }: { waits: boolean }) {
  const [rows, setRows] = useState(['a', 'b', 'c']);
  const [leaving, setLeaving] = useState<string>();
  const remove = (row: string) => setRows(rows.filter((other) => other !== row));
  return (
    <ul>
      {rows.map((row) => (
        <li key={row} aria-label={row}>
          <button type="button" onClick={() => remove(row)}>
            server is done
          </button>
          <RemoveButton
            icon="trash"
            label={`remove ${row}`}
            loading={row === leaving}
            onClick={() => (waits ? setLeaving(row) : remove(row))}
          />
        </li>
      ))}
    </ul>
  );
}

it.each([
  ['at once', false],
  ['after the server is done', true],
])(
  'passes the focus on to the same button of the next row, or else of the last one, %s',
  async (_, waits) => {
    render(<Rows waits={waits} />);
    const removal = (row: string) =>
      within(screen.getByRole('listitem', { name: row })).getByRole('button', { name: /remove/ });
    const remove = async (row: string) => {
      await userEvent.keyboard('{Enter}');
      if (!waits) return;
      const done = within(screen.getByRole('listitem', { name: row })).getByText('server is done');
      // A bare `click()` does not move the focus to this button, as a simulated user's click
      // would. The focus has to stay where the Enter key left it.
      done.click();
    };
    removal('b').focus();
    await remove('b');
    await vi.waitFor(() => expect(removal('c')).toHaveFocus());
    await remove('c');
    await vi.waitFor(() => expect(removal('a')).toHaveFocus());
  },
);
