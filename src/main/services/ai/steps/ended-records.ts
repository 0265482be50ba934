import { requireAi, requireInput } from '@shared/ai/ai-error';
import type { AiChangeStep } from '@shared/ai/records';
import { namesOneOf } from '@shared/contracts/day-overrides';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { coversDay, type DayTerm } from '@shared/days/day-term';
import { parseRRuleString } from '@shared/rrule/rule-text';
import { partsOf } from '@shared/sdk/schema/references';
import { isPlanOpen, parseSpecificDates } from '@shared/supplements/schedule';
import { key } from '../digests';
import { type AiReadSession, type AiRecord, isInScope } from '../reads/read-session';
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

/** As on the screens, what a coming day was given instead is changed there first. */
export async function refuseReliedOn(
  builder: StepBuilder,
  step: AiChangeStep,
  ended: readonly AiRecord[],
): Promise<void> {
  const { table, targetId } = step;
  if (!targetId || table === 'workout_exercises') return;
  const term = termAfter(step, (await builder.clientDay()).today);
  const named = await daysNaming(builder, [targetId, ...ended.map(({ row }) => key(row))]);
  const days = named.filter((day) => !coversDay(term, day));
  requireInput(
    days.length === 0,
    `Tagesausnahmen nutzen das noch (${days.join(', ')}). Ändere sie zuerst mit schedule_change.`,
  );
}

const hasFixedDays = ({ rrule, rrule_string, specific_dates }: UnknownRecord) =>
  parseRRuleString(textOrNull(rrule ?? rrule_string)).until !== null ||
  parseSpecificDates(specific_dates).size > 0;

/**
 * What a change ends or moves beside its own record: the exception that a day already has, the habits that a
 * phase leaves behind, the parts of what is deleted or begins on another day. Nothing may be among it that came
 * since the preview, or that belongs to another contract, where the preview can't show it.
 */
export async function endedRecords(
  { operation, table, targetId, values, before }: AiChangeStep,
  reads: AiReadSession,
): Promise<AiRecord[]> {
  const isDeleted = operation === 'delete';
  const find = async (table: string, isEnded: (row: UnknownRecord) => boolean) => {
    const { rows } = await reads.table(table);
    const ended = rows.filter(isEnded).map((row) => ({ table, row }));
    requireAi(
      ended.every((record) => isInScope(record, reads.context)),
      'scope_denied',
      'Das beträfe auch Einträge aus einem anderen Vertrag. Ändern kann sie nur der Trainer selbst.',
    );
    return ended;
  };
  const partsWithin = async (whole: string, id: unknown): Promise<AiRecord[]> => {
    const found = partsOf(whole).map((part) =>
      find(part, (row) => row[linkOf(part).column] === id && (isDeleted || hasFixedDays(row))),
    );
    const parts = (await Promise.all(found)).flat();
    const within = isDeleted ? parts.map(({ table, row }) => partsWithin(table, row.id)) : [];
    return [...parts, ...(await Promise.all(within)).flat()];
  };

  if (table === 'schedule_change')
    return find(
      'day_overrides',
      (row) =>
        row.user_id === reads.context.clientId &&
        row.feature === values.feature &&
        dateOnly(row.override_date) === values.date,
    );
  if (table === 'habit_rollover')
    return find('habits', (row) => row.phase_id === values.from_phase_id && !row.archived_at);
  const isMoved = before && before.start_date !== values.start_date;
  return isDeleted || isMoved ? partsWithin(table, targetId) : [];
}
