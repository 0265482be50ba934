import { fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createPortal } from 'react-dom';
import { expect, it, vi } from 'vitest';
import { SearchInput } from '../ui/search-input';
import { AssignmentDialog } from './assignment-dialog';
import { LibraryCard } from './library-card';

const button = (name: string) => screen.getByRole('button', { name });

it('opens and deletes through separate targets, and shows its description on demand', async () => {
  const handlers = { onOpen: vi.fn(), onDelete: vi.fn() };
  const menu = createPortal(<button type="button">Move</button>, document.body);
  const texts = { title: 'Legs', description: 'Heavy', deleteLabel: 'Drop', editLabel: 'Edit' };
  render(<LibraryCard {...texts} {...handlers} libraryActions={menu} />);

  await userEvent.click(button('Move'));
  expect(screen.queryByRole('tooltip')).toBeNull();
  await userEvent.unhover(button('Move'));
  await userEvent.hover(button('Legs'));
  expect(screen.getByRole('tooltip')).toHaveTextContent('Heavy');
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('tooltip')).toBeNull();

  await userEvent.click(button('Drop: Legs'));
  expect(handlers.onOpen).not.toHaveBeenCalled();
  await userEvent.click(button('Edit: Legs'));
  expect([handlers.onOpen, handlers.onDelete].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
});

it('locks the assignment panel while it submits', async () => {
  const onClose = vi.fn();
  const panel = (submitting: boolean) => (
    <AssignmentDialog
      open
      title="Assign"
      hideModes={['template']}
      createNewContent={<input />}
      {...{ onClose, submitting }}
    />
  );
  const { rerender } = render(panel(true));
  expect(screen.getAllByRole('tab')).toHaveLength(2);
  expect(screen.getByRole('textbox')).toBeDisabled();
  await userEvent.keyboard('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  rerender(panel(false));
  await userEvent.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});

it.each([
  ['a date', 'Start', 1],
  ['the chosen template', 'Legs', 1],
  ['a template that is not chosen', 'Arms', 0],
  ['a longer text', 'Notes', 0],
  ['a search', 'Search', 0],
  ['what a field has opened', 'Popover', 0],
])('assigns with Enter in %s, %s: %i times', (_, label, times) => {
  const onEnter = vi.fn();
  const content = (
    <>
      <input type="date" aria-label="Start" />
      <input type="radio" aria-label="Legs" checked readOnly />
      <input type="radio" aria-label="Arms" />
      <textarea aria-label="Notes" />
      {createPortal(<input aria-label="Popover" />, document.body)}
      <SearchInput value="" placeholder="Search" onChange={vi.fn()} />
    </>
  );
  render(
    <AssignmentDialog
      open
      title="Assign"
      createNewContent={content}
      {...{ onClose: vi.fn(), onEnter }}
    />,
  );
  fireEvent.keyDown(screen.getByLabelText(label), { key: 'Enter' });
  expect(onEnter).toHaveBeenCalledTimes(times);
});
