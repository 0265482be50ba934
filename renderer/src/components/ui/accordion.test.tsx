/*
 * Checks when an accordion item mounts its content, hides it and drops it again. A small probe
 * prints what `useViewActive` tells the content, which shows whether a closed panel still counts
 * as active. Queries by role skip what is hidden from assistive technology, while those by label
 * or text still find it; the tests use this to tell hidden content from unmounted content.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';
import { useViewActive } from '@/lib/query/view-activity';
import { Accordion, AccordionItem } from './accordion';

const Reads = () => <output>{useViewActive() ? 'reads' : 'rests'}</output>;
const header = () => screen.getByRole('button', { name: 'Notes' });

it('renders its content when first opened and keeps drafts while closed', async () => {
  render(
    <Accordion>
      <AccordionItem id="notes" title="Notes">
        <input aria-label="draft" />
        <Reads />
      </AccordionItem>
    </Accordion>,
  );
  // Null from a label query means not mounted at all, rather than hidden.
  expect(screen.queryByLabelText('draft')).toBeNull();
  await userEvent.click(header());
  await userEvent.type(screen.getByRole('textbox', { name: 'draft' }), 'knee');
  expect(screen.getByRole('region', { name: 'Notes' })).toHaveTextContent('reads');

  await userEvent.click(header());
  expect(screen.queryByRole('textbox')).toBeNull();
  expect(screen.getByText('rests').closest('[inert]')).not.toBeNull();
  await userEvent.click(header());
  expect(screen.getByRole('textbox')).toHaveValue('knee');
});

it('draws its content out of sight for as long as the pointer rests on the header', async () => {
  render(
    <AccordionItem id="notes" title="Notes">
      <input aria-label="draft" />
    </AccordionItem>,
  );
  await userEvent.hover(header());
  // Hovering mounts the content before any click, but in a hidden `Activity`.
  expect(await screen.findByLabelText('draft')).not.toBeVisible();
  await userEvent.unhover(header());
  expect(screen.queryByLabelText('draft')).toBeNull();
});

it('can be controlled by its caller, and keeps its content mounted', async () => {
  const onToggle = vi.fn();
  const item = (open: boolean) => (
    <AccordionItem id="notes" title="Notes" open={open} onToggle={onToggle}>
      content
    </AccordionItem>
  );
  const { rerender } = render(item(false));
  await userEvent.click(header());
  expect(onToggle).toHaveBeenCalledWith('notes', true);
  // The click only reports: the `open` prop outranks the item's own state.
  expect(header()).toHaveAttribute('aria-expanded', 'false');
  // One open render is enough to keep the content mounted from then on.
  rerender(item(true));
  rerender(item(false));
  expect(screen.getByText('content')).toBeInTheDocument();
});
