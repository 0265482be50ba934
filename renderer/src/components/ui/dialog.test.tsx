/*
 * Tests the dialogs in a rendered page, mostly for where the focus goes and what may close them.
 * The small components at the top each build one awkward situation, such as an opener that
 * vanishes or a row that is rendered anew. The tests then act as a user would, with clicks and
 * keys, and look at the focused element and the dialogs that are left. Dialogs are found through
 * the whole screen, because they stand at the end of the body and not inside the component that
 * renders them.
 */
import { fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { type FormEvent, type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { describe, expect, it, vi } from 'vitest';
import { useTypedTextGuard } from '@/hooks/use-unsent-guard';
import { ViewActivity } from '@/lib/query/view-activity';
import { FormButtons } from '../form-buttons';
import { Button } from './button';
import { ConfirmDialog } from './confirm-dialog';
import { Dialog, type DialogProps } from './dialog';
import { Segments } from './segments';

/** A button that opens a dialog, as a page has it. */
function Opener({ name, ...dialog }: { name: string; children: ReactNode } & Partial<DialogProps>) {
  // Each opener holds its own state, so one can be nested in another's dialog. `open` and
  // `onClose` come after the spread, so a test cannot replace them.
  const [open, setOpen] = useState(false);
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        open {name}
      </button>
      <Dialog title={name} {...dialog} open={open} onClose={() => setOpen(false)} />
    </>
  );
}

/** Closes like a browser, which re-renders the page before it calls the next listener. */
function ClosingAtOnce({ name }: { name: string }) {
  const [open, setOpen] = useState(true);
  // `flushSync` takes the dialog out of the page before this handler returns. Whatever handles the
  // same key press next already finds the dialog below on top.
  const close = () => flushSync(() => setOpen(false));
  return (
    <Dialog open={open} onClose={close} title={name}>
      text
    </Dialog>
  );
}

/** A row whose button is there only while the row has the focus. */
function RowWithButton() {
  // React's focus and blur events bubble, so the focus on the button counts for the row as well.
  // Once the focus moves into the dialog the row loses it, and the button that opened the dialog
  // is gone.
  const [isFocused, setFocused] = useState(false);
  // The dialog is a sibling of the article. As its child it would send its focus events up to the
  // article through React's tree, and the button would stay.
  const [open, setOpen] = useState(false);
  return (
    <>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the focus brings up the button */}
      <article tabIndex={0} onFocus={() => setFocused(true)} onBlur={() => setFocused(false)}>
        {isFocused && (
          <button type="button" onClick={() => setOpen(true)}>
            forward
          </button>
        )}
      </article>
      <Dialog open={open} onClose={() => setOpen(false)} title="Forward">
        text
      </Dialog>
    </>
  );
}

/** Rows that are rendered anew when one of them is deleted. */
function DeletableRows() {
  // The keys below contain the number of rows: deleting `b` turns `c of 3` into `c of 2`. React
  // therefore replaces the remaining rows too, and no button from before the deletion survives to
  // take the focus.
  const [names, setNames] = useState(['a', 'b', 'c']);
  const [doomed, setDoomed] = useState<string>();
  return (
    <ul>
      {names.map((name) => (
        <li key={`${name} of ${names.length}`}>
          <a href={`#${name}`}>{name}</a>
          <button type="button" aria-label="delete" onClick={() => setDoomed(name)} />
        </li>
      ))}
      <ConfirmDialog
        open={doomed !== undefined}
        title="Delete?"
        onCancel={() => setDoomed(undefined)}
        onConfirm={() => {
          // Both updates land in one render, so the old rows and the question disappear together.
          setNames(names.filter((name) => name !== doomed));
          setDoomed(undefined);
        }}
      />
    </ul>
  );
}

/** A form that takes the place of its button. */
function AddForm() {
  const [isOpen, setOpen] = useState(false);
  // The button and the form are never in the page at once. Cancelling removes the button that was
  // just pressed and mounts a new `add`, not the one that was clicked before.
  if (!isOpen)
    return (
      <button type="button" onClick={() => setOpen(true)}>
        add
      </button>
    );
  return (
    <form>
      {/* biome-ignore lint/a11y/noAutofocus: this is what is tested */}
      <input autoFocus />
      <FormButtons isSaving={false} onCancel={() => setOpen(false)} />
    </form>
  );
}

/** Shows a result in the place of its form. */
function FormWithResult() {
  // The result is plain text that cannot take the focus, so after the form nothing in here can.
  const [isDone, setDone] = useState(false);
  return isDone ? (
    <p>done</p>
  ) : (
    <form>
      <input />
      <FormButtons isSaving={false} onCancel={() => setDone(true)} />
    </form>
  );
}

