/*
 * Checks how rows are recognised as part of an adopted program, and how their edits are stamped
 * before and after the server confirms the adoption. All tests share one snapshot with a single
 * phase, plan, workout and entry. `storeWith` records its adoption under a chosen status, and the
 * guard and the stamping function read that record back from the store.
 */
import { type AdoptedProgram, materializeProgramRows } from '@shared/programs/program-rows';
import { expect, it } from 'vitest';
import type { MirrorRow } from '../../persistence/sdk-storage';
import { eachTestStore } from '../../persistence/testing/each-test-store';
import {
  type AdoptionRecord,
  belongsToProgram,
  createPendingProgramGuard,
  programMutationTimestamp,
} from './program-guards';

const program: AdoptedProgram = {
  id: 'program',
  user_id: 'client',
  company_id: 'company',
  client_contract_id: 'contract',
  created_by: 'trainer',
  created_at: '2026-01-01T10:00:00.000Z',
  snapshot: {
    phases: [
      {
        id: 'phase',
        name: 'Base',
        start_date: null,
        end_date: null,
        plans: [
          {
            id: 'plan',
            name: 'Plan',
            start_date: null,
            end_date: null,
            workouts: [
              {
                id: 'workout',
                name: 'Legs',
                day_index: 0,
                order_in_day: 0,
                specific_dates: [],
                notes: 'Slowly',
                entries: [
                  {
                    id: 'entry',
                    exercise_id: 'squat',
                    kind: 'exercise',
                    activity_type: null,
                    order_index: 0,
                    prescription: {},
                    notes: null,
                  },
                ],
              },
            ],
          },
        ],
      },
    ],
  },
};

const test = eachTestStore();

/**
 * A second call in the same test stores the adoption under the same id, so its status changes
 * instead of a second adoption appearing.
 */
function storeWith(status: AdoptionRecord['status']) {
  const { id, created_at } = program;
  test.store.storeRows('_program_adoptions', [{ id, status, program, updated_at: created_at }]);
  return test.store;
}

it('writes a program out as the rows that the server will create', () => {
  const rows = materializeProgramRows(program);
  expect(rows.workout_plans).toMatchObject([
    { id: 'plan', phase_id: 'phase', version_no: 1, published_at: program.created_at },
  ]);
  expect(rows.workouts).toMatchObject([{ workout_plan_id: 'plan', notes: 'Slowly', rrule: null }]);
  expect(rows.workout_exercises).toMatchObject([{ workout_id: 'workout', created_by: 'trainer' }]);
  // Nested parts carry no owner or time of their own in the snapshot, so each row must take both
  // from the program.
  for (const row of Object.values(rows).flat()) {
    expect(row).toMatchObject({ user_id: 'client', updated_at: program.created_at });
  }
});

// The second case is found through its parent: `new` isn't in the snapshot, but its `workout_id`
// leads to `workout`, which is. The last one shares the id `plan` with a real member, yet its
// table rules it out.
it.each([
  ['a row of the program', 'workouts', 'workout', {}, true],
  ['a row added under it', 'workout_exercises', 'new', { workout_id: 'workout' }, true],
  ['a row of another plan', 'workouts', 'new', { workout_plan_id: 'other' }, false],
  ['a row of another kind', 'nutrition_plans', 'plan', {}, false],
])('%s belongs to the program: %s/%s', (_, table, id, value, belongs) => {
  const storage = storeWith('pending');
  // Gives the third case a complete chain to climb: workout `new`, plan `other`, phase `loop`.
  // Phases have no parent, so the search ends there without a match.
  storage.storeRows('workout_plans', [{ id: 'other', phase_id: 'loop' }]);
  storage.storeRows('phases', [{ id: 'loop' }]);
  expect(belongsToProgram(storage, { program }, table, id, value)).toBe(belongs);
  expect(createPendingProgramGuard(storage)(table, id, value) !== undefined).toBe(belongs);
  // This needs a new guard, because a guard reads the unconfirmed adoptions once and keeps them.
  expect(createPendingProgramGuard(storeWith('acknowledged'))(table, id, value)).toBeUndefined();
});

it('stamps edits of a program after its creation and after the row, when the clock is behind', () => {
  const behind = Date.parse(program.created_at) - 1000;
  const stamp = (status: AdoptionRecord['status'], row: MirrorRow) =>
    programMutationTimestamp(storeWith(status), 'workout_plans', 'plan', row, behind);
  // The clock says 09:59:59, so the creation time plus 1 ms wins.
  expect(stamp('acknowledged', {})).toBe('2026-01-01T10:00:00.001Z');
  expect(stamp('acknowledged', { updated_at: '2026-01-01T10:00:05.000Z' })).toBe(
    '2026-01-01T10:00:05.001Z',
  );
  // An unconfirmed adoption sets no lower limit, so the slow clock's own time stands.
  expect(stamp('pending', {})).toBe('2026-01-01T09:59:59.000Z');
});
