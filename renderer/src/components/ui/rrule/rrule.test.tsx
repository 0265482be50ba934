/*
 * Drives the editor, the viewer and the schedule section through their visible controls and checks
 * the rule text or the words that come out. `Editor` plays the caller: it records each emitted
 * text in `emitted` and feeds it back as the new value, so several edits in a row build on each
 * other. The helpers find controls by their English names. Cases that depend on the day fake the
 * clock or use a start far in the past or future.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { dtstartFromDay } from '@/lib/rrule/rrule-utils';
import { RRuleEditor, type RRuleEditorProps, RRuleViewer, ScheduleSection } from '.';

// The queries below look for English labels and date formats.
beforeEach(() => showLanguage('en'));

/**
 * Shared by all the tests, so it has to be emptied after each; otherwise one test would see the
 * rules of another.
 */
const emitted: string[] = [];
afterEach(() => {
  emitted.length = 0;
});

/**
 * Starts open, unless a test passes `collapsible`. `value` and `onChange` come after the spread
 * and cannot be overridden.
 */
function Editor({ value, ...rest }: Partial<RRuleEditorProps> & { value: string }) {
  const [rule, setRule] = useState(value);
  const change = (next: string) => {
    emitted.push(next);
    setRule(next);
  };
  return <RRuleEditor collapsible={false} {...rest} value={rule} onChange={change} />;
}

/**
 * A name given as a string has to match in full, so "3" finds the third day and not the 13th.
 */
const button = (name: string) => screen.getByRole('button', { name });
/**
 * Each name is looked up after the press before it has been rendered, so a later press works on
 * the updated rule.
 */
const press = (...names: string[]) => {
  for (const name of names) fireEvent.click(button(name));
};
const choose = (name: string) => fireEvent.click(screen.getByRole('radio', { name }));
const enter = (field: string, value: string) =>
  fireEvent.change(screen.getByLabelText(field), { target: { value } });
/**
 * The click leaves the focus on the button, so Enter presses it a second time right away. The
 * Friday case expects this to count once: a second toggle would take Friday off again.
 */
async function pressThenEnter(name: string) {
  await userEvent.click(button(name));
  await userEvent.keyboard('{Enter}');
}
/**
 * The options exist once the list is open, hence two steps.
 */
async function repeatEvery(unit: string) {
  await userEvent.click(screen.getByRole('combobox', { name: 'Period' }));
  await userEvent.click(screen.getByRole('option', { name: unit }));
}

