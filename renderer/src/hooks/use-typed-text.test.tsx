/*
 * Types into a number field whose owner alters each value it is given, then changes the stored
 * value while the field has focus.
 */
import { render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { NumberInput } from '@/components/number-input';

function Calories({ stored }: { stored: number }) {
  const [[kcal, known], setKcal] = useState([stored, stored]);
  if (known !== stored) setKcal([stored, stored]);
  // Raises whatever is typed to at least 1000: "160" makes the value 1000 while the field must go
  // on showing 160, and "1600" passes unchanged.
  const change = (typed: number | null) => setKcal([Math.max(1000, typed ?? 0), stored]);
  return <NumberInput aria-label="Kalorien" step={1} value={kcal} onChange={change} />;
}

it('keeps what is typed, until a colleague corrects it under the cursor', async () => {
  const { rerender } = render(<Calories stored={2400} />);
  const field = screen.getByRole('spinbutton');
  await userEvent.clear(field);
  await userEvent.type(field, '160');
  expect(field).toHaveValue(160);
  await userEvent.type(field, '0');
  rerender(<Calories stored={2600} />);
  expect(field).toHaveFocus();
  expect(field).toHaveValue(2600);
});
