import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { StudioFieldValidity } from '../hooks/use-field-validity';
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
  for (const value of ['5:30', '']) fireEvent.change(field, { target: { value } });
  expect(onValue.mock.calls).toEqual([[3300]]);
  expect(report).toHaveBeenLastCalledWith(expect.any(String), false);
  unmount();
  expect(report).toHaveBeenLastCalledWith(expect.any(String), true);
});
