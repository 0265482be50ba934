/*
 * Checks the operations on a plan held in a plain variable. One test turns a run into another
 * activity and back, and expects the plan it started from. The other draws random steps and types
 * the step's own number into the sets, so that a number found later tells for which exercise and
 * machine it was meant. After each step, this is compared with the entry where the number now
 * stands.
 */
import { isKilogramDenominated } from '@shared/training/load-units';
import { parsePrescription, serializePrescription } from '@shared/training/prescription';
import type { TemplateExerciseData } from '@shared/training/template-data';
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { structureOperations } from './structure-operations';
import { templateStructure } from './structure-writers';

const ENTRIES = [
  ...['squat', 'curl', 'row'].map((exercise_id) => ({ id: exercise_id, exercise_id })),
  ...['running', 'rowing'].map((type) => ({ id: type, kind: 'activity', activity_type: type })),
];
/** Each with what its numbers are. */
const MACHINES = new Map([
  ['barbell', 'kg'],
  ['stack', 'lb'],
  ['press', 'level'],
  ['other press', 'level'],
]);
const inKilograms = (machine: string | null | undefined) =>
  isKilogramDenominated(MACHINES.get(machine ?? ''));

/** What the numbers of an entry are about. */
const meaningOf = ({ exercise_id, equipment_variant_id: machine }: TemplateExerciseData) =>
  [exercise_id, inKilograms(machine) ? 'kg' : machine].join();

/**
 * `at` and `to` are cut down to the length of a list where they are used. 'type' stands twice, so
 * it is drawn twice as often as any other act.
 */
const step = fc.record({
  at: fc.nat(9),
  to: fc.nat(9),
  act: fc.constantFrom('type', 'type', 'machine', 'activity', 'move', 'remove', 'add'),
});

it.each(['cycling', 'yoga', 'running_treadmill'])(
  'has lost nothing when a run was mistaken for %s and is one again',
  (mistaken) => {
    const sets = [{ distance_m: 5000, pace: 330 }];
    const prescription = { sets, activity_choices: ['running', 'cycling', 'rowing'] };
    const run = { id: 'run', kind: 'activity', activity_type: 'running', prescription };
    // The plan is parsed first, so that `before` is already in the form that the operations work
    // on.
    const before = templateStructure({ data: { workouts: [{ id: 'day', exercises: [run] }] } });
    let plan = before;
    const operations = structureOperations((change) => {
      plan = change(plan);
    });
    operations.setActivityType('day', 'run', mistaken);
    // The sets are still there under the mistaken type, not just brought back afterwards.
    expect(plan.days[0]?.exercises[0]?.prescription).toMatchObject({ sets });
    operations.setActivityType('day', 'run', 'running');
    expect(plan).toEqual(before);
  },
);

it('never has a number read for anything but what it was typed for, and changes nothing else', () => {
  fc.assert(
    fc.property(fc.array(step, { maxLength: 12 }), (steps) => {
      let plan = templateStructure({ data: { workouts: [{ id: 'day', exercises: ENTRIES }] } });
      const operations = structureOperations((change) => {
        plan = change(plan);
      });
      const entries = () => plan.days.flatMap((day) => day.exercises);
      /** By number, and by the id under which single days store theirs. */
      const meant = new Map<unknown, string>();
      for (const [number, { at, to, act }] of steps.entries()) {
        const before = entries();
        const entry = before[at % before.length];
        // With everything removed, `at % 0` is NaN and finds no entry, which ends the run.
        if (!entry) break;
        // The number is unique within a run, so it leads back to the one step that typed it.
        const sets = [{ weightKg: number, customMetrics: { pace: number, power: number } }];
        if (act === 'type') {
          meant.set(number, meaningOf(entry));
          const { prescription } = entry;
          const typed = { ...parsePrescription(prescription), sets };
          operations.updateExercisePrescription('day', entry.id, serializePrescription(typed));
        } else if (act === 'machine' && entry.exercise_id) {
          // There are four machines, so a `to` of 4 or 9 finds none and stands for no machine.
          const machine = [...MACHINES.keys()][to % 5] ?? null;
          const isSame = machine === entry.equipment_variant_id;
          const machines = [entry.equipment_variant_id, machine];
          // The loads may stay only if the numbers of both machines are in kilograms. Choosing the
          // same machine again is skipped, since between levels even that would give the entry a
          // new id.
          if (!isSame) operations.setMachine('day', entry.id, machine, machines.every(inKilograms));
        } else if (act === 'activity' && entry.activity_type) {
          operations.setActivityType('day', entry.id, to % 2 ? 'cycling' : 'swimming');
        } else if (act === 'move') {
          operations.reorderDayExercises('day', at % before.length, to % before.length);
        } else if (act === 'remove') operations.removeExercise('day', entry.id);
        else if (act === 'add') operations.addExercise('day', 'press', {});

        // A key that was never recorded passes, as it is compared with the entry's own meaning. A
        // squat on 'press' means 'squat,press', so moving its load to 'other press' would fail,
        // although both count in levels.
        for (const now of entries()) {
          const { weightKg, customMetrics } = parsePrescription(now.prescription).sets[0] ?? {};
          for (const key of [now.id, weightKg, customMetrics?.pace, customMetrics?.power])
            expect(meant.get(key) ?? meaningOf(now)).toBe(meaningOf(now));
          // From now on this id stands for this meaning. An entry that changes its meaning has to
          // change its id too.
          meant.set(now.id, meaningOf(now));
          // The entries that weren't acted on have to be equal to what they were, except for their
          // order, which a move may renumber.
          const former = before.find(({ id }) => id === now.id);
          if (former && former.id !== entry.id)
            expect({ ...now, order_index: 0 }).toEqual({ ...former, order_index: 0 });
        }
      }
    }),
  );
});
