/*
 * Checks what a typed time hands on as a number, and what it reports as valid. Both tests put a
 * mock in the StudioFieldValidity context, so the last call of report tells whether the field
 * blocks saving.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { useEffect, useState } from 'react';
import { expect, it, vi } from 'vitest';
import { StudioFieldValidity } from '../hooks/use-field-validity';
import { ReferenceValues } from './program-reference-input';
import { TargetValueInput } from './target-editor';

it('stores a swimming pace per kilometre, and nothing for a time that it cannot read', () => {
  const [onValue, report] = [vi.fn(), vi.fn()];
  const { unmount } = render(
    <StudioFieldValidity value={report}>
      <TargetValueInput
        metric="pace"
        swimming
        target={{ mode: 'fixed', value: 3000 }}
        onValue={onValue}
      />
    </StudioFieldValidity>,
  );
  const field = screen.getByDisplayValue('5:00');
  // A pace of 5:30 is 330 seconds for 100 metres, so 3300 for a kilometre. The empty text comes
  // while the target still holds 3000, so it counts as unreadable and adds no call of onValue.
  for (const value of ['5:30', '']) fireEvent.change(field, { target: { value } });
  expect(onValue.mock.calls).toEqual([[3300]]);
  expect(report).toHaveBeenLastCalledWith(expect.any(String), false);
  unmount();
  expect(report).toHaveBeenLastCalledWith(expect.any(String), true);
});

const RUN = { key: 'run', label: '5 km', unit: 's', example_value: 1500 } as const;

function ClientTimes({ onValues }: { onValues: (values: object) => void }) {
  const [values, setValues] = useState<Record<string, number>>({ run: 1380 });
  useEffect(() => onValues(values), [onValues, values]);
  return <ReferenceValues references={[RUN]} values={values} onChange={setValues} />;
}

it("lets a client's time be taken away again, and no other text that it cannot read", () => {
  const [onValues, report] = [vi.fn(), vi.fn()];
  render(
    <StudioFieldValidity value={report}>
      <ClientTimes onValues={onValues} />
    </StudioFieldValidity>,
  );
  const field = screen.getByDisplayValue('23:00');
  // Without the focus, the field would drop its typed text as soon as the value goes from 1380 to
  // undefined, and "soon" would never be seen as invalid.
  field.focus();
  for (const [value, isValid] of [
    ['soon', false],
    ['', true],
  ] as const) {
    fireEvent.change(field, { target: { value } });
    expect(report).toHaveBeenLastCalledWith(expect.any(String), isValid);
  }
  expect(onValues).toHaveBeenLastCalledWith({});
});
