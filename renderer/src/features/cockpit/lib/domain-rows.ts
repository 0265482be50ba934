/** The rows of the habits, surveys and goals cards. A rate is always taken over what was due. */
import { groupBy } from '@shared/core/group-by';
import { percentOf, sum } from '@shared/core/numbers';
import { dateOnly } from '@shared/days/civil-day';
import { hasEnded } from '@shared/days/day-term';
import {
  goalReadings,
  goalTimeProgress,
  isGoalConsentLocked,
  isGoalInProgress,
  isGoalOverdue,
  proximityOf,
} from '@shared/goals/progress';
import {
  completedScheduledDosesInWindow,
  computeAdherenceInWindow,
  type HabitCalendar,
  isPausedOn,
  onClientCalendar,
  scheduledDosesInWindow,
} from '@shared/habits/habit-days';
import type { TableRow } from '@shared/sdk/table-row';
import {
  answersOfClient,
  type ClientSurveySources,
  clientSurveyRates,
} from '@shared/surveys/client-surveys';
import type { HabitCardVM, HabitCompletionVM } from '@/features/habits/lib/habit-records';
import type { DayWindow } from './domain-summary';

/**
 * Stands in the sort for a habit without a rate: one more than 100, so it comes after a habit that
 * was fully kept.
 */
const AFTER_EVERY_RATE = 101;

/**
 * Worst first: the card shows which habit the client is dropping. One that was archived, switched off
 * or ended with its contract stays as long as something was due before.
 */
export function habitWindowRows(
  habits: readonly HabitCardVM[],
  completions: readonly HabitCompletionVM[],
  { start, end }: DayWindow,
  { today, ...calendar }: HabitCalendar & { readonly today: string },
) {
  const dosesOf = groupBy(completions, ({ habitId }) => habitId);
  return habits
    .map((row) => {
      const doses = dosesOf.get(row.id) ?? [];
      // The doses go in as well, because a dose that was done on a day off still counts as due,
      // while a missed one is excused.
      const habit = onClientCalendar(row, calendar, doses);
      // Decides three things below: without a dose due there is no rate, which is null rather than
      // 0, the habit sorts last, and one that is switched off, archived or ended disappears from
      // the list.
      const scheduledDoses = scheduledDosesInWindow(habit, start, end);
      return {
        id: habit.id,
        habit,
        scheduledDoses,
        completedDoses: completedScheduledDosesInWindow(habit, doses, start, end),
        adherence: scheduledDoses > 0 ? computeAdherenceInWindow(habit, doses, start, end) : null,
        currentStreak: habit.streak?.currentStreak ?? 0,
        isOff: !habit.isActive || habit.archivedAt !== null || hasEnded(habit.term, today),
        paused: habit.isActive && isPausedOn(habit, today),
      };
    })
    .filter(({ isOff, scheduledDoses }) => !isOff || scheduledDoses > 0)
    .sort(
      (a, b) =>
        (a.adherence ?? AFTER_EVERY_RATE) - (b.adherence ?? AFTER_EVERY_RATE) ||
        a.id.localeCompare(b.id),
    );
}

export type HabitWindowRow = ReturnType<typeof habitWindowRows>[number];

/** Over all doses, so that a daily habit weighs more than a weekly one. */
export function habitTotals(rows: readonly HabitWindowRow[]) {
  // A habit with 3 of 7 doses and one with 1 of 1 make 4 of 8, so 50 percent; the mean of their
  // rates would be about 71.
  const scheduled = sum(rows.map((row) => row.scheduledDoses));
  const completed = sum(rows.map((row) => row.completedDoses));
  const pct = percentOf(completed, scheduled);
  // More doses may be done than were due, so the share stops at 100.
  return { scheduled, completed, pct: pct === null ? null : Math.min(100, pct) };
}

export function surveyWindowSummary(sources: ClientSurveySources, window: DayWindow | undefined) {
  // Without a window there are no rows and the totals are 0, but undated answers are still
  // counted.
  const rates = window ? clientSurveyRates(sources, window.start, window.end) : [];
  const rows = rates
    .map(({ surveyId, surveyName, expected, actual, skipped, rate, openDays, ...survey }) => ({
      surveyId,
      name: surveyName,
      isActive: survey.isActive,
      scheduled: expected,
      completed: actual,
      pending: openDays.length,
      skipped,
      ratePct: rate,
      lastCompletedAt: survey.lastCompletedDate ?? null,
    }))
    .sort((a, b) => a.ratePct - b.ratePct || a.surveyId.localeCompare(b.surveyId));
  const totalScheduled = sum(rows.map((row) => row.scheduled));
  const totalCompleted = sum(rows.map((row) => row.completed));
  // The overall rate comes from the summed slots, not from the rates of the rows, so a survey with
  // many slots weighs more. Answers without a day can't be matched to a slot or a window, so they
  // are counted over all of the client's answers.
  return {
    rows,
    totalScheduled,
    totalCompleted,
    overallPct: percentOf(totalCompleted, totalScheduled),
    undatedCount: answersOfClient(sources).filter((row) => !dateOnly(row.scheduled_date)).length,
  };
}

export type SurveyWindowRow = ReturnType<typeof surveyWindowSummary>['rows'][number];

function toGoalRow(goal: TableRow<'client_goals'>, window: DayWindow | undefined, today: string) {
  const consentLocked = isGoalConsentLocked(goal);
  // The start and the current value come back as null for a locked goal or one that was never
  // measured, so that a stored 0 isn't shown as a reading.
  const { start, current, target } = goalReadings(goal);
  // Cut to the day because the window check compares strings: "2026-08-09T00:00:00Z" would sort
  // after "2026-08-09" and miss a window that ends on that day.
  const deadline = dateOnly(goal.deadline);
  return {
    id: goal.id,
    title: goal.title ?? '',
    status: goal.status,
    category: goal.category ?? null,
    unit: goal.unit ?? null,
    startValue: start,
    currentValue: current,
    targetValue: target,
    deadline,
    proximity: proximityOf(goal),
    time: goalTimeProgress({ start: goal.entry_date ?? goal.created_at, deadline, now: today }),
    dueInWindow: Boolean(window && deadline && window.start <= deadline && deadline <= window.end),
    consentLocked,
  };
}

export type GoalRow = ReturnType<typeof toGoalRow>;

/** Goals outlast any window, so it only decides which of them count as due. */
export function goalSummary(
  goals: readonly TableRow<'client_goals'>[],
  window: DayWindow | undefined,
  today: string,
) {
  const rows = goals.map((goal) => toGoalRow(goal, window, today));
  // The counts are independent of each other: an active goal due today is in both the active and
  // the due count.
  const count = (counts: (row: GoalRow) => boolean) => rows.filter(counts).length;
  return {
    rows,
    activeCount: count(isGoalInProgress),
    completedCount: count(({ status }) => status === 'completed'),
    dueInWindowCount: count(({ dueInWindow }) => dueInWindow),
    overdueCount: count((row) => isGoalOverdue(row, row.time)),
  };
}
