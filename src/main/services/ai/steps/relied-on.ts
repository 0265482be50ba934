import { requireInput } from '@shared/ai/ai-error';
import { domainOf } from '@shared/ai/domain-sources';
import type { AiChangeStep } from '@shared/ai/records';
import { namesOneOf } from '@shared/contracts/day-overrides';
import { textOrNull } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { coversDay, type DayTerm } from '@shared/days/day-term';
import { isPlanOpen } from '@shared/supplements/schedule';
import { key } from '../digests';
import { isWithin } from '../reads/select-records';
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

/** As on the screens, what a coming day was given instead is changed there first. */
export async function refuseReliedOn(builder: StepBuilder): Promise<void> {
  const { today } = await builder.clientDay();
  for (const step of builder.steps) {
    const { table, operation, targetId } = step;
    if (!targetId) continue;
    const { records } = await builder.reads.dataset(domainOf(table));
    const removed = operation === 'delete' ? records.filter(isWithin(targetId, records)) : [];
    // Nothing goes along that came or changed since the preview.
    for (const record of removed) builder.restOn(record);
    if (table === 'workout_exercises') continue;
    const term = termAfter(step, today);
    const named = await daysNaming(builder, [targetId, ...removed.map(({ row }) => key(row))]);
    const days = named.filter((day) => !coversDay(term, day));
    requireInput(
      days.length === 0,
      `Tagesausnahmen nutzen das noch (${days.join(', ')}). Ändere sie zuerst mit schedule_change.`,
    );
  }
}
