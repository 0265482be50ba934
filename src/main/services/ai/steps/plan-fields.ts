import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireInput } from '@shared/ai/ai-error';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { dateOnly, laterDay } from '@shared/days/civil-day';
import { endedBefore } from '@shared/rrule/rule-days';
import { wholeOf } from '@shared/sdk/schema/references';
import { daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan, planAnchorDay } from '@shared/training/planned-days';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import type { Moment } from '../../sdk/offline/edits/edit-rules';
import { editRulesOf } from '../../sdk/offline/edits/rules-by-table';
import { key } from '../digests';
import { linkOf } from './parent-rows';
import { type StepBuilder, withoutUndefined } from './step-builder';

export function validatePlanDates(plan: UnknownRecord): void {
  const [start, end] = [dateOnly(plan.start_date), dateOnly(plan.end_date)];
  requireInput(!start || !end || start <= end, 'Das Ende liegt vor dem Beginn.');
}

export const refuseEnded = (rule: unknown, start: string): void =>
  requireInput(!endedBefore(textOrNull(rule), start), 'Die Wiederholung endet vor ihrem Beginn.');

/** What a plan asks for until a day must not be over before the plan begins, which may have been put off since. */
export async function refuseNeverDue(builder: StepBuilder): Promise<void> {
  const { today } = await builder.clientDay();
  for (const { table, id, targetId = id, values } of builder.steps) {
    const rule = values.rrule ?? values.rrule_string;
    const whole = rule ? wholeOf(table) : undefined;
    if (!whole) continue;
    const part = (await builder.rowsAfter(table)).find((row) => key(row) === targetId);
    const plans = await builder.rowsAfter(whole.table);
    const plan = plans.find((row) => row.id === part?.[whole.column]);
    refuseEnded(rule, laterDay(today, dateOnly(plan?.start_date) ?? today));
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
  return { reader: mirrorReader, now: new Date().toISOString(), clientOf, calendarOf };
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
  const { row: plan } = builder.target ?? {};
  if (!plan || !('start_date' in values)) return;
  const { today, timeZone: timezone } = await builder.clientDay();
  const isHidden = table === 'workouts' && !isAssignedPlan(plan, builder.ctx.clientId);
  const days = daysPutOff(plan, { ...plan, ...values }, { today, timezone }, isHidden);
  if (days === 0) return;
  for (const row of await builder.allRows(table)) {
    if (row[linkOf(table).column] !== key(plan)) continue;
    const said = builder.steps.find(({ targetId }) => targetId === key(row))?.values;
    await builder.amend({ table, row }, { ...movedSchedule(row, days), ...said });
  }
}
