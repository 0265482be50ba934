/*
 * Plays quick, doubled and held presses against small pages and checks which of them count. A
 * press carries the click count that a browser would send, and the clock is moved by hand, so each
 * test sets both how the press is counted and how long ago the last one was. The guard is
 * installed once for the whole document. What it refuses shows in two ways: the page stays as it
 * was, or fireEvent returns false because the default action was cancelled.
 */
import { act, createEvent, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { Button, Dialog } from '@/components/ui';
import { CustomSelect } from '@/components/ui/custom-select';
import { RemoveButton } from '@/components/ui/remove-button';
import type { TabRequest } from '@/lib/tabs/tab';
import { openTab } from '@/stores/layout-store';
import { ignoreRestOfDoubleClick, refuseStrayPresses } from './double-click';

// Installed before anything is rendered and in force for all tests below, which is why they have
// to keep their presses apart in time.
refuseStrayPresses();

/**
 * The two lists behave differently on purpose. Remove buttons are keyed by index: once a is gone,
 * the same element reads "remove b". Pin buttons are keyed by row, so the elements themselves move
 * and another one comes to lie under the pointer.
 */
function Page() {
  const [isOpen, setOpen] = useState(false);
  const [rows, setRows] = useState(['a', 'b', 'c']);
  const without = (row: string) => rows.filter((each) => each !== row);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        open
      </button>
      <button type="button" onClick={() => openTab(help)}>
        help
      </button>
      <Dialog open={isOpen} onClose={() => setOpen(false)} aria-label="plan">
        text
      </Dialog>
      {rows.map((row, index) => (
        <RemoveButton
          // biome-ignore lint/suspicious/noArrayIndexKey: as the sets of an exercise
          key={index}
          icon="trash"
          label={`remove ${row}`}
          onClick={() => setRows(without(row))}
        />
      ))}
      {rows.map((row) => (
        <button key={row} type="button" onClick={() => setRows([row, ...without(row)])}>
          pin {row}
        </button>
      ))}
    </>
  );
}

const help: TabRequest = { id: 'help', type: 'help', title: 'Help', params: {} };
/**
 * The detail is the browser's click count: 1 for a first press, 2 for the second of a double
 * click, 0 for a click made by the keyboard. The click is sent even if the mouse down was
 * cancelled, as in a browser, so it has to be refused by itself.
 */
const press = (element: Element | null, detail: number) => {
  if (!element) throw new Error('Nothing is under the pointer');
  fireEvent.mouseDown(element, { detail });
  fireEvent.click(element, { detail });
};
const button = (name: string) => screen.getByRole('button', { name });
const backdrop = () => screen.getByRole('dialog').parentElement;

// Only the performance clock is fake. Timeouts stay real, and the publication below waits for
// them.
vi.useFakeTimers({ toFake: ['performance'] });
beforeEach(() => {
  // Longer than any pause within a test, so that the last press of one test isn't taken for the
  // first half of a double click in the next.
  vi.advanceTimersByTime(1000);
});

it('removes one row with each press of somebody who removes several', () => {
  render(<Page />);
  press(button('remove a'), 1);
  vi.advanceTimersByTime(300);
  // Counted as a second click, yet taken: the button is the same element, and 300 ms were enough
  // to see its new label.
  press(button('remove b'), 2);
  expect(screen.queryByRole('button', { name: 'remove b' })).toBeNull();
});

it('keeps the second press of a double click from what has appeared under the pointer', () => {
  render(<Page />);
  press(button('remove a'), 1);
  // No time has passed since the label changed, so this press was still meant for a.
  press(button('remove b'), 2);
  expect(button('remove b')).toBeVisible();
  // A count of 1 starts a new press, which is taken without any pause.
  press(button('remove b'), 1);
  expect(screen.queryByRole('button', { name: 'remove b' })).toBeNull();

  press(button('open'), 1);
  vi.advanceTimersByTime(400);
  // The backdrop wasn't there at the first press. Even 400 ms later, the second half of that
  // double click must not close the dialog.
  press(backdrop(), 2);
  expect(screen.getByRole('dialog')).toBeVisible();
  press(backdrop(), 1);
  press(button('remove c'), 2);
  expect(button('remove c')).toBeVisible();
  expect(screen.queryByRole('dialog')).toBeNull();

  press(button('help'), 1);
  press(button('remove c'), 2);
  expect(button('remove c')).toBeVisible();
});

