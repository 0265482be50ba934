/*
 * Checks through simulated typing what Escape gives back in a text field, both in a controlled
 * React input and in one whose value is set from outside.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { restoreOnEscape } from './restore-on-escape';

restoreOnEscape();

function Name() {
  const [name, setName] = useState('Felix');
  return (
    <>
      <input aria-label="name" value={name} onChange={({ target }) => setName(target.value)} />
      <output>{name}</output>
    </>
  );
}

// In the second row Enter settles "Felixa", so Escape drops only the "b" typed after it.
it.each([
  ['what was there', 'a{Escape}', 'Felix'],
  ['what Enter has settled', 'a{Enter}b{Escape}', 'Felixa'],
])('gives back %s', async (_, keys, name) => {
  render(<Name />);
  await userEvent.click(screen.getByRole('textbox'));
  await userEvent.keyboard(keys);
  expect(screen.getByRole('textbox')).toHaveValue(name);
  // The output renders React's state, so this fails if only the DOM value was put back and React
  // did not hear of it.
  expect(screen.getByRole('status')).toHaveTextContent(name);
});

it('leaves what a form has filled in after the focus came', async () => {
  const fill = (field: HTMLInputElement | null) => {
    if (field) field.value = 'Felix';
  };
  // biome-ignore lint/a11y/noAutofocus: as a form that opens does
  render(<input ref={fill} autoFocus />);
  // Nothing has been typed yet. This key press itself records "Felix" as the value to return to,
  // so the later "a" can be undone.
  await userEvent.keyboard('{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('Felix');
  await userEvent.keyboard('a{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('Felix');
});
