/*
 * Takes away the element that has the focus by rendering again with other props, then checks where
 * the focus or the next keys end up. While the user is in a field, no other control may receive
 * what is typed next; after a button, the focus has to stay in the section that held it.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it, vi } from 'vitest';

const Client = ({ isOwn, onWrite }: { isOwn: boolean; onWrite: () => void }) => (
  <main>
    <button type="button" onClick={onWrite}>
      Write message
    </button>
    {isOwn && <textarea aria-label="Note" />}
  </main>
);

it('a note that is taken away in the middle of a sentence leaves the rest of it to nobody', async () => {
  const write = vi.fn();
  const { rerender } = render(<Client isOwn onWrite={write} />);
  await userEvent.type(screen.getByRole('textbox'), 'Only light');
  rerender(<Client isOwn={false} onWrite={write} />);
  // The space and Enter would each press "Write message" if that button had taken the focus.
  await userEvent.keyboard(' weights{Enter}');
  expect(write).not.toHaveBeenCalled();
});

const Weights = ({ exercises }: { exercises: readonly string[] }) =>
  exercises.map((name) => <input key={name} type="number" aria-label={name} defaultValue="40" />);

it('a weight goes into no other exercise when its own is removed after the click into it', async () => {
  const { rerender } = render(<Weights exercises={['Squat', 'Leg curl']} />);
  await userEvent.click(screen.getByLabelText('Squat'));
  rerender(<Weights exercises={['Leg curl']} />);
  await userEvent.keyboard('75');
  expect(screen.getByLabelText('Leg curl')).toHaveDisplayValue('40');
});

/** A question above a program, which is out of reach while the answer is stored. */
const Program = ({ isBusy, isAsked }: { isBusy: boolean; isAsked: boolean }) => (
  <main>
    <button type="button">Clear client</button>
    <section inert={isBusy}>
      {isAsked && (
        <p>
          <button type="button">Keep my version</button>
        </p>
      )}
      <input aria-label="Reference" />
    </section>
  </main>
);

it('an answer that takes its question away leaves the focus beside that, and not outside', async () => {
  const { rerender } = render(<Program isBusy={false} isAsked />);
  screen.getByText('Keep my version').focus();
  for (const step of [
    { isBusy: true, isAsked: true },
    { isBusy: true, isAsked: false },
    { isBusy: false, isAsked: false },
  ]) {
    rerender(<Program {...step} />);
    // Lets mutation observers and microtasks run, so that each step is seen by itself. Without the
    // wait, the section could be reachable again before anyone noticed that the button had gone
    // while it was inert.
    await new Promise((resolve) => setTimeout(resolve));
  }
  // "Clear client" comes first on the page but lies outside the section. The paragraph was child 0
  // there, and the field is now.
  expect(screen.getByLabelText('Reference')).toHaveFocus();
});
