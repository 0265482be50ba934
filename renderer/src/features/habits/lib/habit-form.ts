import { dateOnly } from '@shared/days/civil-day';
import { arrayLiteral } from '@shared/habits/vocabulary';
import { canonicalMetricKey } from '@shared/metrics/keys';
import {
  DEFAULT_HABIT_WEEKDAYS,
  type HabitCardVM,
  type HabitRow,
  type HabitScheduleKind,
  type HabitShape,
} from './habit-records';

export interface HabitInstanceFormData extends HabitShape {
  readonly isSystem: boolean;
  readonly phaseId: string | null;
  readonly startDate: string;
  readonly endDate: string | null;
  readonly isActive: boolean;
}

/** The server locks the name and the metric of the habits that it seeds. */
export const habitEditability = ({ isSystem }: { readonly isSystem: boolean }) => ({
  identity: !isSystem,
  schedule: true,
  measurement: !isSystem,
  lifecycle: true,
  deletable: !isSystem,
});

export type HabitEditability = ReturnType<typeof habitEditability>;

export const toDateInput = (value: string | null | undefined): string => dateOnly(value) ?? '';

const weekdaysOrDefault = ({ weekdays }: HabitShape) => [
  ...(weekdays.length > 0 ? weekdays : DEFAULT_HABIT_WEEKDAYS),
];

export const toHabitInstanceForm = (habit: HabitCardVM): HabitInstanceFormData => ({
  ...habit,
  weekdays: weekdaysOrDefault(habit),
  scheduledTimes: [...habit.scheduledTimes],
  startDate: toDateInput(habit.startDate),
  endDate: toDateInput(habit.endDate),
});

/** A new kind starts from a schedule that is valid as it is. */
export const withScheduleKind = (form: HabitShape, scheduleKind: HabitScheduleKind) => ({
  scheduleKind,
  weekdays: weekdaysOrDefault(form),
  weeklyTargetCount: form.weeklyTargetCount ?? 3,
  rruleString: form.rruleString ?? 'FREQ=DAILY;INTERVAL=2',
});

/** Of another metric, a target would mean something else: 2000 ml would become 2000 steps. */
export const withMetric = ({ metricKey, metricTargetValue }: HabitShape, picked: string) => ({
  metricKey: picked,
  metricTargetValue:
    canonicalMetricKey(metricKey ?? '') === canonicalMetricKey(picked) ? metricTargetValue : null,
});

/** Without a direction, nothing would tell the client whether it is the least or the most. */
export const withMetricTarget = (
  { kind, metricTargetDirection }: HabitShape,
  metricTargetValue: number | null,
) => ({
  metricTargetValue,
  metricTargetDirection: metricTargetDirection ?? (kind === 'build' ? 'at_least' : 'at_most'),
});

export const normalizeTimes = (times: readonly string[]): string[] =>
  [...new Set(times.map((time) => time.trim()).filter(Boolean))].sort();

/** The form as it is stored: trimmed, and without the fields that its choices have switched off. */
export function tidyHabit<Form extends HabitShape>(form: Form): Form {
  const { scheduleKind: kind, measurable } = form;
  const text = (value: string | null) => value?.trim() || null;
  return {
    ...form,
    name: form.name.trim(),
    description: text(form.description),
    identityStatement: text(form.identityStatement),
    cueText: text(form.cueText),
    weeklyTargetCount: kind === 'weekly_target' ? form.weeklyTargetCount : null,
    weekdays: kind === 'weekdays' ? form.weekdays.toSorted((a, b) => a - b) : [],
    rruleString: kind === 'rrule' ? text(form.rruleString) : null,
    scheduledTimes: normalizeTimes(form.scheduledTimes),
    // The server looks at the key, not at the flag.
    metricKey: measurable ? text(form.metricKey) : null,
    metricTargetValue: measurable ? form.metricTargetValue : null,
    metricTargetDirection: measurable ? form.metricTargetDirection : null,
  };
}

const isWholeUpToSeven = (value: number | null, min: number): boolean =>
  value !== null && Number.isInteger(value) && value >= min && value <= 7;

/** The server's own checks: its refusal would come long after the edit looked saved. */
export function validateHabitShape(form: HabitShape & Partial<HabitInstanceFormData>) {
  const { scheduleKind: kind } = form;
  // The name and the metric of a seeded habit are nobody's to enter.
  const isOpen = !form.isSystem;
  if (isOpen && !form.name.trim()) return 'clients.habits.nameRequired';
  if (kind === 'weekdays' && form.weekdays.length === 0) return 'clients.habits.pickWeekday';
  if (kind === 'weekly_target' && !isWholeUpToSeven(form.weeklyTargetCount, 1)) {
    return 'clients.habits.setWeeklyTarget';
  }
  if (kind === 'rrule' && !form.rruleString?.trim()) return 'clients.habits.setRrule';
  // Without one the client would never be asked for a value.
  if (isOpen && form.measurable && !form.metricKey?.trim()) return 'clients.habits.chooseMetric';
  return isWholeUpToSeven(form.streakFreezesPerWeek, 0) ? null : 'clients.habits.freezesRange';
}

function validateDates({ startDate, endDate }: HabitInstanceFormData) {
  if (!startDate) return 'clients.habits.startDateRequired';
  return endDate && endDate < startDate ? 'clients.habits.endBeforeStart' : null;
}

/** Returns the translation key of the first problem. */
export const validateHabitInstanceForm = (form: HabitInstanceFormData) =>
  validateHabitShape(form) ?? validateDates(form);

export type HabitProblem = ReturnType<typeof validateHabitInstanceForm> | 'habits.editor.nameTaken';

/** A locked section is left out, so that it can't undo what the client changed meanwhile. */
export function buildHabitInstanceUpdates(
  draft: HabitInstanceFormData,
  open: HabitEditability,
): Partial<HabitRow> {
  const form = tidyHabit(draft);
  return {
    ...(open.identity && {
      name: form.name,
      description: form.description,
      identity_statement: form.identityStatement,
      cue_text: form.cueText,
      kind: form.kind,
    }),
    ...(open.schedule && {
      schedule_kind: form.scheduleKind,
      weekly_target_count: form.weeklyTargetCount,
      weekdays: arrayLiteral(form.weekdays),
      rrule_string: form.rruleString,
      scheduled_times: arrayLiteral(form.scheduledTimes),
      streak_freezes_per_week: form.streakFreezesPerWeek,
    }),
    ...(open.measurement && {
      measurable: form.measurable,
      metric_key: form.metricKey,
      metric_target_value: form.metricTargetValue,
      metric_target_direction: form.metricTargetDirection,
    }),
    ...(open.lifecycle && {
      phase_id: form.phaseId || null,
      start_date: form.startDate,
      end_date: form.endDate || null,
      is_active: form.isActive,
    }),
  };
}
