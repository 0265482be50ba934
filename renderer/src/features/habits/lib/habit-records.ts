/*
 * Defines the habit types and maps database rows to the objects that the forms, labels and hooks
 * work with. toHabitTemplateForm does the shared part for templates and prescribed habits alike;
 * the list item and card mappers spread its result and add their own columns. The mappers settle
 * missing columns and the different wire forms of lists, numbers and flags, so later code can rely
 * on one shape. They don't check ranges: that is left to the form validation.
 */
import { finiteOrNull } from '@shared/core/numbers';
import type { WithPast } from '@shared/habits/habit-days';
import type { RolloverBinding } from '@shared/habits/phase-rollover';
import {
  type HABIT_KINDS,
  type HABIT_SCHEDULE_KINDS,
  parseIntList,
  parseStringList,
} from '@shared/habits/vocabulary';
import type { TableRow } from '@shared/sdk/table-row';

export const HABIT_METRIC_DIRECTIONS = ['at_least', 'at_most', 'exact'] as const;
export const HABIT_COMPLETION_STATUSES = ['completed', 'skipped', 'missed', 'frozen'] as const;
/**
 * Monday to Friday, in ISO numbers. The habit form puts these in when a habit has no weekdays, so
 * that switching to the weekday schedule starts with a valid choice.
 */
export const DEFAULT_HABIT_WEEKDAYS: readonly number[] = [1, 2, 3, 4, 5];

/** A newer server may store values that this build doesn't know. They pass through unchanged. */
type Known<Values extends readonly string[]> = Values[number] | (string & {});

/**
 * The known values still complete in an editor, but the type accepts other strings too, so a
 * switch over it needs a default branch.
 */
export type HabitKind = Known<typeof HABIT_KINDS>;
export type HabitScheduleKind = Known<typeof HABIT_SCHEDULE_KINDS>;
export type HabitMetricDirection = Known<typeof HABIT_METRIC_DIRECTIONS>;
export type HabitCompletionStatus = Known<typeof HABIT_COMPLETION_STATUSES>;

export type HabitRow = TableRow<'habits'>;
export type HabitTemplateRow = TableRow<'company_habit_templates'>;

/** What a habit asks of a client. Templates and prescribed habits both have it. */
export interface HabitShape {
  readonly name: string;
  readonly description: string | null;
  readonly identityStatement: string | null;
  readonly cueText: string | null;
  readonly kind: HabitKind;
  readonly scheduleKind: HabitScheduleKind;
  /**
   * Counts only for the weekly_target schedule, where validation wants a whole number from 1 to 7.
   * tidyHabit sets it to null for the other kinds.
   */
  readonly weeklyTargetCount: number | null;
  /** ISO weekdays: 1 is Monday. */
  readonly weekdays: readonly number[];
  /**
   * Counts only for the rrule schedule; tidyHabit clears it for the others.
   */
  readonly rruleString: string | null;
  /**
   * Times such as "08:00". tidyHabit trims, deduplicates and sorts them as text, which is the
   * order of the day only while hours have two digits.
   */
  readonly scheduledTimes: readonly string[];
  /**
   * Validation wants a whole number from 0 to 7, and NaN fails it as well.
   */
  readonly streakFreezesPerWeek: number;
  readonly measurable: boolean;
  /**
   * May still be set while measurable is false, so that a form can switch back without losing it;
   * tidyHabit drops it on the way to storage.
   */
  readonly metricKey: string | null;
  readonly metricTargetValue: number | null;
  /**
   * Null until one is chosen. Setting a target through withMetricTarget fills it in: at_least for
   * a build habit, at_most for other kinds.
   */
  readonly metricTargetDirection: HabitMetricDirection | null;
}

export interface HabitTemplateFormData extends HabitShape {
  readonly icon: string | null;
  readonly color: string | null;
}

/**
 * Zero is a finite number and is kept; the fallback is used only where finiteOrNull gives null.
 */
export const toNum = (value: unknown, fallback: number): number => finiteOrNull(value) ?? fallback;

/**
 * Accepts lists as arrays or as text, such as "[1,3,5]" or "{7,1}", and a flag as a boolean or the
 * text "true". A missing weekly target stays null, while an unreadable one becomes 0, which
 * validation refuses for a weekly schedule. A metric target of "0" is read as 0 and an empty one
 * as null.
 */
