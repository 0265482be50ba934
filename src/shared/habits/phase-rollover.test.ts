/*
 * Checks pendingPhaseRollover and endedPhasesWithHabits on a few fixed phases, with today passed
 * in as a day key, so the results don't depend on the clock.
 */
import { expect, it } from 'vitest';
import {
  endedPhasesWithHabits,
  pendingPhaseRollover,
  type RolloverBinding,
} from './phase-rollover';

const phase = (id: string, startDate: string, endDate: string) => ({
  id,
  name: id,
  startDate,
  endDate,
});
const cut = phase('cut', '2026-02-01', '2026-02-28');
/**
 * Peak stands before bulk although it starts later, so a successor picked without sorting by start
 * would be the wrong one.
 */
const phases = [
  phase('always', '2026-01-01', ''),
  cut,
  phase('peak', '2026-05-01', ''),
  phase('bulk', '2026-03-02', '2026-04-30'),
];
const plan: RolloverBinding = { id: 'p', kind: 'workout_plan', phaseId: 'cut', isActive: true };

it('offers the next phase from the day after the end, for active bindings only', () => {
  // The last day still belongs to the phase.
  expect(pendingPhaseRollover(phases, [plan], '2026-02-28')).toBeNull();
  expect(pendingPhaseRollover(phases, [plan], '2026-03-01')).toMatchObject({
    from: cut,
    to: { id: 'bulk' },
    byKind: { habit: [], workout_plan: ['p'] },
  });
  expect(pendingPhaseRollover(phases, [{ ...plan, isActive: false }], '2026-03-01')).toBeNull();
  expect(pendingPhaseRollover([cut], [plan], '2026-03-01')).toBeNull();
});

it('lists the most recently ended phase first', () => {
  // The habit bound to `always` must not show up, because a phase with an empty end never ends.
  const habits = ['cut', 'bulk', 'always'].map((id) => ({ id, phaseId: id, isActive: true }));
  expect(
    endedPhasesWithHabits(phases, habits, '2026-06-01').map(({ habitIds }) => habitIds),
  ).toEqual([['bulk'], ['cut']]);
});