it('presses nothing in the row that has taken the place of the one just pressed', () => {
  render(<Page />);
  const pins = () => screen.getAllByText(/pin/).map(({ textContent }) => textContent);
  press(button('pin b'), 1);
  vi.advanceTimersByTime(400);
  // After b has moved to the front the order is b, a, c, and a lies where b was. Were the press
  // taken, a would come first again. The 400 ms don't help here, since this is another element
  // than the one pressed.
  press(button('pin a'), 2);
  expect(pins()).toEqual(['pin b', 'pin a', 'pin c']);
  press(button('pin c'), 1);
  press(button('pin c'), 2);
  expect(pins()).toEqual(['pin c', 'pin b', 'pin a']);
});

function Meal() {
  const [isOpen, setOpen] = useState(false);
  return isOpen ? (
    <input />
  ) : (
    <button type="button" onClick={() => setOpen(true)}>
      lunch
    </button>
  );
}

it('leaves the focus to the field that has taken the place of the name just pressed, and marks a word there', () => {
  render(<Meal />);
  press(button('lunch'), 1);
  // False means that the default was cancelled. A mouse down on the bare page would otherwise take
  // the focus from the new field.
  expect(fireEvent.mouseDown(document.body, { detail: 2 })).toBe(false);
  // Within the field the second mouse down keeps its default, which marks the word.
  expect(fireEvent.mouseDown(screen.getByRole('textbox'), { detail: 2 })).toBe(true);
});

it('takes Enter right after a refused press, but no button is pressed by holding it', () => {
  render(<Page />);
  press(button('open'), 1);
  press(backdrop(), 2);
  // A count of 0 is the keyboard's click. The refusal just before concerned the pointer and must
  // not hold it up.
  press(button('remove a'), 0);
  expect(screen.queryByRole('button', { name: 'remove a' })).toBeNull();
  const enter = { key: 'Enter', repeat: true };
  expect(fireEvent.keyDown(button('remove b'), enter)).toBe(false);
});

it.each(['Enter', ' '])(
  'takes a second "%s" once there is time to see what the first did',
  (key) => {
    render(<Page />);
    // The click follows only if the key wasn't cancelled, as a browser would do it. The result is
    // therefore true for a press that went through.
    const strike = (name: string) =>
      fireEvent.keyDown(button(name), { key }) && fireEvent.click(button(name));
    expect(['pin c', 'pin c', 'remove c'].map(strike)).toEqual([true, true, true]);
    // Removing c has turned the very button just pressed into "remove a", so a second strike at
    // once would delete a row that nobody has looked at.
    expect(strike('remove a')).toBe(false);
    vi.advanceTimersByTime(300);
    expect(strike('remove a')).toBe(true);
    press(button('open'), 1);
    // The dialog is no button, and a key pressed on it keeps its default.
    expect(fireEvent.keyDown(screen.getByRole('dialog'), { key })).toBe(true);
  },
);

it('logs one set or sends one message when Enter is held or pressed twice in its field', () => {
  const take = vi.fn(ignoreRestOfDoubleClick);
  render(
    <>
      <input onKeyDown={take} />
      <textarea enterKeyHint="send" onKeyDown={take} />
    </>,
  );
  for (const field of screen.getAllByRole('textbox')) {
    // Lets the first Enter in the textarea count as a new one, not as the rest of those in the
    // input.
    vi.advanceTimersByTime(300);
    for (const repeat of [false, true, false]) fireEvent.keyDown(field, { key: 'Enter', repeat });
  }
  // Of three Enters in each field, first, held and pressed again, one reaches the handler: two
  // calls for two fields.
  expect(take).toHaveBeenCalledTimes(2);
  const newLine = { key: 'Enter', shiftKey: true, repeat: true };
  const taken = screen.getAllByRole('textbox').map((field) => fireEvent.keyDown(field, newLine));
  // Shift and Enter held down go on writing new lines in the textarea. The input has no lines, so
  // there the repetition is refused.
  expect(taken).toEqual([false, true]);
});

