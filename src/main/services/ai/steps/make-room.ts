import { compareText } from '@shared/core/compare-text';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { key } from '../digests';
import type { StepBuilder } from './step-builder';

const TABLE = 'workout_exercises';

const placeOf = (row: UnknownRecord) => finiteOrNull(row.order_index) ?? 0;

/** As in the editor, an exercise that is put in another's place moves the others on. */
export async function makeRoom(builder: StepBuilder): Promise<void> {
  const { turns } = builder;
  if (turns.size === 0) return;
  const turnOf = (row: UnknownRecord) => turns.get(key(row)) ?? 0;
  const rows = await builder.rowsAfter(TABLE);
  const workouts = rows.flatMap((row) => (turnOf(row) === 0 ? [] : row.workout_id));
  for (const workout of new Set(workouts)) {
    const entries = rows
      .filter(({ workout_id }) => workout_id === workout)
      .sort(
        (a, b) =>
          placeOf(a) - placeOf(b) ||
          turnOf(a) - turnOf(b) ||
          compareText(textOrNull(a.created_at), textOrNull(b.created_at)),
      );
    if (new Set(entries.map(placeOf)).size === entries.length) continue;
    for (const [order_index, row] of entries.entries())
      if (placeOf(row) !== order_index) builder.amend({ table: TABLE, row }, { order_index });
  }
}
