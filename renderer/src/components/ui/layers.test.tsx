/*
 * Checks how a popover card, the list and confirmation inside it and the page around it share
 * presses, keys and focus. `Page` holds whether the card is open and `Card` whether it asks for
 * confirmation, so either goes away only when its callback changes that state. Each test starts
 * with the card already opened by a click.
 */
import { act, type RenderResult, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { beforeEach, expect, it } from 'vitest';
import { ViewActivity } from '@/lib/query/view-activity';
import { ConfirmDialog } from './confirm-dialog';
import { PopoverCard } from './popover-card';
import { Select } from './select';

/** A card beside its button, with a list and a confirmation of its own. */
function Card({ onClose }: { onClose: () => void }) {
  const [asks, setAsks] = useState(false);
  return (
    <PopoverCard onClose={onClose} aria-label="card">
      <Select aria-label="kind" options={[{ value: 'a', label: 'Active' }]} />
      <button type="button" onClick={() => setAsks(true)}>
        delete
      </button>
      <ConfirmDialog
        open={asks}
        title="Sure?"
        onConfirm={() => setAsks(false)}
        onCancel={() => setAsks(false)}
      />
    </PopoverCard>
  );
}

/**
 * The text and both buttons stand outside `ViewActivity`, so they stay reachable when `active` is
 * false.
 */
function Page({ active = true }: { active?: boolean }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <p>page</p>
      <button type="button" onClick={() => setOpen(true)}>
        open
      </button>
      <button type="button">elsewhere</button>
      <ViewActivity active={active}>{open && <Card onClose={() => setOpen(false)} />}</ViewActivity>
    </>
  );
}

/**
 * A query that gives null instead of throwing, so that tests can also assert that the card is
 * gone.
 */
const card = () => screen.queryByRole('dialog', { name: 'card' });

/**
 * Kept so that a test can render the same page again with other props.
 */
let page: RenderResult;

beforeEach(async () => {
  page = render(<Page />);
  await userEvent.click(screen.getByRole('button', { name: 'open' }));
});

it('closes a card on a press beside it, not on one in its list or confirmation', async () => {
  await userEvent.click(screen.getByRole('combobox'));
  await userEvent.click(screen.getByRole('option', { name: 'Active' }));
  expect(screen.getByRole('combobox')).toHaveTextContent('Active');
  await userEvent.click(screen.getByRole('button', { name: 'delete' }));
  await userEvent.click(screen.getByRole('button', { name: 'Bestätigen' }));
  // Picking an option and confirming were both presses inside the card's own layers, so it must
  // have survived them.
  expect(card()).toBeVisible();
  await userEvent.click(screen.getByText('page'));
  expect(card()).toBeNull();
});

it('keeps Tab in a card, and closes it when the focus goes elsewhere', async () => {
  expect(screen.getByRole('combobox')).toHaveFocus();
  // The nameless step stands for the combobox: from there Tab goes to "delete", wraps round to the
  // combobox, then reaches "delete" again.
  for (const name of ['delete', '', 'delete']) {
    await userEvent.tab();
    if (name) expect(screen.getByRole('button', { name })).toHaveFocus();
    else expect(screen.getByRole('combobox')).toHaveFocus();
  }
  // Focus is moved by script, without a press, so only the loss of focus can close the card.
  act(() => screen.getByRole('button', { name: 'elsewhere' }).focus());
  expect(card()).toBeNull();
});

it('closes what is on top first: the confirmation, then the card, whose opener has the focus', async () => {
  await userEvent.click(screen.getByRole('button', { name: 'delete' }));
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  // The first Escape may take only the confirmation; the second one below is for the card.
  expect(card()).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(card()).toBeNull();
  expect(screen.getByRole('button', { name: 'open' })).toHaveFocus();
});

it('leaves the keys to the page while its own tab is hidden', async () => {
  // `open` stays true across the new render, so the card is hidden rather than closed.
  page.rerender(<Page active={false} />);
  // Role queries skip inaccessible elements unless `hidden` is set. The blur takes the focus out
  // of the card, so the Tab that follows starts from the page.
  act(() => screen.getByRole('combobox', { hidden: true }).blur());
  await userEvent.tab();
  expect(screen.getByRole('button', { name: 'open' })).toHaveFocus();
});
