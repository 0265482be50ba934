/*
 * Tests the range picker, the inline date field and the date-time input through what a user sees
 * and what the callbacks receive. The picker runs inside a small parent that feeds each change
 * back. The inline field is tested mostly for when it saves: typing, picking, leaving and Escape
 * must each be told apart. Two kinds of event matter here: `fireEvent.blur` only sends the event,
 * while `field.blur()` really moves the focus.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { machineDayKey, todayLocalKey } from '@/lib/format';
import { type DateRange, DateRangePicker } from './date-range-picker';
import { DateTimeInput } from './date-time-input';
import { InlineDateField } from './inline-date-field';

/**
 * `vi.mock` is moved above the imports, so the object its factory uses must be created by
 * `vi.hoisted` to exist by then.
 */
const toasts = vi.hoisted(() => ({ error: vi.fn() }));
vi.mock('sonner', () => ({ toast: toasts }));

beforeEach(() => showLanguage('en'));

/**
 * Holds the range as a real parent would. Without it the second click on a day would still start
 * from the old range.
 */
function Picker({ start, onChange }: { start: DateRange; onChange?: (range: DateRange) => void }) {
  const [range, setRange] = useState(start);
  const change = (next: DateRange) => {
    setRange(next);
    onChange?.(next);
  };
  return <DateRangePicker value={range} onChange={change} />;
}

describe('DateRangePicker', () => {
  // Finds a day by its key, as the visible number can occur twice in a grid that also shows days
  // of neighbouring months. `expect.fail` throws, so the result is never null.
  const dayButton = (key: string) =>
    document.querySelector<HTMLButtonElement>(`[data-day="${key}"]`) ?? expect.fail(`no ${key}`);

  it('emits a preset of local days and shows it as chosen', async () => {
    const onChange = vi.fn();
    render(<Picker start={{}} onChange={onChange} />);
    await userEvent.click(screen.getByRole('button', { name: 'All time' }));
    expect(screen.getByRole('button', { name: 'All time', pressed: true })).toBeVisible();
    await userEvent.click(screen.getByRole('button', { name: 'Last 7 days' }));

    // Seven days with today included begin six days ago.
    const sixDaysAgo = new Date();
    sixDaysAgo.setDate(sixDaysAgo.getDate() - 6);
    expect(onChange).toHaveBeenCalledWith({ from: machineDayKey(sixDaysAgo), to: todayLocalKey() });
    expect(screen.queryByRole('dialog')).toBeNull();
  });

  it('stays open for the second day of a custom range', async () => {
    const onChange = vi.fn();
    // The calendar opens where the range ends, so an end in the present year puts the days clicked
    // below on screen. It also shows that the label names the year only when it is another one.
    const thisYear = new Date().getFullYear();
    render(<Picker start={{ from: '2020-05-04', to: `${thisYear}-05-10` }} onChange={onChange} />);
    await userEvent.click(screen.getByRole('button', { name: 'May 4, 2020 → May 10' }));
    // The range was complete, so this click starts a new one and leaves `to` out.
    await userEvent.click(dayButton(`${thisYear}-05-20`));
    expect(onChange).toHaveBeenLastCalledWith({ from: `${thisYear}-05-20` });
    expect(screen.getByRole('button', { name: 'May 20 → …' })).toBeVisible();

    // Earlier than the first click, so the two days swap places: May 12 becomes the start and May
    // 20 the end.
    await userEvent.click(dayButton(`${thisYear}-05-12`));
    expect(screen.getByRole('button', { name: 'May 12 → May 20' })).toHaveFocus();
    expect(screen.queryByRole('dialog')).toBeNull();
  });

  it('takes a typed first day, up to today, in whatever order the days are', async () => {
    const onChange = vi.fn();
    render(<Picker start={{}} onChange={onChange} />);
    // Sets the whole date in one change, then applies it with the button.
    const type = async (name: string, value: string) => {
      fireEvent.change(screen.getByLabelText(name), { target: { value } });
      await userEvent.click(screen.getByRole('button', { name: 'Use these days' }));
    };
    await userEvent.click(screen.getByRole('button', { name: 'All time' }));
    await type('First day', '2020-06-01');
    // With no range before, a first day alone is completed with today. The range is then whole and
    // the popover closes, which is why it is opened again below.
    expect(onChange).toHaveBeenLastCalledWith({ from: '2020-06-01', to: todayLocalKey() });
    await userEvent.click(screen.getByRole('button', { name: /Jun 1, 2020/ }));
    // May 1 as the last day lies before the first, June 1, so they are put in order.
    await type('Last day', '2020-05-01');
    expect(onChange).toHaveBeenLastCalledWith({ from: '2020-05-01', to: '2020-06-01' });
  });

  it('moves by arrow keys into the next month', async () => {
    render(<Picker start={{ from: '2026-05-28', to: '2026-05-30' }} />);
    await userEvent.click(screen.getByRole('button', { name: /May 30/ }));
    // Focusing a day sets the hovered state, hence `act`.
    act(() => dayButton('2026-05-30').focus());
    // Down adds a week, May 30 to June 6, and Right one day, to June 7.
    await userEvent.keyboard('{ArrowDown}{ArrowRight}');
    expect(dayButton('2026-06-07')).toHaveFocus();
    expect(screen.getByText('June 2026')).toBeVisible();
    // Only one day is in the tab order, however many the grid shows; the arrow keys reach the
    // others.
    expect(document.querySelectorAll('[data-day][tabindex="0"]')).toHaveLength(1);
  });
});