/** A form that asks before it closes. */
function FormPage() {
  // One state drives both dialogs. `question` leaves the form open beneath, because that is open
  // for anything but null; null closes the two in the same render.
  const [shown, setShown] = useState<'form' | 'question' | null>(null);
  return (
    <>
      <button type="button" onClick={() => setShown('form')}>
        edit
      </button>
      <Dialog open={shown !== null} onClose={() => setShown('question')} title="Form">
        text
      </Dialog>
      <ConfirmDialog
        open={shown === 'question'}
        title="Discard?"
        onConfirm={() => setShown(null)}
        onCancel={() => setShown('form')}
      />
    </>
  );
}

/** A field whose text must not be lost. */
function Reason() {
  const [text, setText] = useState('');
  // The field passes nothing to the dialog around it, so word of the typed text can come only
  // through this guard.
  useTypedTextGuard([text], () => {}, false);
  return <input aria-label="reason" onChange={({ target }) => setText(target.value)} />;
}

/**
 * A name given as a string must match in full, and more than one match throws. The German names
 * used below are labels that the components bring along themselves.
 */
const press = (name: string) => userEvent.click(screen.getByRole('button', { name }));

describe('Dialog', () => {
  it('takes the focus and returns it to its opener', async () => {
    render(<Opener name="plan">text</Opener>);
    await press('open plan');
    // The content is plain text, so the close button is the one thing in the dialog that can take
    // the focus.
    expect(screen.getByRole('button', { name: 'Schließen' })).toHaveFocus();
    await userEvent.keyboard('{Escape}');
    expect(screen.queryByRole('dialog')).toBeNull();
    expect(screen.getByRole('button', { name: 'open plan' })).toHaveFocus();
  });

  it('leaves the focus to a field that took it itself', async () => {
    // React focuses an `autoFocus` field while it mounts it. The dialog must notice that the focus
    // is inside already and not move it to its close button.
    render(
      <Opener name="plan">
        {/* biome-ignore lint/a11y/noAutofocus: this is what is tested */}
        <input aria-label="name" autoFocus />
      </Opener>,
    );
    await press('open plan');
    expect(screen.getByRole('textbox', { name: 'name' })).toHaveFocus();
    // The field had the focus from the start, so the opener cannot be taken from whatever is
    // focused after mounting.
    await userEvent.keyboard('{Escape}');
    expect(screen.getByRole('button', { name: 'open plan' })).toHaveFocus();
  });

  it('keeps Tab inside, skipping unreachable elements', async () => {
    const kinds = ['a', 'b'].map((value) => ({ value, label: value }));
    // Without the close button, `first` is the first stop, and Shift+Tab from it has to wrap round
    // to the end. Counting back from there, the disabled group and the button with a negative
    // `tabIndex` are no stops, which leaves the chosen segment `a`.
    render(
      <Opener name="plan" hideClose>
        <button type="button">first</button>
        <Segments aria-label="kind" options={kinds} value="a" onChange={() => {}} />
        <button type="button" tabIndex={-1}>
          passed over
        </button>
        <Segments aria-label="off" options={kinds} value="a" onChange={() => {}} disabled />
      </Opener>,
    );
    await press('open plan');
    await userEvent.tab({ shift: true });
    expect(within(screen.getByRole('group', { name: 'kind' })).getByLabelText('a')).toHaveFocus();
    await userEvent.tab();
    expect(screen.getByRole('button', { name: 'first' })).toHaveFocus();
  });

  it('closes only the topmost of two, however often the lower one was rendered since', async () => {
    render(
      <Opener name="below">
        <Opener name="above">text</Opener>
      </Opener>,
    );
    await press('open below');
    await press('open above');
    expect(screen.getByRole('dialog', { name: 'above' })).toBeVisible();
    await userEvent.keyboard('{Escape}');
    expect(screen.queryByRole('dialog', { name: 'above' })).toBeNull();
    // The opener of the upper dialog lies inside the lower one, so the focus goes back there and
    // the second Escape closes what is left.
    expect(screen.getByRole('button', { name: 'open above' })).toHaveFocus();
    await userEvent.keyboard('{Escape}');
    expect(screen.queryByRole('dialog')).toBeNull();
  });

  it('closes one dialog per Escape, though the next is on top at once', async () => {
    const below = render(<ClosingAtOnce name="below" />);
    render(<ClosingAtOnce name="above" />);
    // Rendering the lower dialog again after the upper one has mounted must not move it ahead in
    // the handling of keys. With the upper one closing at once, a single Escape could otherwise
    // close both.
    below.rerender(<ClosingAtOnce name="below" />);
    await userEvent.keyboard('{Escape}');
    expect(screen.getByRole('dialog')).toHaveAccessibleName('below');
  });

  // The question was opened from the form's close button, which goes away together with the
  // question. The focus has to go one step further back, to the button that opened the form.
  it('gives the focus back past a dialog that closes with it', async () => {
    render(<FormPage />);
    await press('edit');
    await press('Schließen');
    await press('Bestätigen');
    expect(screen.getByRole('button', { name: 'edit' })).toHaveFocus();
  });

  it('gives the focus back to the row of a button that is gone', async () => {
    render(<RowWithButton />);
    // Tab reaches the article first, and only its focus brings up the button that is pressed next.
    await userEvent.tab();
    await press('forward');
    // Makes sure that the opener is really gone; otherwise the focus could simply return to it.
    expect(screen.queryByRole('button', { name: 'forward' })).toBeNull();
    await userEvent.keyboard('{Escape}');
    expect(screen.getByRole('article')).toHaveFocus();
  });

  it('gives the focus back to a button that was busy until it opened', async () => {
    const page = (step: 'idle' | 'busy' | 'asking') => (
      <>
        <Button loading={step === 'busy'}>Sign out</Button>
        <Dialog open={step === 'asking'} onClose={() => {}} title="Sign out anyway?">
          text
        </Dialog>
      </>
    );
    const { rerender } = render(page('idle'));
    const button = screen.getByRole('button', { name: 'Sign out' });
    button.focus();
    rerender(page('busy'));
    // This one render ends the loading and opens the dialog, so just before it the button was
    // still busy.
    rerender(page('asking'));
    // Without this check the last one would also pass if the focus had never left the button.
    expect(button).not.toHaveFocus();
    rerender(page('idle'));
    expect(button).toHaveFocus();
  });

  it('gives the focus to what has taken the place of a deleted row', async () => {
    render(<DeletableRows />);
    // All delete buttons share one name, so the row is found by its link. The lookup has to run
    // anew after a deletion, as the elements are replaced.
    const inRow = (name: string) => {
      const row = screen.getByRole('link', { name }).parentElement;
      return within(row ?? document.body).getByRole('button', { name: 'delete' });
    };
    await userEvent.click(inRow('b'));
    await press('Bestätigen');
    // `c` has moved up to the place of `b`. Each try looks the button up again, so that a replaced
    // element is not tested.
    await vi.waitFor(() => expect(inRow('c')).toHaveFocus());
  });

  // React passes events up its own tree, even out of an element that stands elsewhere in the page.
  // A click or submit in the dialog would so reach the form that renders it, unless the dialog
  // stops it.
  it('is not part of the row or form around it', async () => {
    // Both submit handlers prevent the default, since the test page has nowhere to send a form.
    const [onClick, onSubmit] = [vi.fn(), vi.fn((event: FormEvent) => event.preventDefault())];
    render(
      // biome-ignore lint/a11y: this is what is tested
      <form onClick={onClick} onSubmit={onSubmit}>
        <Dialog open onClose={() => {}} title="New client">
          <form onSubmit={(event) => event.preventDefault()}>
            <button type="submit">add</button>
          </form>
        </Dialog>
      </form>,
    );
    await press('add');
    expect([onClick.mock.calls, onSubmit.mock.calls]).toEqual([[], []]);
  });

  it('closes on a press outside it, not on a selection that ends there', async () => {
    const onClose = vi.fn();
    render(
      <Dialog open onClose={onClose} title="plan">
        text
      </Dialog>,
    );
    const backdrop = screen.getByRole('dialog').parentElement;
    if (!backdrop) throw new Error('No backdrop');
    // When a press begins on the text and ends on the backdrop, the browser's click goes to their
    // common ancestor, the backdrop. The click alone would thus look like one outside, so the
    // place of the press has to count.
    await userEvent.pointer([
      { keys: '[MouseLeft>]', target: screen.getByText('text') },
      { keys: '[/MouseLeft]', target: backdrop },
    ]);
    expect(onClose).not.toHaveBeenCalled();
    // The button is only held down here, so the dialog must close on the press without waiting for
    // the release.
    await userEvent.pointer({ keys: '[MouseLeft>]', target: backdrop });
    expect(onClose).toHaveBeenCalledOnce();
  });

  it('can refuse Escape and the backdrop, but not its own close button', async () => {
    const onClose = vi.fn();
    render(
      <Dialog open onClose={onClose} title="plan" dismissable={false}>
        text
      </Dialog>,
    );
    await userEvent.keyboard('{Escape}');
    await userEvent.click(screen.getByRole('dialog').parentElement ?? document.body);
    expect(onClose).not.toHaveBeenCalled();
    // The close button calls the same `onClose`, so a dialog that is not dismissable still has a
    // way out.
    await press('Schließen');
    expect(onClose).toHaveBeenCalledOnce();
  });
});

