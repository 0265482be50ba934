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

interface Placed {
  readonly place: number;
  /** Whether it comes before (-1) or after the rows that stand at its place. These have 0. */
  readonly turn: number;
  readonly move: (place: number) => void;
}

/** Rows that share a place, as the weeks of a program do, keep sharing one. */
function renumber(placed: readonly Placed[]): void {
  let [last, previous] = [-1, ''];
  for (const { place, turn, move } of placed.toSorted(
    (a, b) => a.place - b.place || a.turn - b.turn,
  )) {
    const own = turn === 0 ? `${place}` : '';
    if (!own || own !== previous) last += 1;
    if (last !== place) move(last);
    previous = own;
  }
}

/** Of two rows with one place the older comes first: as in the editor, those behind a placed row move on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  for (const [table, parent, column] of PLACES) {
    const written = builder.steps.filter(
      (step) => step.table === table && (column in step.values || step.operation === 'delete'),
    );
    if (written.length === 0) continue;
    const placeOf = (row: UnknownRecord) => finiteOrNull(row[column]) ?? 0;
    const rows = rowsOf(await builder.reads.dataset('workout_plans'), table);
    const parentOf = new Map(rows.map((row) => [key(row), row[parent]]));
    const byParent = groupBy(written, (s) => s.values[parent] ?? parentOf.get(s.targetId ?? ''));
    for (const [id, steps] of byParent) {
      const others = rows.filter(
        (row) => row[parent] === id && !steps.some(({ targetId }) => targetId === key(row)),
      );
      const stored = others.map((row) => ({
        place: placeOf(row),
        turn: 0,
        move: (place: number) => builder.amend({ table, row }, { [column]: place }),
      }));
      const placed = steps.filter(({ operation }) => operation !== 'delete');
      const changed = placed.map((step) => {
        const place = placeOf(step.values);
        const from = step.before ? placeOf(step.before) : Infinity;
        return {
          place,
          // Two sessions of one day share its place on purpose.
          turn: step.values.order_in_day ? 0 : Math.sign(place - from),
          move: (place: number) => {
            const values = { ...step.values, [column]: place };
            builder.steps[builder.steps.indexOf(step)] = { ...step, values };
          },
        };
      });
      const isTaken = changed.some(
        ({ place, turn }) => turn !== 0 && stored.some((other) => other.place === place),
      );
      if (isTaken) renumber([...stored, ...changed]);
    }
  }
}
