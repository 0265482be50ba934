/*
 * Checks where the keyboard focus goes when a form closes whose opener was taken out of the
 * document meanwhile. Rows swaps a button for a form and back, so the button that gets the focus
 * is a new element, not the one that was pressed. Rows are also added while a form is open, which
 * shifts positions and shows that the opener is found again by more than its place in the list.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { FormButtons } from './form-buttons';

/**
 * Enter in the input submits the form, and its action is the same onClose that the cancel button
 * calls.
 */
function Form({ onClose }: { onClose: () => void }) {
  return (
    <form action={onClose}>
      <input aria-label="name" />
      <FormButtons isSaving={false} onCancel={onClose} />
    </form>
  );
}

/** The newest row comes first. A form stands where its button was. */
function Rows() {
  const [rows, setRows] = useState(['b', 'a']);
  // Holds the name of the row being edited, 'new' for the form that adds one, or undefined when no
  // form is open.
  const [open, setOpen] = useState<string>();
  // The length makes the name, so keys stay unique while the list grows: two rows give "row 2",
  // then three give "row 3".
  const add = () => setRows([`row ${rows.length}`, ...rows]);
  return (
    <div>
      {rows.map((row) =>
        row === open ? (
          <Form key={row} onClose={() => setOpen(undefined)} />
        ) : (
          <article key={row} aria-label={row}>
            <button type="button" onClick={() => setOpen(row)}>
              edit
            </button>
          </article>
        ),
      )}
      {open === 'new' ? (
        <Form
          onClose={() => {
            // The row is added as the form closes, so the "add" button comes back beneath a list
            // that has just changed.
            add();
            setOpen(undefined);
          }}
        />
      ) : (
        <button type="button" onClick={() => setOpen('new')}>
          add
        </button>
      )}
      <input type="button" hidden aria-label="arrive" onClick={add} />
    </div>
  );
}

const shown = (name: string) => screen.getByRole('button', { name });
/**
 * A DOM click, unlike one by userEvent, leaves the focus in the open form. The input is hidden, so
 * it is found by its label and not by role.
 */
const arrive = () => act(() => screen.getByLabelText('arrive').click());

it('goes back to the button of the same row, and to the one that adds another', async () => {
  render(<Rows />);
  // Looked up afresh at each call, since the button is unmounted while the form stands in its
  // place.
  const edit = () => screen.getByRole('article', { name: 'b' }).querySelector('button');
  edit()?.focus();
  await userEvent.keyboard('{Enter}');
  expect(screen.getByLabelText('name')).toHaveFocus();
  // Puts "row 2" above the open form, so row "b" moves from the first place to the second before
  // the form closes.
  arrive();
  await userEvent.keyboard('{Enter}');
  expect(edit()).toHaveFocus();

  shown('add').focus();
  // The second round starts from the focus the first one gave back, so it also covers an opener
  // that was itself mounted anew.
  for (const _ of [1, 2]) {
    await userEvent.keyboard('{Enter}');
    arrive();
    await userEvent.keyboard('{Enter}');
    expect(shown('add')).toHaveFocus();
  }
});