it('stays open on Escape once something is typed in it that would be lost', async () => {
  render(
    <Opener name="runs">
      <Reason />
    </Opener>,
  );
  await press('open runs');
  await userEvent.type(screen.getByRole('textbox'), 'Ill');
  await userEvent.keyboard('{Escape}');
  expect(screen.getByRole('textbox')).toHaveValue('Ill');
  // An emptied field has nothing to lose, so the same key closes the dialog again.
  await userEvent.clear(screen.getByRole('textbox'));
  await userEvent.keyboard('{Escape}');
  expect(screen.queryByRole('dialog')).toBeNull();
});

it('has the focus where it was once its tab is shown again, whichever keys lead there', () => {
  const view = (active: boolean) => (
    <ViewActivity active={active}>
      <Dialog open onClose={() => {}} aria-label="task">
        <input aria-label="name" />
        <input aria-label="notes" />
      </Dialog>
    </ViewActivity>
  );
  const { rerender } = render(view(true));
  // `notes` is tried as well, because a dialog that merely focused its first field would pass with
  // `name` alone.
  for (const field of ['notes', 'name'].map((name) => screen.getByLabelText(name))) {
    field.focus();
    rerender(view(false));
    field.blur();
    rerender(view(true));
    // The keys that switch back to the tab can arrive in the view once it is shown. They include
    // Tab with Shift, which must not count as a step back to another field.
    fireEvent.keyDown(field, { key: 'Tab', ctrlKey: true, shiftKey: true });
    expect(field).toHaveFocus();
  }
});

