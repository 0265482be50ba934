/*
 * Operates the selects from outside, by roles, clicks, keys and the handle that a form library
 * holds. The first part covers the plain selects, alone, in a form and in a dialog; the last
 * covers the one with a filter. Where a test passes a fixed value, the caller never takes over a
 * pick, so only the callback can show it. Where it passes a default or keeps state, the trigger
 * shows the result.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { createRef, useState } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { CustomSelect } from './custom-select';
import { Dialog } from './dialog';
import { InlineSelect } from './inline-select';
import { SearchableSelect } from './searchable-select';
import { Select } from './select';
import type { SelectRefHandle } from './select-handle';

/**
 * Dinner's title is for the tooltip; its option is still found by the label alone.
 */
const MEALS = [
  { value: 'b', label: 'Breakfast' },
  { value: 'l', label: 'Lunch' },
  { value: 'd', label: 'Dinner', title: 'late' },
];

/**
 * Throws if there is more than one combobox on the page.
 */
const trigger = () => screen.getByRole('combobox');
/**
 * The query returns null for a missing list, where getByRole would throw.
 */
const isOpen = () => screen.queryByRole('listbox') !== null;
/**
 * Expects a closed list, because a click on the trigger toggles it.
 */
const pick = async (name: string) => {
  await userEvent.click(trigger());
  await userEvent.click(screen.getByRole('option', { name }));
};

describe.each([
  ['Select', Select],
  ['InlineSelect', InlineSelect],
])('%s in a form', (_, Control) => {
  it('gives a pick to whoever reads the form at once, keeps it, and follows a reset', async () => {
    const field = createRef<SelectRefHandle>();
    // Runs inside onChange and so reads the handle before the pick has been rendered.
    const read = vi.fn(() => field.current?.value);
    render(<Control ref={field} options={MEALS} defaultValue="b" onChange={read} />);
    // Assigning calls the setter of the handle, as a form library does when it writes a value.
    const write = (value: string) => act(() => void Object.assign(field.current ?? {}, { value }));
    await pick('Dinner');
    expect(read).toHaveReturnedWith('d');
    // Writes what is there already, which must leave the pick in place.
    write('d');
    expect(trigger()).toHaveTextContent('Dinner');
    // A different value is a real reset, and the trigger has to follow.
    write('l');
    expect(trigger()).toHaveTextContent('Lunch');
  });

  it('is left when the focus leaves it, not when its list closes', async () => {
    const onBlur = vi.fn();
    render(<Control options={MEALS} defaultValue="b" onBlur={onBlur} />);
    await pick('Dinner');
    // Picking closes the list, but that must not count as leaving the field.
    expect(onBlur).not.toHaveBeenCalled();
    await userEvent.tab();
    expect(onBlur).toHaveBeenCalledOnce();
  });
});

