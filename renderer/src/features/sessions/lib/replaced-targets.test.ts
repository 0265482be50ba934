/*
 * Replays random steps on one exercise of a session and checks after each that a load is shown
 * only under the exercise and unit it was meant for. The api global is stubbed with arrays, which
 * the write functions change as they would the stored rows, and `swap` plays the server's part on
 * the same arrays. Every load is a number of its own, so the number alone tells in `meant` where
 * it belongs.
 */
import { jsonRecord } from '@shared/core/json-column';
import type { PageFilter } from '@shared/mirror/page-query';
import type { EntityRows } from '@shared/sdk/table-row';
import fc from 'fast-check';
import { expect, it, vi } from 'vitest';
import { ok } from '@/test/page-bridge';
import { clearTypedLoads, outdatedTargets, withoutTargets } from './replaced-targets';
import { addSet, changeSet, readSessionEntries, type SetChange } from './session-writes';
import { completionUpdate, fieldUpdate, reopenUpdate } from './set-fields';

/** What the numbers of each exercise are. */
const UNITS: Record<string, string | null> = { squat: 'level', curl: null, press: 'plate' };
/**
 * Must stay apart from the typed loads, which are the index of a step plus one and so reach 12 at
 * most.
 */
const ASKED = 900;

/**
 * Repeated names are drawn more often: typing and swapping come up twice as often as logging. `at`
 * may be 2 while there are only two sets; such a step finds no set until one is added.
 */
const step = fc.record({
  act: fc.constantFrom('type', 'type', 'log', 'reopen', 'skip', 'swap', 'swap', 'add'),
  at: fc.nat(2),
  exercise: fc.constantFrom('squat', 'squat', 'curl', 'press'),
});

/**
 * Starts with a squat entry and two pending sets, both planned with the same load as weight and as
 * duration.
 */
function openSession() {
  const entry = { id: 'entry', workout_session_id: 'session', planned_exercise_id: 'planned' };
  const asked = {
    workout_session_exercise_id: 'entry',
    planned_weight_kg: ASKED,
    planned_metrics: { duration: ASKED },
  };
  const set = { ...asked, status: 'pending', load_display_unit: 'level' };
  const workoutSessionExercises: EntityRows['workoutSessionExercises'][] = [
    { ...entry, exercise_id: 'squat' },
  ];
  const workoutSessionSets: EntityRows['workoutSessionSets'][] = [1, 2].map((set_number) => {
    return { ...set, set_number, id: crypto.randomUUID() };
  });
  const exerciseSwapLogs: EntityRows['exerciseSwapLogs'][] = [];
  const tables = { workoutSessionExercises, workoutSessionSets, exerciseSwapLogs };
  vi.stubGlobal('api', {
    entity(name: string) {
      // The session itself has no table here, so reading it gives null and `writeTotals` returns
      // before it writes any total.
      const rows: { id: string }[] = Reflect.get(tables, name) ?? [];
      const find = (id: string) => rows.find((row) => row.id === id);
      return {
        // Reads hand out clones, as a real bridge would; otherwise a row read earlier would change
        // along with later updates.
        get: async (id: string) => ok(structuredClone(find(id)) ?? null),
        create: async (row: object) => ok(rows.push({ id: crypto.randomUUID(), ...row })),
        update: async (id: string, updates: object) => ok(Object.assign(find(id) ?? {}, updates)),
        async getPageAdvanced({ filters = [] }: { filters?: PageFilter[] }) {
          // Takes a single value as well as a list, for `whereEquals` and `whereIn` alike.
          const items = rows.filter((row) =>
            filters.every(({ field, value }) => [value].flat().includes(Reflect.get(row, field))),
          );
          return ok({ items: structuredClone(items), total: items.length });
        },
      };
    },
  });
  return tables;
}

