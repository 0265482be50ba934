/*
 * Renames through a small parent that feeds each new name back into the field, as a real caller
 * would.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { NameField } from './name-field';

function Day() {
  const [name, setName] = useState('Legs');
  return <NameField aria-label="Name" name={name} onRename={setName} />;
}

it('an emptied name waits for the new one during a look into another window, not when it is left', async () => {
  render(<Day />);
  const field = screen.getByLabelText('Name');
  await userEvent.clear(field);
  // The field remains the page's active one.
  fireEvent.blur(field);
  // The trailing blank has to survive the blur, though the parent was given "Upper" without it.
  await userEvent.keyboard('Upper ');
  fireEvent.blur(field);
  await userEvent.keyboard('body');
  expect(field).toHaveValue('Upper body');

  await userEvent.clear(field);
  await userEvent.tab();
  // Not "Upper body": the blurs above didn't end the entry, so "Legs" is still the name from
  // before it.
  expect(field).toHaveValue('Legs');
});
