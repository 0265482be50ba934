import type { AiPayloads } from '@shared/ai/action-payloads';
import { requireAi } from '@shared/ai/ai-error';
import type { AiDomain } from '@shared/ai/vocabulary';
import { textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import { addDays, dateOnly, earlierDay, laterDay } from '@shared/days/civil-day';
import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { daysPutOff, movedSchedule } from '@shared/training/moved-schedule';
import { isAssignedPlan, planAnchorDay, scheduledDays } from '@shared/training/planned-days';
import { key } from '../digests';
import { type StepBuilder, withoutUndefined } from './step-builder';

type Parent = readonly [domain: AiDomain, table: string, id: unknown];

/** Where the client lives it may be another day than here. */
export const clientToday = async ({ reads }: StepBuilder): Promise<string> =>
  todayInZone(resolveClientZone(await reads.timeZone()).timezone);

export function validatePlanDates(plan: UnknownRecord): void {
  const [start, end] = [dateOnly(plan.start_date), dateOnly(plan.end_date)];
  requireAi(!start || !end || start <= end, 'invalid_input', 'Das Ende liegt vor dem Beginn.');
}

/** From which a plan's rules count, also without a start date. */
async function firstDayOf(plan: UnknownRecord, builder: StepBuilder): Promise<string> {
  const { timezone } = resolveClientZone(await builder.reads.timeZone());
  return planAnchorDay(plan, timezone) ?? (await clientToday(builder));
}

export async function phaseFields(
  { start_date, end_date, phase_ref }: Omit<AiPayloads['plan_copy'], 'source_ref'>,
  builder: StepBuilder,
): Promise<UnknownRecord> {
  const phase_id =
    phase_ref && (await builder.ownRow('phases', phase_ref, 'Wähle eine Kundenphase.')).id;
  const values = withoutUndefined({ start_date, end_date, phase_id });
  const plan = { ...builder.target?.row, ...values };
  validatePlanDates({ ...plan, start_date: await firstDayOf(plan, builder) });
  return values;
}

/** By when nothing has come, nothing will. */
const RULES_LOOK_AHEAD_DAYS = 5 * 366;

/** Refuses a rhythm that is over, or that lies outside its plan: the client would be asked for nothing. */
async function assertComing(
  builder: StepBuilder,
  [domain, table, planId]: Parent,
  { rrule, rrule_string = rrule, specific_dates: dates }: UnknownRecord,
): Promise<void> {
  if (!rrule_string && jsonList(dates).length === 0) return;
  const stored = (await builder.allRows(domain, table)).find((row) => key(row) === planId);
  const step = builder.steps.find(({ id, targetId = id }) => targetId === planId);
  const plan = { ...stored, ...step?.values };
  const [anchor, today] = [await firstDayOf(plan, builder), await clientToday(builder)];
  const end = dateOnly(plan.end_date) ?? '9999-12-31';
  const from = end < today ? anchor : laterDay(anchor, today);
  const to = earlierDay(end, addDays(from, RULES_LOOK_AHEAD_DAYS));
  requireAi(
    scheduledDays(textOrNull(rrule_string), dates, anchor, from, to).length > 0,
    'invalid_input',
    `Damit wäre ab dem ${from} nichts fällig. Die Regel zählt ab dem ${anchor}, dem ersten Tag des Plans.`,
  );
}

/** Fixed dates add to a rule, so where a change names one of them alone, it takes the other's place. */
export async function rhythmOf(
  builder: StepBuilder,
  plan: Parent,
  change: UnknownRecord,
  row: UnknownRecord = {},
): Promise<UnknownRecord> {
  await assertComing(builder, plan, change);
  const column = plan[0] === 'workout_plans' ? 'rrule' : 'rrule_string';
  const { [column]: rule, specific_dates: dates } = change;
  if (rule === undefined && row[column] && jsonList(dates).length > 0)
    // The supplements' column refuses null.
    return { ...change, [column]: column === 'rrule' ? null : '' };
  const isDated = jsonList(row.specific_dates).length > 0;
  return rule && dates === undefined && isDated ? { ...change, specific_dates: [] } : change;
}

/**
 * Until the changed plan begins, what it asks for on fixed days, or until one, goes along with its start. What
 * the proposal says itself of its parts holds.
 */
export async function moveAlong(
  builder: StepBuilder,
  [domain, table, column]: readonly [domain: AiDomain, table: string, column: string],
  values: UnknownRecord,
): Promise<void> {
  const { row: plan } = builder.target ?? {};
  if (!plan || !('start_date' in values)) return;
  const { timezone } = resolveClientZone(await builder.reads.timeZone());
  const [from, to] = [plan, { ...plan, ...values }].map((each) => planAnchorDay(each, timezone));
  const isHidden = table === 'workouts' && !isAssignedPlan(plan, builder.ctx.clientId);
  const days = daysPutOff(from, to, isHidden ? '' : todayInZone(timezone));
  if (days === 0) return;
  const rows = await builder.allRows(domain, table);
  for (const row of rows.filter((each) => each[column] === key(plan))) {
    const { values: said = {} } = builder.steps.find(({ targetId }) => targetId === key(row)) ?? {};
    const moved = Object.entries(movedSchedule(row, days)).filter(([name]) => !(name in said));
    builder.amend({ table, row }, Object.fromEntries(moved));
  }
}