it('refuses a quick second Enter also where a busy page gets to it late', () => {
  const take = vi.fn(ignoreRestOfDoubleClick);
  render(<input onKeyDown={take} />);
  const field = screen.getByRole('textbox');
  const presses = [0, 100].map((pause) => {
    const press = createEvent.keyDown(field, { key: 'Enter' });
    // The two presses are stamped 100 ms apart but handled 400 ms apart. The time of the press has
    // to decide, not the time at which the page gets to it.
    Object.defineProperty(press, 'timeStamp', { value: performance.now() + pause });
    return press;
  });
  for (const press of presses) {
    fireEvent(field, press);
    vi.advanceTimersByTime(400);
  }
  expect(take).toHaveBeenCalledOnce();
});

/**
 * Busy for just one timeout. The loading state has ended before a second click arrives and can't
 * be what keeps it out.
 */
function Publication({ publish }: { publish: () => void }) {
  const [isBusy, setBusy] = useState(false);
  const run = async () => {
    setBusy(true);
    await new Promise((done) => setTimeout(done));
    publish();
    setBusy(false);
  };
  return (
    <Button loading={isBusy} onClick={run}>
      publish
    </Button>
  );
}

it('sets a button that is soon done to work only once', async () => {
  const publish = vi.fn();
  render(<Publication publish={publish} />);
  for (const detail of [1, 2]) {
    // A real press focuses the button; the simulated events don't.
    button('publish').focus();
    press(button('publish'), detail);
    // Five real milliseconds let the work finish, while the fake clock stands still between the
    // two presses.
    await act(() => new Promise((done) => setTimeout(done, 5)));
  }
  expect(publish).toHaveBeenCalledOnce();
});

it('leaves a list open that a double click has opened, and the field below an entry that one picks', () => {
  const options = [{ value: 'high', label: 'High' }];
  render(<CustomSelect aria-label="priority" value="" options={options} onChange={() => {}} />);
  render(<input />);
  for (const detail of [1, 2]) press(screen.getByRole('combobox'), detail);
  // Finding the option already shows that the second click didn't close the list.
  press(screen.getByRole('option'), 1);
  // Unlike the field that replaced the name of the meal, this one was there all along and merely
  // lies below the entry, so it must not get the second mouse down.
  expect(fireEvent.mouseDown(screen.getByRole('textbox'), { detail: 2 })).toBe(false);
});

it('picks nothing for a second Enter in the list that the first one has opened', () => {
  const options = [{ value: 'today', label: 'Today' }];
  const onChange = vi.fn();
  render(<CustomSelect aria-label="pause" value="" options={options} onChange={onChange} />);
  const select = screen.getByRole('combobox');
  const strike = () => fireEvent.keyDown(select, { key: 'Enter' }) && fireEvent.click(select);
  strike();
  // The first Enter opened the list. This one would pick its entry before anybody could read it.
  strike();
  expect(onChange).not.toHaveBeenCalled();
  vi.advanceTimersByTime(300);
  strike();
  expect(onChange).toHaveBeenCalledOnce();
});

/**
 * Each turn replaces the remove button, by its key, and leaving week 0 enables "today". Both are
 * changes to the page right after a press, but neither touches the button being pressed.
 */
function Diary() {
  const [week, setWeek] = useState(0);
  return (
    <>
      <Button onClick={() => setWeek(week - 1)}>back</Button>
      <Button disabled={week === 0} onClick={() => setWeek(0)}>
        today
      </Button>
      <output>{week}</output>
      <RemoveButton key={week} icon="trash" label="remove a meal" />
    </>
  );
}

it('turns a page with each quick press, whatever that removes or makes possible', () => {
  render(<Diary />);
  const pressOften = (name: string, times: number) => {
    button(name).focus();
    for (let detail = 1; detail <= times; detail++) press(button(name), detail);
  };
  // Back gives -1, today 0, and three quick presses of back -3. Any refused press would leave
  // another number.
  pressOften('back', 1);
  pressOften('today', 1);
  pressOften('back', 3);
  expect(screen.getByRole('status')).toHaveTextContent('-3');
});