describe('Select', () => {
  it('shows what its caller says, also when the caller refuses a pick', async () => {
    const onChange = vi.fn();
    render(<Select options={MEALS} value="b" name="meal" onChange={onChange} />);
    await pick('Lunch');
    // The event carries the pick, although the value passed in stays "b".
    expect(onChange.mock.calls[0]?.[0]).toMatchObject({
      target: { value: 'l', name: 'meal', type: 'select-one' },
    });
    expect(trigger()).toHaveTextContent('Breakfast');
  });

  it('is named by its label, as is its list, and describes its error', async () => {
    render(<Select options={MEALS} label="Meal" hint="any" error="Choose one" placeholder="…" />);
    // The hint is given too, yet the error alone makes up the description.
    expect(screen.getByRole('combobox', { name: 'Meal' })).toHaveAccessibleDescription(
      'Choose one',
    );
    expect(trigger()).toHaveTextContent('…');
    await userEvent.click(trigger());
    expect(screen.getByRole('listbox', { name: 'Meal' })).toBeVisible();
  });

  // The first key merely opens the list at Breakfast, so the second arrow reaches Lunch. Letters
  // work from the closed trigger as well. Tab takes the entry reached, while Escape leaves the old
  // choice.
  it.each([
    ['{ArrowDown}{ArrowDown}{Enter}', 'Lunch'],
    ['{Enter}{End}{Enter}', 'Dinner'],
    [' {ArrowDown} ', 'Lunch'],
    ['di{Enter}', 'Dinner'],
    ['{ArrowDown}{ArrowDown}{Tab}', 'Lunch'],
    ['{ArrowDown}{ArrowDown}{Escape}', 'Breakfast'],
  ])('works by keyboard: %s leads to %s', async (keys, label) => {
    render(<Select options={MEALS} defaultValue="b" />);
    trigger().focus();
    await userEvent.keyboard(keys);
    expect(isOpen()).toBe(false);
    expect(trigger()).toHaveTextContent(label);
  });

  // The word "lupins" starts like Lunch and then departs from it, so a partial match must not
  // survive the later letters.
  it.each(['80{Enter}', '80{Tab}', 'lupins{Enter}', 'lupins{Tab}'])(
    'picks nothing for a word that begins no entry: %s',
    async (keys) => {
      const onPick = vi.fn();
      render(<Select options={MEALS} value="d" onChange={onPick} />);
      await userEvent.tab();
      await userEvent.keyboard(keys);
      expect(onPick).not.toHaveBeenCalled();
    },
  );

  it('is left with Tab, also without any entries', async () => {
    render(<Select options={[]} />);
    await userEvent.tab();
    // There is no entry to move to or pick, and Tab must still move on.
    await userEvent.keyboard('{ArrowDown}{ArrowDown}{Tab}');
    expect(trigger()).not.toHaveFocus();
  });

  it('keeps its list during a look into another window, not when the focus goes elsewhere', async () => {
    render(
      <>
        <Select options={MEALS} defaultValue="b" />
        <input />
      </>,
    );
    await userEvent.tab();
    await userEvent.keyboard('{Enter}{ArrowDown}');
    // Only the event is sent; the trigger remains the active element, as it does when the window
    // loses the focus.
    fireEvent.blur(trigger());
    await userEvent.keyboard('{Enter}');
    expect(trigger()).toHaveTextContent('Lunch');
    // Opens the list again, which the pick had closed.
    await userEvent.keyboard('{ArrowDown}');
    // Here another element really becomes active, so the list has to close.
    act(() => screen.getByRole('textbox').focus());
    expect(isOpen()).toBe(false);
  });

  it('takes a space for a part of the label that is being typed', async () => {
    const options = ['Body fat', 'Body weight'].map((label) => ({ value: label, label }));
    render(<Select options={options} />);
    await userEvent.tab();
    // "body" fits both entries, so the space must not pick one; the "w" after it decides.
    await userEvent.keyboard('body w{Enter}');
    expect(trigger()).toHaveTextContent('Body weight');
  });

  it('finds a colleague by surname, and first by the name that comes first', async () => {
    const options = ['Emre Demir', 'Lina Vogt', 'Dana Lindner'].map((label) => ({
      value: label,
      label,
    }));
    render(<Select options={options} />);
    await userEvent.click(trigger());
    // No label begins with "lind", but one surname does.
    await userEvent.keyboard('lind{Enter}');
    expect(trigger()).toHaveTextContent('Dana Lindner');
    // Enter opens the list. "d" begins Demir in the first entry and Dana in the last, and the
    // start of the whole label wins.
    await userEvent.keyboard('{Enter}d{Enter}');
    expect(trigger()).toHaveTextContent('Dana Lindner');
  });

  it('does not open while disabled, nor stay open', async () => {
    const { rerender } = render(<Select options={MEALS} disabled />);
    await userEvent.click(trigger());
    expect(isOpen()).toBe(false);
    rerender(<Select options={MEALS} />);
    await userEvent.click(trigger());
    // Disabled while its list is open, which has to close it.
    rerender(<Select options={MEALS} disabled />);
    expect(isOpen()).toBe(false);
  });

  it('closes its list alone: by Escape or a press beside it, not the dialog around it', async () => {
    const onClose = vi.fn();
    render(
      <Dialog open onClose={onClose} title="Plan">
        <p>text</p>
        <Select options={MEALS} />
      </Dialog>,
    );
    await userEvent.click(trigger());
    // The first Escape is used up by the list and must not reach the dialog.
    await userEvent.keyboard('{Escape}');
    expect(isOpen()).toBe(false);
    await userEvent.click(trigger());
    await userEvent.click(screen.getByText('text'));
    expect(isOpen()).toBe(false);
    await pick('Lunch');
    // Covers all three ways of closing the list: Escape, a press beside it and a pick.
    expect(onClose).not.toHaveBeenCalled();
    // With the list closed, the same key now belongs to the dialog.
    await userEvent.keyboard('{Escape}');
    expect(onClose).toHaveBeenCalledOnce();
  });
});

