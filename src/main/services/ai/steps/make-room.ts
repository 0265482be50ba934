import { compareText } from '@shared/core/compare-text';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import type { StepBuilder } from './step-builder';

const TABLE = 'workout_exercises';

const placeOf = (row: UnknownRecord) => finiteOrNull(row.order_index) ?? 0;

/** Just before the exercise that stands at a place, or after it for one that comes from before. */
export const besidePlace = (place: number, former: number | null): number =>
  place + (former !== null && former < place ? 0.25 : -0.25);

/** As in the editor, an exercise that is put in another's place moves the others on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  const isBetween = (row: UnknownRecord) => !Number.isInteger(placeOf(row));
  if (!builder.steps.some(({ values }) => isBetween(values))) return;
  const rows = await builder.rowsAfter(TABLE);
  for (const workout of new Set(rows.filter(isBetween).map(({ workout_id }) => workout_id))) {
    const entries = rows
      .filter(({ workout_id }) => workout_id === workout)
      .sort(
        (a, b) =>
          placeOf(a) - placeOf(b) ||
          compareText(textOrNull(a.created_at), textOrNull(b.created_at)),
      );
    for (const [order_index, row] of entries.entries())
      if (placeOf(row) !== order_index) builder.amend({ table: TABLE, row }, { order_index });
  }
}
