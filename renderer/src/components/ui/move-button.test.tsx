import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { MoveButton } from './move-button';

function Rows() {
  const [rows, setRows] = useState(['a', 'b', 'c']);
  return (
    <ul>
      {rows.map((row, index) => (
        <li key={row}>
          <MoveButton
            direction="up"
            label={`raise ${row}`}
            isPossible={index > 0}
            onMove={() => setRows([row, ...rows.filter((other) => other !== row)])}
          />
        </li>
      ))}
    </ul>
  );
}

it('keeps the focus on the arrow of a row that has reached the end', async () => {
  render(<Rows />);
  const raise = screen.getByRole('button', { name: 'raise b' });
  raise.focus();
  await userEvent.keyboard('{Enter}{Enter}');
  expect(raise).toHaveFocus();
  expect(raise).toHaveAttribute('aria-disabled', 'true');
  expect(screen.getAllByRole('listitem')[0]).toContainElement(raise);
});
