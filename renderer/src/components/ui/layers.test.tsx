import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useRef, useState } from 'react';
import { beforeEach, expect, it } from 'vitest';
import { AnchoredPopover } from './anchored-popover';
import { ConfirmDialog } from './confirm-dialog';
import { Select } from './select';
import { useLayerEscape } from './use-layer-escape';
import { useOutsidePress } from './use-outside-press';

/** A card beside its button, with a list and a confirmation of its own. */
function Card({ onClose }: { onClose: () => void }) {
  const layerRef = useRef<HTMLDivElement>(null);
  const [asks, setAsks] = useState(false);
  useLayerEscape(true, onClose);
  useOutsidePress(true, [layerRef], onClose);
  return (
    <AnchoredPopover contentRef={layerRef} role="dialog" aria-label="card">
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
    </AnchoredPopover>
  );
}

function Page() {
  const [open, setOpen] = useState(true);
  return (
    <>
      <p>page</p>
      <button type="button">elsewhere</button>
      {open && <Card onClose={() => setOpen(false)} />}
    </>
  );
}

const card = () => screen.queryByRole('dialog', { name: 'card' });

beforeEach(() => {
  render(<Page />);
});

it('closes a card on a press beside it, not on one in its list or confirmation', async () => {
  await userEvent.click(screen.getByRole('combobox'));
  await userEvent.click(screen.getByRole('option', { name: 'Active' }));
  expect(screen.getByRole('combobox')).toHaveTextContent('Active');
  await userEvent.click(screen.getByRole('button', { name: 'delete' }));
  await userEvent.click(screen.getByRole('button', { name: 'Bestätigen' }));
  expect(card()).toBeVisible();
  await userEvent.click(screen.getByText('page'));
  expect(card()).toBeNull();
});

it('keeps Tab in a card, and closes it when the focus goes elsewhere', async () => {
  await userEvent.click(screen.getByRole('combobox'));
  await userEvent.keyboard('{Escape}');
  for (const name of ['delete', '', 'delete']) {
    await userEvent.tab();
    if (name) expect(screen.getByRole('button', { name })).toHaveFocus();
    else expect(screen.getByRole('combobox')).toHaveFocus();
  }
  act(() => screen.getByRole('button', { name: 'elsewhere' }).focus());
  expect(card()).toBeNull();
});

it('closes what is on top first: the confirmation, then the card', async () => {
  await userEvent.click(screen.getByRole('button', { name: 'delete' }));
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('alertdialog')).toBeNull();
  expect(card()).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(card()).toBeNull();
});
