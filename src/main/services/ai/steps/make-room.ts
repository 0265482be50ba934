import { groupBy } from '@shared/core/group-by';
import type { UnknownRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { key } from '../digests';
import { rowsOf } from '../reads/read-session';
import type { StepBuilder } from './step-builder';

/** By table, the columns of the parent and of the place among its rows. */
const PLACES = [
  ['workouts', 'workout_plan_id', 'day_index'],
  ['workout_exercises', 'workout_id', 'order_index'],
] as const;

/** New places beside those that are taken. Rows that share one, as in a program's weeks, keep doing so. */
function placesBeside(
  taken: readonly number[],
  left: readonly number[],
  places: readonly number[],
) {
  const moved = new Map<number, number>();
  let last = -1;
  for (const place of [...new Set(places)].sort((a, b) => a - b)) {
    last = Math.max(last + 1, place - left.filter((each) => each < place).length);
    while (taken.includes(last)) last += 1;
    moved.set(place, last);
  }
  return moved;
}

/** Of two rows with one place the older comes first: as in the editor, those behind a placed row move on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  for (const [table, parent, column] of PLACES) {
    const placeOf = (row: UnknownRecord) => finiteOrNull(row[column]) ?? 0;
    const written = builder.steps.filter((step) => step.table === table && column in step.values);
    const placed = written.filter(
      ({ values, before }) =>
        !values.order_in_day && (!before || placeOf(before) !== placeOf(values)),
    );
    if (placed.length === 0) continue;
    const rows = rowsOf(await builder.reads.dataset('workout_plans'), table);
    const parentOf = new Map(rows.map((row) => [key(row), row[parent]]));
    const byParent = groupBy(placed, (s) => s.values[parent] ?? parentOf.get(s.targetId ?? ''));
    for (const [id, steps] of byParent) {
      const others = rows.filter(
        (row) => row[parent] === id && !written.some(({ targetId }) => targetId === key(row)),
      );
      const taken = steps.map(({ values }) => placeOf(values));
      if (!others.some((row) => taken.includes(placeOf(row)))) continue;
      const left = steps.flatMap(({ before }) => (before ? placeOf(before) : []));
      const moved = placesBeside(taken, left, others.map(placeOf));
      for (const row of others) {
        const place = moved.get(placeOf(row));
        if (place !== placeOf(row)) builder.amend({ table, row }, { [column]: place });
      }
    }
  }
}
