import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly } from '@shared/days/civil-day';
import { endedBefore } from '@shared/rrule/rule-days';
import { wholeOf } from '@shared/sdk/schema/references';
import { isPlanRunning, parseSpecificDates } from '@shared/supplements/schedule';
import { daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan, planAnchorDay } from '@shared/training/planned-days';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import type { Moment } from '../../sdk/offline/edits/edit-rules';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { key } from '../digests';
import { once } from '../reads/read-session';
import { linkOf } from './parent-rows';
import { type StepBuilder, withoutUndefined } from './step-builder';

export function validatePlanDates(plan: UnknownRecord): void {
  const [start, end] = [dateOnly(plan.start_date), dateOnly(plan.end_date)];
  requireInput(!start || !end || start <= end, 'Das Ende liegt vor dem Beginn.');
}

export const refuseEnded = (rule: unknown, start: string): void =>
  requireInput(!endedBefore(textOrNull(rule), start), 'Die Wiederholung endet vor ihrem Beginn.');

/** A supplement plan that is closed holds today, for the last time. */
export const refuseOver = (plan: UnknownRecord, today: string) =>
  requireInput(
    !plan.archived_at && isPlanRunning(plan, today),
    'Dieser Plan ist zu Ende. Wähle den laufenden, oder lass ihn zuerst mit end_date weiterlaufen.',
  );

/** A programme's weeks have workouts of their own. */
function isScheduleOver({ rrule, rrule_string, specific_dates }: UnknownRecord, from: string) {
  const [rule, days] = [textOrNull(rrule ?? rrule_string), [...parseSpecificDates(specific_dates)]];
  const hasEnded = rule ? endedBefore(rule, from) !== null : days.length > 0;
  return hasEnded && days.every((day) => day < from);
}

/**
 * Nothing comes of what is planned where all is over, nor of what ends before it would first be due. One whose
 * first day has passed since the preview begins today, and its rules move along.
 */
export async function refuseNeverDue(builder: StepBuilder): Promise<void> {
  const { timeZone, ...proposed } = await builder.clientDay();
  const { today } = await builder.reads.clientDay();
  const tables = new Map<string, Promise<ReadonlyMap<unknown, UnknownRecord>>>();
  const find = async (table: string, id: unknown) => {
    const byId = async () =>
      new Map((await builder.rowsAfter(table)).map((row) => [key(row), row]));
    return (await once(tables, table, byId)).get(id);
  };
  for (const { table, id, targetId = id, operation, values } of builder.steps) {
    const link = operation === 'delete' ? undefined : wholeOf(table);
    const part = link && (await find(table, targetId));
    const whole = part && (await find(link.table, part[link.column]));
    if (!whole) continue;
    const inPlan = link.table === 'workouts';
    const plan = inPlan ? await find('workout_plans', whole.workout_plan_id) : whole;
    requireInput(
      !(inPlan && isScheduleOver(whole, today)),
      'Diese Einheit ist vorbei. Wähle die, die als Nächstes ansteht.',
    );
    refuseOver({ ...plan }, today);
    const start = dateOnly(plan?.start_date) ?? '';
    const first = start < proposed.today ? today : start;
    // What runs already may have been due for the last time.
    const since = operation === 'update' && planAnchorDay({ ...plan }, timeZone);
    refuseEnded(values.rrule ?? values.rrule_string, since || first);
  }
}

/** As in the list to choose from: what is bound to a phase that is over has to leave it at once. */
export async function openPhase(ref: string, builder: StepBuilder): Promise<UnknownRecord> {
  const phase = await builder.ownRow('phases', ref, 'Wähle eine Kundenphase.');
  const { today } = await builder.clientDay();
  requireInput(
    phase.id === builder.target?.row.phase_id || (dateOnly(phase.end_date) ?? today) >= today,
    'Diese Phase ist zu Ende. Wähle eine laufende oder spätere.',
  );
  return phase;
}

export async function phaseFields(
  { start_date, end_date, phase_ref }: Omit<AiPayloads['workout_plan'], 'sessions'>,
  builder: StepBuilder,
): Promise<UnknownRecord> {
  const phase_id = phase_ref && (await openPhase(phase_ref, builder)).id;
  const values = withoutUndefined({ start_date, end_date, phase_id });
  const plan = { ...builder.target?.row, ...values };
  const { today, timeZone } = await builder.clientDay();
  // Also without a start date, its rules count from a first day. One closed before that ends earlier.
  if (start_date || end_date)
    validatePlanDates({ ...plan, start_date: planAnchorDay(plan, timeZone) ?? today });
  return values;
}

/** The moment of an edit of the client's rows, for the rules of their tables. */
export async function momentOf(builder: StepBuilder): Promise<Moment> {
  const { today, timeZone: zone } = await builder.clientDay();
  const [clientOf, calendarOf] = [() => builder.ctx.clientId, () => ({ today, zone })];
  return { reader: mirrorReader, now: builder.createdAt, clientOf, calendarOf };
}

/** A change of the target, or a new row, with what its table's rules store besides. */
export async function storedChange(builder: StepBuilder, table: string, change: UnknownRecord) {
  const edit = { before: builder.target?.row ?? null, change };
  return editRulesOf(table).completed?.(edit, await momentOf(builder)) ?? change;
}

/**
 * Until the changed plan begins, what it asks for on fixed days, or until one, goes along with its start. What
 * the proposal says itself of its parts holds.
 */
export async function moveAlong(
  builder: StepBuilder,
  table: string,
  values: UnknownRecord,
): Promise<void> {
  const { target } = builder;
  const start = dateOnly(values.start_date);
  if (!target || !start) return;
  const plan = target.row;
  const { today, timeZone: timezone } = await builder.clientDay();
  const isHidden = table === 'workouts' && !isAssignedPlan(plan, builder.ctx.clientId);
  const days = daysPutOff(plan, { ...plan, ...values }, { today, timezone }, isHidden);
  const isPart = (row: UnknownRecord) => row[linkOf(table).column] === key(plan);
  if (days === 0) {
    // What lies in a plan that has begun stays where it is.
    const parts = (await builder.rowsAfter(table)).filter(isPart);
    const over = parts.filter((row) => isScheduleOver(row, start)).map(({ name }) => name);
    if (over.length > 0) builder.tell(target, 'endsBefore', ...over);
    return;
  }
  const first = planAnchorDay(plan, timezone) ?? today;
  for (const row of (await builder.allRows(table)).filter(isPart)) {
    const said = builder.steps.find(({ targetId }) => targetId === key(row))?.values;
    await builder.amend({ table, row }, { ...movedSchedule(row, first, days), ...said });
  }
}