describe('InlineDateField', () => {
  const onSave = vi.fn<(day: string | null) => Promise<void>>();
  afterEach(() => {
    // Clears calls and prepared results, as `onSave` and the toasts are shared by the tests;
    // `open` then sets the result of `onSave` again.
    vi.resetAllMocks();
  });

  // The label is fixed, so the button is called "1 May" again even after another day was saved.
  const open = async (value: string | null = '2026-05-01') => {
    onSave.mockResolvedValue();
    render(<InlineDateField value={value} label="1 May" ariaLabel="Edit start" onSave={onSave} />);
    await userEvent.click(screen.getByRole('button', { name: 'Edit start: 1 May' }));
    return screen.getByLabelText<HTMLInputElement>('Edit start');
  };
  /** What the browser does when a segment is typed: each full date on the way is a change. */
  const type = (field: HTMLElement, ...dates: string[]) => {
    // The key press before each change marks it as typed; a change without one counts as a choice
    // in the picker.
    for (const value of dates) {
      fireEvent.keyDown(field, { key: '2' });
      fireEvent.change(field, { target: { value } });
    }
  };

  it('saves a day at once that was chosen in the picker, and only once', async () => {
    const field = await open();
    fireEvent.change(field, { target: { value: '2026-05-20' } });
    // Leaving the field after the choice must not save the same day again.
    fireEvent.blur(field);
    expect(onSave.mock.calls).toEqual([['2026-05-20']]);
    expect(await screen.findByRole('button', { name: 'Edit start: 1 May' })).toBeVisible();
  });

  // Each row holds the name of an ending and the action that causes it; both must save just once.
  it.each([
    ['Enter', (field: HTMLElement) => fireEvent.keyDown(field, { key: 'Enter' })],
    ['the loss of focus', (field: HTMLElement) => act(() => field.blur())],
  ])('saves a typed date on %s, not while it is being typed', async (_, end) => {
    const field = await open();
    type(field, '2026-05-15');
    // A look into another window: the field remains the page's active one.
    fireEvent.blur(field);
    // Typing 2027 digit by digit passes through the years 2, 20 and 202, each of which makes a
    // valid date.
    type(field, '0002-06-15', '0020-06-15', '0202-06-15', '2027-06-15');
    expect(onSave).not.toHaveBeenCalled();
    end(field);
    expect(onSave.mock.calls).toEqual([['2027-06-15']]);
    expect(await screen.findByRole('button', { name: 'Edit start: 1 May' })).toBeVisible();
  });

  it('saves nothing of a year that is still being typed', async () => {
    const field = await open();
    // A stop at year 26 is a full date to the browser, yet Enter neither saves it nor closes the
    // field.
    type(field, '0026-06-15');
    fireEvent.keyDown(field, { key: 'Enter' });
    expect(onSave).not.toHaveBeenCalled();
    expect(field).toBeVisible();
  });

  it('saves nothing after Escape, nor when nothing changed', async () => {
    const field = await open();
    type(field, '2027-06-15');
    await userEvent.keyboard('{Escape}');
    expect(screen.getByRole('button', { name: 'Edit start: 1 May' })).toHaveFocus();

    // Escape left the focus on the button, so Enter opens the field again, this time to be left
    // unchanged.
    await userEvent.keyboard('{Enter}');
    act(() => screen.getByLabelText('Edit start').blur());
    expect(screen.getByRole('button', { name: 'Edit start: 1 May' })).toBeVisible();
    expect(onSave).not.toHaveBeenCalled();
  });

  // The time part is dropped for display, and must not make the untouched field look changed.
  it('keeps a day that is stored as its midnight', async () => {
    const field = await open('2026-05-01T00:00:00Z');
    expect(field).toHaveValue('2026-05-01');
    act(() => field.blur());
    expect(onSave).not.toHaveBeenCalled();
  });

  it('leaves a day alone that changed elsewhere while the field was open', async () => {
    const field = (value: string) => (
      <InlineDateField value={value} label={value} ariaLabel="Edit start" onSave={onSave} />
    );
    const { rerender } = render(field('2026-05-01'));
    await userEvent.click(screen.getByRole('button', { name: 'Edit start: 2026-05-01' }));
    // The field was opened with May 1. Leaving it untouched must not write that day over the newer
    // May 20.
    rerender(field('2026-05-20'));
    await userEvent.tab();
    expect(screen.getByRole('button', { name: 'Edit start: 2026-05-20' })).toHaveTextContent(
      '2026-05-20',
    );
    expect(onSave).not.toHaveBeenCalled();
  });

  it('saves an emptied field as no day', async () => {
    const field = await open();
    type(field, '');
    fireEvent.keyDown(field, { key: 'Enter' });
    expect(onSave.mock.calls).toEqual([[null]]);
    await screen.findByRole('button', { name: 'Edit start: 1 May' });
  });

  it('keeps the entry and the focus when saving fails, for another try', async () => {
    const field = await open();
    // Applies to the first call only; the second falls back to the success set in `open`.
    onSave.mockRejectedValueOnce(new Error('offline'));
    type(field, '2027-06-15');
    fireEvent.keyDown(field, { key: 'Enter' });
    await vi.waitFor(() => expect(toasts.error).toHaveBeenCalledWith('Could not save'));
    expect(field).toHaveFocus();
    expect(field).toHaveValue('2027-06-15');

    fireEvent.keyDown(field, { key: 'Enter' });
    expect(onSave).toHaveBeenCalledTimes(2);
    expect(await screen.findByRole('button', { name: 'Edit start: 1 May' })).toBeVisible();
  });
});

it('DateTimeInput keeps what is half typed during a look into another window, not when it is left', () => {
  render(<DateTimeInput type="time" aria-label="Time" value={null} onChange={vi.fn()} />);
  const field = screen.getByLabelText<HTMLInputElement>('Time');
  field.focus();
  // The browser tells of no change before a time is whole.
  field.value = '13:45';
  fireEvent.blur(field);
  expect(field).toHaveValue('13:45');
  // Now the focus really leaves, so the field shows its `value` again, which is null and thus
  // empty.
  field.blur();
  expect(field).toHaveValue('');
});