it('CustomSelect emits the bare value', async () => {
  const onChange = vi.fn();
  render(<CustomSelect options={MEALS} value="b" onChange={onChange} />);
  await pick('Dinner');
  // The value itself arrives, not an event with a target.
  expect(onChange).toHaveBeenCalledWith('d');
});

/**
 * The last entry is disabled and has a hint, for the test of what can't be picked.
 */
const TRIGGERS = [
  { value: 'idle', label: 'No workout', group: 'training' },
  { value: 'ends', label: 'Contract ends', group: 'contract' },
  { value: 'paid', label: 'Last payment', group: 'contract', hint: 'not yet', disabled: true },
];
const GROUPS = [
  { key: 'training', label: 'Training' },
  { key: 'contract', label: 'Contract' },
];

/**
 * Keeps the value, so that a pick shows on the trigger. The empty start matches no option.
 */
function TriggerPage() {
  const [value, setValue] = useState('');
  return (
    <SearchableSelect
      label="Trigger"
      options={TRIGGERS}
      groups={GROUPS}
      value={value}
      onChange={setValue}
    />
  );
}

describe('SearchableSelect', () => {
  it('filters while typing, picks by Enter and restores the focus', async () => {
    render(<TriggerPage />);
    await userEvent.click(screen.getByRole('combobox', { name: 'Trigger' }));
    // Capitals and the space at the end must not matter to the search.
    await userEvent.keyboard('ENDS ');
    const list = screen.getByRole('listbox');
    expect(within(list).getAllByRole('option')).toHaveLength(1);
    // A group in which nothing was found loses its heading too.
    expect(within(list).queryByText('Training')).toBeNull();
    await userEvent.keyboard('{Enter}');
    expect(isOpen()).toBe(false);
    expect(trigger()).toHaveTextContent('Contract ends');
    // Typing had moved the focus to the filter field.
    expect(trigger()).toHaveFocus();
  });

  // The last row opens the list again with a letter and deletes it; Tab then has to leave the
  // earlier choice as it was.
  it.each([
    ['ends{Enter}', 'Contract ends'],
    ['ends{Tab}', 'Contract ends'],
    ['ends{Enter}w{Backspace}{Tab}', 'Contract ends'],
  ])('takes what is typed before its list is open: %s leads to %s', async (keys, label) => {
    render(<TriggerPage />);
    trigger().focus();
    await userEvent.keyboard(keys);
    expect(isOpen()).toBe(false);
    expect(trigger()).toHaveTextContent(label);
  });

  it('finds Lena by her name, not Helena, who stands above her', async () => {
    const onChange = vi.fn();
    const options = ['Helena Kurz', 'Lena Wolf'].map((label) => ({ value: label, label }));
    render(<SearchableSelect options={options} value="Helena Kurz" onChange={onChange} />);
    trigger().focus();
    // "lena" is also part of Helena, so both stay in the list, and the label that begins with it
    // has to win over the first and chosen one.
    await userEvent.keyboard('lena{Tab}');
    expect(onChange).toHaveBeenCalledWith('Lena Wolf');
  });

  it('keeps what is typed while nothing is found: the next field would take it for the old choice', async () => {
    render(<TriggerPage />);
    trigger().focus();
    // Tab finds nothing to pick and stays in the filter field, so the digits land behind the word.
    await userEvent.keyboard('nobody{Tab}62');
    expect(document.activeElement).toHaveValue('nobody62');
  });

  it('leads to the first entry found, also when the chosen one is among them', async () => {
    render(<TriggerPage />);
    await userEvent.click(trigger());
    await userEvent.click(screen.getByRole('option', { name: 'Contract ends' }));
    // All three labels contain an "n", so the chosen one remains in the list and still must not be
    // preferred to the first.
    await userEvent.keyboard('{ArrowDown}n{Enter}');
    expect(trigger()).toHaveTextContent('No workout');
  });

  it('shows what can not be picked, and does not pick it', async () => {
    render(<TriggerPage />);
    await userEvent.click(screen.getByRole('combobox', { name: 'Trigger' }));
    await userEvent.click(screen.getByRole('option', { name: /Last payment/ }));
    expect(isOpen()).toBe(true);
    // Narrows the list to the disabled entry, which Enter must refuse just as the click was
    // refused.
    await userEvent.keyboard('payment{Enter}');
    expect(isOpen()).toBe(true);
  });
});
