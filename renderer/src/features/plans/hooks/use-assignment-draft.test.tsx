import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { PlanAssignmentDates } from '../components/client-plan-list';
import { useAssignmentDraft } from './use-assignment-draft';

const TODAY = '2026-12-01';

function Assignment({ assign }: { assign: (endDate: string) => void }) {
  const { dates, period, hasValidPeriod } = useAssignmentDraft('', () => TODAY);
  const submit = () => hasValidPeriod() && assign(period.endDate);
  return (
    <>
      <PlanAssignmentDates {...dates} />
      <button type="button" onClick={submit}>
        Assign
      </button>
    </>
  );
}

it.each([
  ['assigns a plan without an end', false, [['']]],
  ['never takes a half-typed end for none', true, []],
])('%s', (_name, badInput, assigned) => {
  const assign = vi.fn();
  render(<Assignment assign={assign} />);
  const end = screen.getByLabelText('Ende');
  // Only a browser has fields that it can't read.
  Object.defineProperty(end, 'validity', { value: { badInput } });
  Object.defineProperty(end, 'checkValidity', { value: () => !badInput });
  fireEvent.click(screen.getByRole('button', { name: 'Assign' }));
  expect(assign.mock.calls).toEqual(assigned);
});

it.each([
  ['2026-11-30', 0],
  [TODAY, 1],
])('lets a plan without a start end on %s: %i', (endDate, times) => {
  const assign = vi.fn();
  render(<Assignment assign={assign} />);
  fireEvent.change(screen.getByLabelText('Ende'), { target: { value: endDate } });
  fireEvent.click(screen.getByRole('button', { name: 'Assign' }));
  expect(assign).toHaveBeenCalledTimes(times);
});
