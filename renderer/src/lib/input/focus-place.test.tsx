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