describe('RRuleEditor', () => {
  // Each row has the starting rule, one edit and the text expected last. Together they show what
  // an edit keeps: a preset keeps the count, a new frequency keeps the interval. Weekdays stay in
  // the order of picking, while days of the month and months are sorted.
  it.each<[from: string, edit: () => unknown, to: string]>([
    ['FREQ=WEEKLY;BYDAY=TU', () => press('Daily'), 'FREQ=DAILY'],
    ['FREQ=DAILY;COUNT=3', () => press('T/Th'), 'FREQ=WEEKLY;BYDAY=TU,TH;COUNT=3'],
    ['', () => press('Weekly'), 'FREQ=WEEKLY'],
    ['FREQ=DAILY', () => press('None'), ''],
    ['FREQ=DAILY;INTERVAL=3', () => repeatEvery('weeks'), 'FREQ=WEEKLY;INTERVAL=3'],
    ['FREQ=WEEKLY', () => press('Friday', 'Monday'), 'FREQ=WEEKLY;BYDAY=FR,MO'],
    ['FREQ=WEEKLY;BYDAY=FR,MO', () => press('Friday'), 'FREQ=WEEKLY;BYDAY=MO'],
    ['FREQ=WEEKLY;BYDAY=MO', () => pressThenEnter('Friday'), 'FREQ=WEEKLY;BYDAY=MO,FR'],
    ['FREQ=MONTHLY;BYMONTHDAY=20', () => press('3'), 'FREQ=MONTHLY;BYMONTHDAY=3,20'],
    ['FREQ=YEARLY;BYMONTH=6', () => press('Mar'), 'FREQ=YEARLY;BYMONTH=3,6'],
    ['FREQ=DAILY', () => enter('Interval', '999'), 'FREQ=DAILY;INTERVAL=999'],
    ['FREQ=DAILY', () => choose('After'), 'FREQ=DAILY;COUNT=10'],
    ['FREQ=DAILY;COUNT=3', () => choose('Never'), 'FREQ=DAILY'],
    [
      'FREQ=DAILY;UNTIL=20270101T235959Z',
      () => enter('Last day', '2027-06-15'),
      'FREQ=DAILY;UNTIL=20270615T235959Z',
    ],
    ['FREQ=DAILY;UNTIL=20270101T235959Z', () => enter('Last day', ''), 'FREQ=DAILY'],
    // A position without the days that it picks among would name a day that never comes.
    ['FREQ=MONTHLY;BYDAY=MO,TU;BYSETPOS=2', () => repeatEvery('day'), 'FREQ=DAILY'],
    ['FREQ=MONTHLY;BYDAY=MO,TU;BYSETPOS=2', () => press('15'), 'FREQ=MONTHLY;BYMONTHDAY=15'],
  ])('turns "%s" by %s into "%s"', async (from, edit, to) => {
    render(<Editor value={from} />);
    await edit();
    // Only the last text counts, as a case may press more than one button.
    expect(emitted.at(-1)).toBe(to);
  });

  it('makes the first Tuesday of a day of the month, then the last one', async () => {
    render(<Editor value="FREQ=MONTHLY;BYMONTHDAY=15" />);
    choose('Day of week');
    press('Tuesday');
    await userEvent.click(screen.getByRole('combobox', { name: 'Which one' }));
    await userEvent.click(screen.getByRole('option', { name: 'Last' }));
    // Two texts for three choices and a press: switching to "Day of week" emits nothing, and the
    // weekday takes the first ordinal by default.
    expect(emitted).toEqual(['FREQ=MONTHLY;BYDAY=1TU', 'FREQ=MONTHLY;BYDAY=-1TU']);
  });

  it('shows an nth weekday that it does not offer', () => {
    render(<Editor value="FREQ=MONTHLY;BYDAY=5TU" />);
    expect(screen.getByRole('combobox', { name: 'Which one' })).toHaveTextContent('5.');
  });

  it.each([
    ['FREQ=WEEKLY;BYDAY=TU', () => repeatEvery('week')],
    ['FREQ=MONTHLY;BYDAY=1MO', () => press('Monthly')],
    ['FREQ=MONTHLY;BYDAY=1MO,3MO', () => press('Monday')],
  ])('keeps "%s" when what is chosen is chosen again', async (value, choose) => {
    render(<Editor value={value} />);
    await choose();
    // Emitting the same text again is fine, as a pressed preset does; any other text would mean
    // that something was lost, such as the 3MO of 1MO,3MO.
    expect(emitted.filter((text) => text !== value)).toEqual([]);
  });

  it('names fixed dates where nothing recurs', () => {
    render(<Editor value="FREQ=DAILY" dates="28.12.2026" />);
    expect(screen.queryByText('28.12.2026')).toBeNull();
    press('None');
    expect(screen.getByText('28.12.2026')).toBeVisible();
  });

  it.each([
    ['Interval', '0'],
    ['Interval', '1000'],
    ['Interval', 'many'],
    ['Number of times', '0'],
  ])('refuses in "%s" the entry "%s"', (field, entry) => {
    // The rule has both an interval and a count, so that both fields are on the screen.
    render(<Editor value="FREQ=DAILY;INTERVAL=2;COUNT=5" />);
    // Read before the entry, to show afterwards that the field went back to it.
    const shown = screen.getByLabelText<HTMLInputElement>(field).value;
    enter(field, entry);
    expect(screen.getByLabelText(field)).toHaveDisplayValue(shown);
    expect(emitted).toEqual([]);
  });

  it('lets the interval be emptied on the way to another one', async () => {
    render(<Editor value="FREQ=DAILY;INTERVAL=12" />);
    const field = screen.getByLabelText('Interval');
    await userEvent.clear(field);
    expect(emitted).toEqual([]);
    await userEvent.type(field, '3');
    expect(emitted).toEqual(['FREQ=DAILY;INTERVAL=3']);
    await userEvent.clear(field);
    await userEvent.tab();
    // Leaving the empty field brings back the last valid interval, the 3 typed before.
    expect(field).toHaveDisplayValue('3');
  });

  it('keeps a date and a count that are not in force while their rule is edited', () => {
    render(<Editor value="FREQ=DAILY;COUNT=7" />);
    choose('Never');
    press('Weekly');
    choose('After');
    // The 7 outlives both "Never" and a change of preset. A fresh count would be 10.
    expect(emitted.at(-1)).toBe('FREQ=WEEKLY;COUNT=7');
  });

  it('offers no number of times that may be over already, unless the series has one', () => {
    // Reads the label around each radio button, in the order shown.
    const ends = () => screen.getAllByRole('radio').map((end) => end.parentElement?.textContent);
    const { unmount } = render(<Editor value="FREQ=DAILY" dtstart="2020-01-01" />);
    expect(ends()).toEqual(['Never', 'On date']);
    unmount();
    render(<Editor value="FREQ=DAILY;COUNT=7" dtstart="2020-01-01" />);
    // The count is out of force now but still remembered, so "After" remains on offer.
    choose('Never');
    expect(ends()).toEqual(['Never', 'On date', 'After']);
  });

  it('ends a series on a date after its usual number of times', () => {
    render(<Editor value="FREQ=WEEKLY" dtstart={dtstartFromDay('2999-01-01')} />);
    choose('On date');
    // The tenth weekly date counts the start as the first: nine weeks, or 63 days, after 1 January
    // is 5 March.
    expect(emitted).toEqual(['FREQ=WEEKLY;UNTIL=29990305T235959Z']);
  });

  it('shows a rule from outside also after the caller refused an edit', () => {
    const refuse = vi.fn();
    const editor = (value: string) => (
      <RRuleEditor collapsible={false} value={value} onChange={refuse} />
    );
    const { rerender } = render(editor('FREQ=DAILY'));
    press('Weekly');
    // The caller kept FREQ=DAILY, so the draft differs from the value until a new one arrives and
    // replaces it. Taking that over emits nothing, which is why `refuse` has a single call.
    rerender(editor('FREQ=MONTHLY'));
    expect(screen.getByText('Every month · no end')).toBeVisible();
    expect(refuse.mock.calls).toEqual([['FREQ=WEEKLY']]);
  });

  // The first last day falls between Thursday 3 and Tuesday 8 January. The second comes before the
  // series starts, so no date is left.
  it.each([
    ['2999-01-07', ['Tue, Jan 1, 2999', 'Thu, Jan 3, 2999']],
    ['2998-12-31', []],
  ])('lists no date after %s, the last day of the plan, nor that it has none', (lastDay, dates) => {
    render(<Editor value="FREQ=WEEKLY;BYDAY=TU,TH" dtstart="2999-01-01" lastDay={lastDay} />);
    expect(screen.queryAllByText(/^T\w+, Jan/).map(({ textContent }) => textContent)).toEqual(
      dates,
    );
    expect(screen.getByText('Every week Tu, Th')).toBeVisible();
    expect(screen.queryAllByText('No further dates')).toHaveLength(dates.length > 0 ? 0 : 1);
  });

  it('lists no past date in an editor that stays open overnight', () => {
    // Months count from 0, so this is Sunday 18 October 2026, half a minute before midnight.
    // Advancing by a minute makes it Monday.
    vi.useFakeTimers({ now: new Date(2026, 9, 18, 23, 59, 30) });
    // Registered at once, so the real timers return even if an assertion fails.
    onTestFinished(() => void vi.useRealTimers());
    render(<Editor value="FREQ=WEEKLY;BYDAY=SU" dtstart="2026-09-13" />);
    expect(screen.getByText('Sun, Oct 18')).toBeVisible();
    act(() => vi.advanceTimersByTime(60_000));
    expect(screen.queryByText('Sun, Oct 18')).toBeNull();
  });

  it('hides what belongs to a rule when nothing recurs', () => {
    render(<Editor value="FREQ=WEEKLY" />);
    expect(screen.getByText('Next')).toBeVisible();
    press('None');
    expect(screen.getByText('No recurrence')).toBeVisible();
    expect(screen.queryByText('Next')).toBeNull();
    expect(screen.queryByText('On days')).toBeNull();
  });

  it('begins as its summary and opens on demand', () => {
    render(<Editor value="FREQ=DAILY" collapsible />);
    expect(screen.getByText('Every day · no end')).toBeVisible();
    // While closed, the body with its chips is not rendered at all; the one button is the toggle.
    expect(screen.getAllByRole('button')).toHaveLength(1);
    press('Show schedule');
    expect(button('Weekdays')).toBeVisible();
    expect(button('Hide schedule')).toBeVisible();
  });

  it('edits the time of day beside the rule', () => {
    const onTime = vi.fn();
    render(<Editor value="FREQ=DAILY" scheduledTime="07:30" onScheduledTimeChange={onTime} />);
    enter('Time of day', '08:15');
    press('Clear');
    expect(onTime.mock.calls).toEqual([['08:15'], [null]]);
    // The time is no part of the rule text, so the rule must stay untouched.
    expect(emitted).toEqual([]);
  });
});

