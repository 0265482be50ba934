/*
 * Checks the form controls and the error view as a user meets them: by role, accessible name and
 * description, with real typing, clicks and tabbing. Small stateful wrappers stand in for callers
 * where a control needs its value fed back. Much of it guards the focus, which is lost when an
 * element is mounted anew or removed. Expected texts that come from the catalogue are German, so
 * the shared i18n instance has to be in German when those tests run.
 */
import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type FormEvent, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import { Button } from './button';
import { ErrorState } from './error-state';
import { Input } from './input';
import { SearchInput } from './search-input';
import { Switch } from './switch';
import { Textarea } from './textarea';

it('describes a field by its error, else by its hint', () => {
  const { rerender } = render(<Input id="mail" label="Mail" hint="Work address" />);
  const field = screen.getByRole('textbox', { name: 'Mail' });
  expect(field).toHaveAccessibleDescription('Work address');
  // The element found before the rerender is checked again below, so the error has to reach the
  // same input rather than a new one.
  rerender(<Input id="mail" label="Mail" hint="Work address" error="Not complete" />);
  expect(field).toHaveAccessibleDescription('Not complete');
  expect(field).toBeInvalid();
  expect(screen.queryByText('Work address')).toBeNull();
});

/**
 * Feeds the typed text back and reports an error as long as it contains an x. It passes neither
 * label nor hint, so the field starts bare and the error is the first thing to appear around it.
 */
function Reps({ as: Box }: { as: typeof Input | typeof Textarea }) {
  const [text, setText] = useState('');
  return (
    <Box
      aria-label="Reps"
      value={text}
      error={text.includes('x') ? 'Not a number' : undefined}
      onChange={({ target }: { target: { value: string } }) => setText(target.value)}
    />
  );
}

it.each([Input, Textarea])('lets a typo be corrected in place (%#)', async (as) => {
  render(<Reps as={as} />);
  await userEvent.click(screen.getByRole('textbox'));
  await userEvent.keyboard('1x');
  expect(screen.getByRole('textbox')).toHaveAccessibleDescription('Not a number');
  // Typed at whatever has the focus, without another click. If the error had mounted the field
  // anew, these keys would miss it and the value would stay at 1x.
  await userEvent.keyboard('{Backspace}2');
  expect(screen.getByRole('textbox')).toHaveValue('12');
});

it('keeps the words of a text with several lines apart', () => {
  // A single-line input drops line breaks from its value, which would join the words as
  // "hurtsShort"; a space has to take the place of the break.
  render(<Input value={'Knee hurts\nShort break'} readOnly />);
  expect(screen.getByRole('textbox')).toHaveValue('Knee hurts Short break');
});

it('counts what a text area holds', () => {
  // `maxLength` limits only what a user types, so a value from the caller can be longer: 12
  // letters against 10 are shown in full count and marked as too many.
  render(<Textarea maxLength={10} value="abcdefghijkl" readOnly />);
  expect(screen.getByText('12/10')).toHaveClass('text-danger-ink');
});

it('refuses presses of a busy button, which keeps the focus', async () => {
  const onClick = vi.fn();
  const save = (loading: boolean) => (
    <Button loading={loading} onClick={onClick}>
      Save
    </Button>
  );
  const { rerender } = render(save(false));
  await userEvent.tab();
  rerender(save(true));
  const button = screen.getByRole('button', { name: 'Save', busy: true });
  // Turns off user-event's own check of `pointer-events`, so that the click is sent whatever the
  // styles say and the button itself has to refuse it.
  await userEvent.click(button, { pointerEventsCheck: 0 });
  expect(onClick).not.toHaveBeenCalled();
  // Enter goes to the focused element, so this press tests the keyboard's way to the same handler.
  await userEvent.keyboard('{Enter}');
  expect(onClick).not.toHaveBeenCalled();
  rerender(save(false));
  // The button got the focus before it became busy and must still have it afterwards, as the same
  // element.
  expect(button).toHaveFocus();
});

/**
 * Starts with text, since the button that empties the search is there only while there is
 * something to empty.
 */
function Search() {
  const [text, setText] = useState('squat');
  return <SearchInput value={text} onChange={setText} />;
}

it('empties a search and keeps the focus in it', async () => {
  render(<Search />);
  await userEvent.click(screen.getByRole('button', { name: 'Leeren' }));
  expect(screen.getByRole('textbox')).toHaveValue('');
  expect(screen.getByRole('textbox')).toHaveFocus();
  // The pressed button disappears with the text, so the focus would be lost if it were not moved
  // to the field.
  expect(screen.queryByRole('button')).toBeNull();
});

it('never submits the form around a search', async () => {
  // Prevents the default because jsdom does not implement real form submission; the test would
  // then fail by its assertion alone.
  const onSubmit = vi.fn((event: FormEvent) => event.preventDefault());
  const onEnter = vi.fn();
  render(
    <form onSubmit={onSubmit}>
      <SearchInput value="" onChange={() => {}} onEnter={onEnter} />
      <Button type="submit">Save</Button>
    </form>,
  );
  // Enter in a text field submits the form around it unless the key's default action is prevented,
  // so the submit button makes this a real case.
  await userEvent.type(screen.getByRole('textbox'), '{Enter}');
  expect(onEnter).toHaveBeenCalledOnce();
  expect(onSubmit).not.toHaveBeenCalled();
});

