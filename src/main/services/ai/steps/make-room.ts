import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { inEntryOrder } from '@shared/training/workout-order';
import type { StepBuilder } from './step-builder';

const TABLE = 'workout_exercises';

/** Just before the exercise that stands at a place, or after it for one that comes from before. */
export const besidePlace = (place: number, former: number | null): number =>
  place + (former !== null && former < place ? 0.25 : -0.25);

/** As in the editor, an exercise that is put in another's place moves the others on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  if (!builder.steps.some(({ table }) => table === TABLE)) return;
  const entries = (await builder.rowsAfter(TABLE)).map((row) => ({
    row,
    order_index: finiteOrNull(row.order_index),
    created_at: textOrNull(row.created_at),
  }));
  for (const all of groupBy(entries, ({ row }) => row.workout_id).values()) {
    if (all.every(({ order_index }) => Number.isInteger(order_index ?? 0))) continue;
    for (const [place, { row, order_index }] of inEntryOrder(all).entries())
      if (order_index !== place) await builder.amend({ table: TABLE, row }, { order_index: place });
  }
}
