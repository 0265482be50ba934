/*
 * Plays a list of three rows whose order lives in React state, each with an up and a down
 * `MoveButton`. The test drives the middle row to an end by keyboard and checks that its arrow
 * keeps the focus.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { MoveButton } from './move-button';

function Rows() {
  const [rows, setRows] = useState(['a', 'b', 'c']);
  // The row is taken out first, so `to` counts in the shortened list.
  const move = (row: string, to: number) => () =>
    setRows(rows.filter((other) => other !== row).toSpliced(to, 0, row));
  return (
    <ul>
      {rows.map((row, index) => (
        <li key={row}>
          <MoveButton
            direction="up"
            label={`raise ${row}`}
            isPossible={index > 0}
            onMove={move(row, index - 1)}
          />
          <MoveButton
            direction="down"
            label={`lower ${row}`}
            isPossible={index < 2}
            onMove={move(row, index + 1)}
          />
        </li>
      ))}
    </ul>
  );
}

it.each([
  ['raise b', 0],
  ['lower b', 2],
])('keeps the focus on the arrow of a row that has reached the end: %s', async (name, end) => {
  render(<Rows />);
  const arrow = screen.getByRole('button', { name });
  arrow.focus();
  // The first Enter brings b to the end; the second meets a button without a handler.
  await userEvent.keyboard('{Enter}{Enter}');
  expect(arrow).toHaveFocus();
  expect(arrow).toHaveAttribute('aria-disabled', 'true');
  expect(screen.getAllByRole('listitem')[end]).toContainElement(arrow);
});