it('gives the focus to the button that comes back when its form closes', async () => {
  render(<AddForm />);
  await press('add');
  await press('Abbrechen');
  // The button is a new element, which gets the focus some time after the form has gone, hence the
  // wait.
  await vi.waitFor(() => expect(screen.getByRole('button', { name: 'add' })).toHaveFocus());
});

it('keeps the focus inside while it goes on after its form', async () => {
  render(
    <Opener name="clients">
      <FormWithResult />
    </Opener>,
  );
  await press('open clients');
  await press('Abbrechen');
  // The pressed button is gone and the result takes no focus, which leaves the close button. The
  // opener outside would be wrong, as the dialog is still open.
  await vi.waitFor(() => expect(screen.getByRole('button', { name: 'Schließen' })).toHaveFocus());
});

describe('ConfirmDialog', () => {
  // Renders an open question and hands back its two spies, so that a test can tell which way it
  // was answered.
  const ask = (busy: boolean) => {
    const [onConfirm, onCancel] = [vi.fn(), vi.fn()];
    render(
      <ConfirmDialog
        open
        title="Delete?"
        message="For good."
        confirmLabel="Delete"
        onConfirm={onConfirm}
        onCancel={onCancel}
        isLoading={busy}
      />,
    );
    return { onConfirm, onCancel };
  };

  it('says what it asks, and cancels on a stray Enter', async () => {
    const { onConfirm, onCancel } = ask(false);
    expect(screen.getByRole('alertdialog')).toHaveAccessibleDescription('For good.');
    // Enter presses the focused button, so the focus on cancel is what makes a stray Enter
    // harmless. The key must wait until it is there.
    await vi.waitFor(() => expect(screen.getByRole('button', { name: 'Abbrechen' })).toHaveFocus());
    await userEvent.keyboard('{Enter}');
    expect(onCancel).toHaveBeenCalledOnce();
    expect(onConfirm).not.toHaveBeenCalled();
  });

  it('can be neither confirmed nor closed while it works', async () => {
    const { onConfirm, onCancel } = ask(true);
    // Tries the keyboard and then the backdrop; neither may reach a callback while the work is
    // going on.
    await userEvent.keyboard('{Escape}{Enter}');
    await userEvent.click(screen.getByRole('alertdialog').parentElement ?? document.body);
    for (const button of screen.getAllByRole('button')) expect(button).toBeDisabled();
    // Comparing the lists of calls shows in a failure which of the two was called and with what.
    expect([onConfirm.mock.calls, onCancel.mock.calls]).toEqual([[], []]);
  });
});