export const toHabitTemplateForm = (row: Omit<HabitTemplateRow, 'id'>): HabitTemplateFormData => ({
  name: row.name ?? '',
  description: row.description ?? null,
  icon: row.icon ?? null,
  color: row.color ?? null,
  identityStatement: row.identity_statement ?? null,
  cueText: row.cue_text ?? null,
  kind: row.kind ?? 'build',
  scheduleKind: row.schedule_kind ?? 'daily',
  weeklyTargetCount:
    (row.weekly_target_count ?? null) === null ? null : toNum(row.weekly_target_count, 0),
  weekdays: parseIntList(row.weekdays),
  rruleString: row.rrule_string ?? null,
  scheduledTimes: parseStringList(row.scheduled_times),
  streakFreezesPerWeek: toNum(row.streak_freezes_per_week, 0),
  measurable: row.measurable === true || row.measurable === 'true',
  metricKey: row.metric_key ?? null,
  metricTargetValue: finiteOrNull(row.metric_target_value),
  metricTargetDirection: row.metric_target_direction ?? null,
});

/**
 * Passes a row with nothing but a name through the normal mapping, so a new template gets the same
 * defaults as a stored one with empty columns: a daily build habit with no freezes.
 */
export const makeBlankTemplate = (name: string) => toHabitTemplateForm({ name });

export const toHabitTemplateListItem = (row: HabitTemplateRow) => ({
  ...toHabitTemplateForm(row),
  id: row.id,
  companyId: row.company_id ?? '',
  updatedAt: row.updated_at ?? null,
});

export const toHabitStreakVM = (row: TableRow<'habit_streaks'>) => ({
  habitId: row.habit_id ?? '',
  currentStreak: toNum(row.current_streak, 0),
  longestStreak: toNum(row.longest_streak, 0),
  lastCompletionDate: row.last_completion_date ?? null,
  freezesUsedIsoYearWeek: toNum(row.freezes_used_iso_year_week, 0),
});

/**
 * The shared columns come from the template mapping. A missing is_active counts as active and a
 * missing is_system as not seeded, which leaves the name and metric open to editing.
 */
export const toHabitCardVM = (row: HabitRow, streak: TableRow<'habit_streaks'> | null) => ({
  ...toHabitTemplateForm(row),
  id: row.id,
  userId: row.user_id ?? '',
  timezone: row.timezone ?? null,
  companyId: row.company_id ?? null,
  clientContractId: row.client_contract_id ?? null,
  isSystem: row.is_system ?? false,
  systemSlug: row.system_slug ?? null,
  isActive: row.is_active ?? true,
  /** Uncut: it may be an instant at UTC midnight. */
  startDate: row.start_date ?? '',
  endDate: row.end_date ?? null,
  pausedFrom: row.paused_from ?? null,
  pausedUntil: row.paused_until ?? null,
  archivedAt: row.archived_at ?? null,
  updatedAt: row.updated_at ?? null,
  createdAt: row.created_at ?? null,
  phaseId: row.phase_id ?? null,
  /** Null until the server has computed one, which is not the same as a streak of zero. */
  streak: streak && toHabitStreakVM(streak),
});

/**
 * The date is cut to its first ten characters, so "2026-06-01T00:00:00Z" becomes "2026-06-01".
 * useHabitCompletions uses it as the key of its map by date, where an uncut instant wouldn't be
 * found by a plain day.
 */
export function toHabitCompletionVM(row: TableRow<'habit_completions'>) {
  // A row without a status counts as missed, so it can't pass for a completed dose.
  const status: HabitCompletionStatus = row.status ?? 'missed';
  return {
    id: row.id,
    habitId: row.habit_id ?? '',
    userId: row.user_id ?? '',
    scheduledDate: row.scheduled_date?.slice(0, 10) ?? '',
    /** Empty for a habit with a single dose. */
    scheduledTime: row.scheduled_time ?? '',
    status,
    completedAt: row.completed_at ?? null,
    valueNumber: finiteOrNull(row.value_number),
    note: row.note ?? null,
  };
}

export type HabitTemplateListItem = ReturnType<typeof toHabitTemplateListItem>;
export type HabitStreakVM = ReturnType<typeof toHabitStreakVM>;
export type HabitCardVM = WithPast<ReturnType<typeof toHabitCardVM>>;
export type HabitCompletionVM = ReturnType<typeof toHabitCompletionVM>;

/** What a phase's end finds bound to it. */
export const habitBinding = ({
  id,
  phaseId,
  isActive,
  archivedAt,
}: HabitCardVM): RolloverBinding => ({
  id,
  kind: 'habit',
  phaseId,
  isActive: isActive && !archivedAt,
});
