import { resolveClientZone, todayInZone } from '@shared/days/client-day';
import { arrayLiteral } from '@shared/habits/vocabulary';
import { tidyHabit } from './habit-form';
import type { HabitRow, HabitTemplateFormData, HabitTemplateRow } from './habit-records';

type Maybe = string | null | undefined;

/** The server reads a habit's days in the client's zone, so they are never this machine's. */
export const clientToday = (zone: Maybe): string => todayInZone(resolveClientZone(zone).timezone);

/** A create leaves empty columns to the server's defaults. */
export const withoutEmpty = <Columns extends object>(columns: Columns) =>
  Object.fromEntries(
    Object.entries(columns).filter(([, value]) => value !== null && value !== undefined),
  ) as Partial<Columns>;

/** Every column, with null for what is empty: an update keeps what it leaves out. */
export const templateColumns = (form: HabitTemplateFormData): Partial<HabitTemplateRow> => ({
  name: form.name,
  description: form.description,
  icon: form.icon,
  color: form.color,
  identity_statement: form.identityStatement,
  cue_text: form.cueText,
  kind: form.kind,
  schedule_kind: form.scheduleKind,
  weekly_target_count: form.weeklyTargetCount,
  weekdays: arrayLiteral(form.weekdays),
  rrule_string: form.rruleString,
  scheduled_times: arrayLiteral(form.scheduledTimes),
  streak_freezes_per_week: form.streakFreezesPerWeek,
  measurable: form.measurable,
  metric_key: form.metricKey,
  metric_target_value: form.metricTargetValue,
  metric_target_direction: form.metricTargetDirection,
});

export type Recipient = [userId: string, contractId: Maybe, timezone?: Maybe, phaseId?: Maybe];

export const buildHabitPayload = (
  form: HabitTemplateFormData,
  companyId: string,
  ...[userId, contractId, timezone, phaseId]: Recipient
): Partial<HabitRow> =>
  withoutEmpty({
    ...templateColumns(tidyHabit(form)),
    user_id: userId,
    company_id: companyId,
    client_contract_id: contractId,
    phase_id: phaseId,
    timezone: timezone?.trim() ? timezone : null,
    is_active: true,
    start_date: clientToday(timezone),
  });