it('switches by itself unless the caller keeps the state', async () => {
  const onCheckedChange = vi.fn();
  render(
    <>
      <Switch aria-label="own" defaultChecked onCheckedChange={onCheckedChange} />
      <Switch aria-label="kept" checked={false} onCheckedChange={onCheckedChange} />
    </>,
  );
  await userEvent.click(screen.getByRole('switch', { name: 'own' }));
  await userEvent.click(screen.getByRole('switch', { name: 'kept' }));
  // Both report the state that is asked for: the first goes from on to off, the second asks for
  // on. The second then stays off, because its caller never changes `checked`.
  expect(onCheckedChange.mock.calls).toEqual([[false], [true]]);
  expect(screen.getByRole('switch', { name: 'own' })).not.toBeChecked();
  expect(screen.getByRole('switch', { name: 'kept' })).not.toBeChecked();
});

it("never shows an error's raw message", async () => {
  // Carries a technical message and a status, the two things that must not reach the screen.
  const failure = Object.assign(new Error('SQLITE_BUSY at Object.<anonymous>'), { status: 500 });
  const onRetry = vi.fn();
  const { container } = render(<ErrorState error={failure} onRetry={onRetry} />);
  expect(container).not.toHaveTextContent(/SQLITE|500/);
  await userEvent.click(screen.getByRole('button'));
  // Called with no arguments at all: the click event must not leak into a retry function that
  // takes optional parameters.
  expect(onRetry).toHaveBeenCalledWith();
});

it('shows a headline that repeats the message only once', () => {
  // The headline differs from the message only by the spaces around it, so the two are compared
  // trimmed. The anchored pattern below would fail if the sentence stood there twice.
  render(<ErrorState variant="compact" title=" No sleep data " message="No sleep data" />);
  expect(screen.getByRole('alert')).toHaveTextContent(/^No sleep data$/);
  expect(screen.queryByRole('button')).toBeNull();
});

it('shows below a labelled field why the form is not submitted', async () => {
  const onSubmit = vi.fn();
  render(
    <form onSubmit={onSubmit}>
      <Input label="Mail" type="email" defaultValue="anna" />
      <Input label="Days" type="number" min={2} defaultValue="1" />
      <Button type="submit">Send</Button>
    </form>,
  );
  // Both values break their own constraint, an incomplete address and 1 below the minimum of 2.
  // Each field gets its message, while the focus goes to the first of them.
  await userEvent.click(screen.getByRole('button', { name: 'Send' }));
  const mail = screen.getByRole('textbox', { name: 'Mail' });
  expect(mail).toHaveAccessibleDescription('Gib eine gültige E-Mail-Adresse ein');
  expect(mail).toHaveFocus();
  expect(screen.getByRole('spinbutton')).toHaveAccessibleDescription('Mindestens 2');
  // Typing continues at the end of the existing text, which completes the address; the error has
  // to go without another submit.
  await userEvent.type(mail, '@example.org');
  expect(mail).toBeValid();
  expect(onSubmit).not.toHaveBeenCalled();
});

it('says it beside a field without a label, until the field is left', async () => {
  render(
    <form>
      <Input aria-label="Sets" type="number" min={5} defaultValue="3" />
      <Button type="submit">Send</Button>
    </form>,
  );
  await userEvent.click(screen.getByRole('button', { name: 'Send' }));
  const field = screen.getByRole('spinbutton');
  expect(field).toHaveFocus();
  expect(field).toHaveAccessibleDescription('Mindestens 5');
  // Leaving the field takes the message away although 3 is still below 5.
  await userEvent.tab();
  expect(field).not.toHaveAccessibleDescription();
});

// In these cases a dot before three digits groups thousands, so 1.500 is 1500, but after a zero or
// nothing it is a decimal point, so 0.125 stays a fraction.
it.each([
  ['1.500', 1500],
  ['1.500.000', 1_500_000],
  ['0.125', 0.125],
  ['.125', 0.125],
])('reads the typed number %s as %d', async (typed, value) => {
  const onChange = vi.fn();
  render(<Input type="number" onChange={({ target }) => onChange(target.valueAsNumber)} />);
  await userEvent.type(screen.getByRole('spinbutton'), typed);
  // Only the last call counts, as text on the way there, such as 1.5, may be read differently.
  expect(onChange).toHaveBeenLastCalledWith(value);
});

it('takes numbers and dates in one notation, and names months in the interface language', async () => {
  render(
    <>
      <Input type="number" aria-label="Weight" />
      <Input type="date" aria-label="Day" />
      <Input type="time" aria-label="Time" />
    </>,
  );
  // The `lang` attribute of an input is what tells the browser which notation to use for it.
  const localeOf = (label: string) => screen.getByLabelText(label).lang;
  const locales = () => ['Weight', 'Day', 'Time'].map(localeOf);
  await act(() => i18n.changeLanguage('en'));
  expect(locales()).toEqual(['de-DE', 'en-CH', 'en-CH']);
  // Also leaves the shared i18n instance in the language that the other expected texts are written
  // in.
  await act(() => i18n.changeLanguage('de'));
  expect(locales()).toEqual(['de-DE', 'de-DE', 'de-DE']);
});
