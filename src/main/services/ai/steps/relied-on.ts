import { requireInput } from '@shared/ai/ai-error';
import type { AiChangeStep } from '@shared/ai/records';
import { namesOneOf } from '@shared/contracts/day-overrides';
import { textOrNull } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { coversDay, type DayTerm } from '@shared/days/day-term';
import { partsOf } from '@shared/sdk/schema/references';
import { isPlanOpen } from '@shared/supplements/schedule';
import { key } from '../digests';
import type { AiRecord } from '../reads/read-session';
import { linkOf } from './parent-rows';
import type { StepBuilder } from './step-builder';

/** The client's coming days with an exception that names one of these rows. */
export async function daysNaming(builder: StepBuilder, ids: readonly string[]): Promise<string[]> {
  const { today } = await builder.clientDay();
  const exceptions = await builder.allRows('day_overrides');
  const named = exceptions.filter((row) => namesOneOf(row, ids));
  const days = named.flatMap(({ override_date }) => dateOnly(override_date) ?? []);
  return days.filter((day) => day >= today).sort();
}

/** The days on which a changed row is there for those that were given it. */
function termAfter({ operation, table, values }: AiChangeStep, today: string): DayTerm | null {
  if (operation === 'delete' || values.published_at === null) return null;
  // A workout that was put on a day stays there.
  if (table === 'workout_plans') return { from: null, to: null };
  const to = isPlanOpen({ status: textOrNull(values.status) }) ? dateOnly(values.end_date) : today;
  return { from: dateOnly(values.start_date), to };
}

/** All that goes with a deleted row. */
async function partsWithin(builder: StepBuilder, whole: string, id: unknown): Promise<AiRecord[]> {
  const found = partsOf(whole).map(async (table): Promise<AiRecord[]> => {
    const { rows } = await builder.reads.table(table);
    const parts = rows.filter((row) => row[linkOf(table).column] === id);
    const within = parts.map((row) => partsWithin(builder, table, row.id));
    return [...parts.map((row) => ({ table, row })), ...(await Promise.all(within)).flat()];
  });
  return (await Promise.all(found)).flat();
}

/** As on the screens, what a coming day was given instead is changed there first. */
export async function refuseReliedOn(builder: StepBuilder): Promise<void> {
  const { today } = await builder.clientDay();
  for (const step of builder.steps) {
    const { table, operation, targetId } = step;
    if (!targetId) continue;
    const parts = operation === 'delete' ? await partsWithin(builder, table, targetId) : [];
    for (const part of parts) builder.restOn(part);
    if (table === 'workout_exercises') continue;
    const term = termAfter(step, today);
    const named = await daysNaming(builder, [targetId, ...parts.map(({ row }) => key(row))]);
    const days = named.filter((day) => !coversDay(term, day));
    requireInput(
      days.length === 0,
      `Tagesausnahmen nutzen das noch (${days.join(', ')}). Ändere sie zuerst mit schedule_change.`,
    );
  }
}