/** As the server does: what is done stays with its exercise, in an entry of its own. */
async function swap(tables: ReturnType<typeof openSession>, exercise_id: string) {
  const { workoutSessionExercises, workoutSessionSets, exerciseSwapLogs } = tables;
  const [entry] = workoutSessionExercises;
  if (!entry || entry.exercise_id === exercise_id) return;
  // Copied before the entry gets its new exercise, so the copy keeps the old one for the completed
  // sets. It is pushed to the end, which leaves the live entry first.
  const done = { ...entry, id: crypto.randomUUID() };
  workoutSessionExercises.push(done);
  for (const set of workoutSessionSets)
    if (set.workout_session_exercise_id === 'entry' && set.status === 'completed')
      Object.assign(set, { workout_session_exercise_id: done.id });
  const previous = { previous_exercise_id: entry.exercise_id };
  const ofEntry = { workout_session_id: 'session', workout_session_exercise_id: 'entry' };
  exerciseSwapLogs.push({ id: done.id, ...ofEntry, ...previous });
  Object.assign(entry, { exercise_id });
  // Has to follow the swap: a 3 typed for the squat into an open set would otherwise be shown for
  // the curl.
  await clearTypedLoads('session', 'entry');
}

it('reads no load for another exercise than it was meant for, whatever is swapped and taken back', () =>
  fc.assert(
    fc.asyncProperty(fc.array(step, { maxLength: 12 }), async (steps) => {
      const tables = openSession();
      const asked = new Set(tables.workoutSessionSets.map(({ id }) => id));
      const meant = new Map<unknown, string>([[ASKED, 'squat level']]);
      // What a reader of the session would see. In a replaced entry the outdated targets are
      // spread last, so their values cover the stored ones, and they are also kept apart for
      // `withoutTargets`.
      const shown = async () =>
        (await readSessionEntries('session')).map(({ row, sets, isReplaced }) => {
          const exercise = row.exercise_id ?? '';
          return sets.map((set) => {
            const outdated = isReplaced ? outdatedTargets(set, UNITS[exercise]) : {};
            return { exercise, outdated, ...set, ...outdated };
          });
        });
      for (const [number, { act, at, exercise }] of steps.entries()) {
        // Only sets of the live entry are acted on, not those that a swap has split off.
        const set = (await shown())[0]?.[at];
        const change = (how: SetChange) =>
          set && changeSet('session', set.id, withoutTargets(set.outdated, how));
        if (act === 'swap') await swap(tables, exercise);
        else if (act === 'add') await addSet('session', 'entry');
        else if (act === 'type' && set) {
          // Noted before the write, with the exercise and unit shown at that moment: typed in the
          // first step, 1 is a weight for "squat level"; in the second, 2 is a duration.
          meant.set(number + 1, `${set.exercise} ${set.load_display_unit}`);
          await change((stored) =>
            fieldUpdate(stored, number % 2 ? 'duration' : 'weight', number + 1),
          );
        } else if (act === 'log') {
          await change((stored) => completionUpdate(stored, true));
          // Done under another exercise, the set has its outdated targets stored for good, so the
          // planned squat load is no longer expected back.
          if (set && set.exercise !== 'squat') asked.delete(set.id);
        } else if (act === 'reopen') await change(reopenUpdate);
        else if (act === 'skip') await change(() => ({ status: 'skipped' }));

        for (const each of (await shown()).flat()) {
          const { planned_weight_kg: planned, actual_weight_kg: actual } = each;
          const metrics = [each.planned_metrics, each.actual_metrics].map(
            (m) => jsonRecord(m).duration,
          );
          const now = `${each.exercise} ${each.load_display_unit}`;
          // Empty loads are passed over. A load that nobody noted has no entry in `meant` and
          // fails too.
          for (const load of [planned, actual, ...metrics])
            if (load) expect(meant.get(load)).toBe(now);
          // The other half of the rule: a swap only hides the planned load, and taking it back
          // must show 900 again.
          if (each.exercise === 'squat' && asked.has(each.id)) expect(planned).toBe(ASKED);
        }
      }
    }),
  ));
