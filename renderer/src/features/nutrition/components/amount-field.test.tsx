/*
 * Checks how an amount field treats input above its maximum, using a small stateful host that
 * prints the accepted value.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { AmountField } from './amount-field';

function Water() {
  const [litres, setLitres] = useState<number | undefined>(2);
  return (
    <>
      <AmountField aria-label="Wasser" step="any" max={20} value={litres} onChange={setLitres} />
      <output>{litres}</output>
    </>
  );
}

// While "2500" is typed, "2" is within the limit of 20, but "25" and everything after it exceeds
// it.
it('marks what lies above its maximum, and leaves the value from before', async () => {
  const user = userEvent.setup();
  render(<Water />);
  const field = screen.getByRole('spinbutton');
  await user.clear(field);
  await user.type(field, '2500');
  expect(screen.getByRole('tooltip')).toHaveTextContent('20');
  await user.tab();
  expect(field).toHaveValue(2500);
  // The anchors matter: a plain "2" would also match an output of 2500.
  expect(screen.getByRole('status')).toHaveTextContent(/^2$/);
  await user.clear(field);
  await user.type(field, '2.5');
  expect(screen.getByRole('status')).toHaveTextContent('2.5');
});
