import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { inEntryOrder } from '@shared/training/workout-order';
import { key } from '../digests';
import type { StepBuilder } from './step-builder';

const TABLE = 'workout_exercises';

/** Just before the exercise that stands at a place, or after it for one that comes from before. */
export const besidePlace = (place: number, former: number | null): number =>
  place + (former !== null && former < place ? 0.25 : -0.25);

/** As in the editor, an exercise that is put in another's place moves the others on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  const steps = builder.steps.filter(({ table }) => table === TABLE);
  if (steps.length === 0) return;
  // Each is followed by the one whose place it takes.
  const former = new Map(
    steps.flatMap(({ id }, n) =>
      steps[n + 1]?.operation === 'delete' ? [[id, steps[n + 1]]] : [],
    ),
  );
  const entries = (await builder.rowsAfter(TABLE)).map((row) => ({
    row,
    order_index: finiteOrNull(row.order_index),
    created_at: textOrNull(former.get(key(row))?.before?.created_at ?? row.created_at),
  }));
  for (const all of groupBy(entries, ({ row }) => row.workout_id).values()) {
    const isPlain = ({ row, order_index }: (typeof all)[number]) =>
      Number.isInteger(order_index ?? 0) &&
      !(former.has(key(row)) && all.some((o) => o.row !== row && o.order_index === order_index));
    if (all.every(isPlain)) continue;
    for (const [place, { row, order_index }] of inEntryOrder(all).entries())
      if (order_index !== place) await builder.amend({ table: TABLE, row }, { order_index: place });
  }
}