describe('RRuleViewer', () => {
  beforeEach(() => {
    // Just `Date` is faked, so timers keep running. It is 6 May 2026, five past midnight local
    // time, when the day in UTC can still be the 5th.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 6, 0, 5) });
  });
  afterEach(() => {
    vi.useRealTimers();
  });

  it('lists the next dates in the rhythm of the anchor', () => {
    render(<RRuleViewer value="FREQ=WEEKLY;INTERVAL=2" anchorDay="2026-04-27" />);
    // The anchor is a Monday, and the summary names that day although the rule has no BYDAY.
    fireEvent.click(button('Every 2 weeks Mo · no end'));
    const dates = within(screen.getByRole('region', { name: 'Next' })).getAllByText(/^Mo/);
    expect(dates.map((date) => date.textContent).slice(0, 2)).toEqual([
      'Mon, May 11',
      'Mon, May 25',
    ]);
    // Five is the badge's default when no `occurrenceCount` is given.
    expect(dates).toHaveLength(5);
  });

  it('says so when a series is over', () => {
    // The single date, 1 May, lies before the faked today.
    render(<RRuleViewer value="FREQ=DAILY;COUNT=1" anchorDay="2026-05-01" />);
    fireEvent.click(button('Every day · once'));
    expect(screen.getByText('No further dates')).toBeVisible();
  });

  it('shows an empty rule as text, and as no badge at all', () => {
    // A lone space counts as empty, too.
    const { container, rerender } = render(<RRuleViewer value=" " />);
    expect(container).toBeEmptyDOMElement();
    rerender(<RRuleViewer value={null} variant="detail" />);
    expect(screen.getByText('No recurrence')).toBeVisible();
  });
});

it('ScheduleSection shows the schedule and opens its editor', () => {
  // The blank time in the middle must be dropped, which leaves "08:00, 20:00" in the name of the
  // button.
  render(
    <ScheduleSection summary="Every day" times={['08:00', ' ', '20:00']}>
      <p>controls</p>
    </ScheduleSection>,
  );
  expect(screen.queryByText('controls')).toBeNull();
  fireEvent.click(screen.getByRole('button', { name: /^Every day.*08:00, 20:00.*Edit$/ }));
  expect(screen.getByText('controls')).toBeVisible();
  expect(screen.getByText('Close')).toBeVisible();
});
