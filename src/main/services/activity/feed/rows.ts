/** Turns stored rows into feed rows. A row without a readable time or day gives none. */
import {
  type ActivityPayloads,
  deeplinkFor,
  type FeedEventType,
  type FeedRowOf,
  TYPE_ICON,
} from '@shared/activity/activity-feed';
import { noteCategoryLabel } from '@shared/clients/note-categories';
import { finiteOrNull } from '@shared/core/numbers';
import { cycleFlowLabel, cycleMoodLabel, cycleSymptomLabel } from '@shared/cycle/tokens';
import { dateOnly, dayCount } from '@shared/days/civil-day';
import { instantMs, todayInZone, workoutDayBy, workoutStart } from '@shared/days/client-day';
import { localClock } from '@shared/days/zoned-clock';
import { goalReadings, isRaceGoal } from '@shared/goals/progress';
import { phaseIntentLabel } from '@shared/habits/phase-intents';
import { hasMeasuredTime } from '@shared/metrics/active-sources';
import type { TableRow } from '@shared/sdk/table-row';
import { surveyOutcome } from '@shared/surveys/schedule';
import { resolveSessionDisplayStatus } from '@shared/training/session-status';
import { resolveSessionDisplayName } from '@shared/training/session-views';
import { dayStart } from '../client-frame';
import type { RowContext } from './source';
import {
  activitySubtitle,
  activityTypeDisplayName,
  excerpt,
  formatDay,
  formatNumber,
  habitTitle,
  humanizeMetricKey,
  joinParts,
  mealSlotLabel,
  metricValueText,
  supplementSubtitle,
  tolerantList,
} from './texts';
import { counted, label } from './words';

/**
 * Compared with the resolved status, not with the stored one, which may be spelled "in-progress".
 */
const FEED_SESSION_STATUSES = ['completed', 'in_progress', 'abandoned'];

/**
 * Where an event stands: `sort_ts` orders it, `day` is the day it counts for, and `time` is null
 * if there is no clock time to show.
 */
type Moment = Pick<FeedRowOf<FeedEventType>, 'sort_ts' | 'day' | 'time'>;
type Content<Type extends FeedEventType> = Pick<FeedRowOf<Type>, 'title' | 'subtitle' | 'payload'>;

/**
 * Places an event by its instant. The day comes from the zone in which the client's days are
 * counted and the time from the zone of the clock, which can differ. With a clock in Tokyo, 15:00Z
 * may count for the 10th while the clock already shows the 11th; the event then keeps its exact
 * place but shows no time.
 */
function at(
  instant: string | null | undefined,
  { timeZone, clockZone }: RowContext,
): Moment | null {
  const ms = instantMs(instant);
  if (ms === null) return null;
  const day = todayInZone(timeZone, ms);
  // Around midnight the clock may already, or still, show another day than the one counted.
  const time = todayInZone(clockZone, ms) === day ? localClock(ms, clockZone) : null;
  // Written anew in one form, so that comparing the texts compares the times. The cursor's pattern
  // also expects this length, with milliseconds and Z.
  return { sort_ts: new Date(ms).toISOString(), day, time };
}

/**
 * Places an event that has only a day at the start of that day in the client's zone. It therefore
 * stands below what happened later on the same day.
 */
function on(date: string | null | undefined, { timeZone }: RowContext): Moment | null {
  const day = dateOnly(date);
  return day === null ? null : { sort_ts: dayStart(day, timeZone), day, time: null };
}

/**
 * The type in the event id keeps ids of different tables apart, and also the two events that one
 * goal or one phase can give. Without a moment the result is null, which is how the builders below
 * leave a row out. Only for a session is the key passed on to the link.
 */
const feedRow = <Type extends FeedEventType>(
  type: Type,
  key: string,
  moment: Moment | null,
  content: Content<Type>,
): FeedRowOf<Type> | null =>
  moment && {
    type,
    event_id: `${type}:${key}`,
    ...moment,
    ...content,
    icon: TYPE_ICON[type],
    deeplink: deeplinkFor(type, type === 'workout_session' ? key : undefined),
  };

/**
 * Keeps null apart from 0, so that a figure nobody recorded doesn't turn into a zero.
 */
function roundedOrNull(value: unknown): number | null {
  const number = finiteOrNull(value);
  return number === null ? null : Math.round(number);
}

/** On the day on which it counts. */
function sessionMoment(
  { scheduled_date, started_at }: TableRow<'workout_sessions'>,
  context: RowContext,
): Moment | null {
  const { today, timeZone } = context;
  // The day is settled first, from the schedule and the start together. The start then gives the
  // moment only if `workoutStart` accepts it for that day; otherwise the session stands on its
  // scheduled day without a time.
  const day = workoutDayBy(today, scheduled_date, started_at, timeZone);
  return workoutStart(day, started_at, timeZone) !== null
    ? at(started_at, context)
    : on(scheduled_date, context);
}

/**
 * Counts, records and subtitle are placeholders here. `withSetCounts` fills them in for the rows
 * that made it onto the page, which spares a query for rows that are read but not shown.
 */
export function buildWorkoutSessionRow(
  session: TableRow<'workout_sessions'> & { readonly workout_name: string | null },
  context: RowContext,
) {
  const { language } = context;
  // Looks at more than the stored word: a session in progress that has a completion time is shown
  // as completed.
  const status = resolveSessionDisplayStatus(session);
  const name =
    resolveSessionDisplayName(session, session.workout_name) ?? label('workout', language);
  // Also set for other statuses, but used only for these two: a completed session has no addition
  // to its title, and the rest get no moment and so no row.
  const state = status === 'abandoned' ? 'workoutAbandoned' : 'workoutInProgress';
  const moment = FEED_SESSION_STATUSES.includes(status) ? sessionMoment(session, context) : null;
  return feedRow('workout_session', session.id, moment, {
    title: status === 'completed' ? name : `${name} (${label(state, language)})`,
    subtitle: null,
    payload: {
      session_id: session.id,
      status,
      exercises_total: 0,
      sets_done: 0,
      sets_total: 0,
      duration_minutes: finiteOrNull(session.duration_minutes),
      total_volume_kg: finiteOrNull(session.total_volume_kg),
      overall_rpe: finiteOrNull(session.overall_rpe),
      pr_count: 0,
      prs: [],
      scheduled_date: dateOnly(session.scheduled_date),
    },
  });
}

/**
 * The averages and the trend stay null until `withMetricTrends` has read the days before the
 * entry.
 */
export function buildBodyMetricRow(entry: TableRow<'metric_entries'>, context: RowContext) {
  const moment = at(entry.measured_at, context);
  // Only the shown time is dropped. The sort time stays, so the entry keeps its place within the
  // day.
  const shown = hasMeasuredTime(entry.source_type) ? moment : moment && { ...moment, time: null };
  return feedRow('body_metric', entry.id, shown, {
    title: humanizeMetricKey(entry.metric_key ?? '', context.language),
    subtitle: metricValueText(entry, context.language),
    payload: {
      entry_id: entry.id,
      metric_key: entry.metric_key ?? '',
      value_number: entry.value_number ?? null,
      value_text: entry.value_text ?? null,
      value_boolean: entry.value_boolean ?? null,
      value_date: entry.value_date ?? null,
      rolling_avg_7d: null,
      prev_avg_7d: null,
      trend: null,
    },
  });
}

/**
 * The name and the unit depend on the habit as it was on that day, which `withHabits` looks up
 * later. Until then the title is made without a name and the unit is null.
 */
export function buildHabitCheckinRow(checkin: TableRow<'habit_completions'>, context: RowContext) {
  const { id, completed_at, scheduled_date } = checkin;
  const [value, status] = [finiteOrNull(checkin.value_number), checkin.status ?? ''];
  // A note of blanks alone becomes null rather than an empty subtitle.
  const note = excerpt(checkin.note?.trim() ?? '', 120) || null;
  // The schedule counts only where no completion time is stored at all. The value goes before the
  // note, also when it is 0, since only null lets the note through.
  return feedRow(
    'habit_checkin',
    id,
    completed_at ? at(completed_at, context) : on(scheduled_date, context),
    {
      title: habitTitle(null, status, context.language),
      subtitle: value === null ? note : formatNumber(value, context.language),
      payload: {
        completion_id: id,
        habit_id: checkin.habit_id ?? null,
        status,
        value_number: value,
        unit: null,
        scheduled_date: dateOnly(scheduled_date),
      },
    },
  );
}

/**
 * The title is the general word for now; `withSurveyNames` puts the survey's own name behind it. A
 * row without a completion time gives no event, even if it has a scheduled day.
 */
export const buildSurveyCompletedRow = (row: TableRow<'survey_completions'>, context: RowContext) =>
  feedRow('survey_completed', row.id, at(row.completed_at, context), {
    title: label('survey', context.language),
    subtitle: surveyOutcome(row.status) === 'skipped' ? label('skipped', context.language) : null,
    payload: {
      completion_id: row.id,
      survey_id: row.survey_id ?? null,
      survey_response_id: row.response_id ?? null,
    },
  });

type Goal = TableRow<'client_goals'>;

/**
 * Gives texts such as "— → 75 kg". The dash stands for a reading that `goalReadings` doesn't
 * accept, which can also be a stored 0: a waist goal of 95 cm with a start of 0 shows "— → 95 cm".
 */
function towardsTarget(goal: Goal, value: number | null, sign: string, { language }: RowContext) {
  // A race has no figures to set against each other, so its subtitle is null even where zeros are
  // stored.
  if (isRaceGoal(goal)) return null;
  const figures = [value, goalReadings(goal).target].map((figure) =>
    figure === null ? '—' : formatNumber(figure, language),
  );
  // The trim removes the blank that a goal without a unit would leave at the end.
  return `${figures.join(` ${sign} `)} ${goal.unit ?? ''}`.trim();
}

/**
 * Takes the target from the same reading as the subtitle, so that text and payload can't disagree.
 */
const goalFacts = (goal: Goal) => ({
  goal_id: goal.id,
  target_value: goalReadings(goal).target,
  unit: goal.unit ?? null,
});

/**
 * Shows the way from start to target, while the event for a reached goal sets the current value
 * against it. A goal with both times gives both events.
 */
export function buildGoalCreatedRow(goal: Goal, context: RowContext) {
  const { start: start_value } = goalReadings(goal);
  return feedRow('goal_created', goal.id, at(goal.created_at, context), {
    title: `${label('newGoal', context.language)}: ${goal.title ?? ''}`,
    subtitle: towardsTarget(goal, start_value, '→', context),
    payload: {
      ...goalFacts(goal),
      start_value,
      category: goal.category ?? null,
      deadline: dateOnly(goal.deadline),
    },
  });
}

export function buildGoalCompletedRow(goal: Goal, context: RowContext) {
  const { current: current_value } = goalReadings(goal);
  return feedRow('goal_completed', goal.id, at(goal.completed_at, context), {
    title: `${label('goalReached', context.language)}: ${goal.title ?? ''}`,
    subtitle: towardsTarget(goal, current_value, '/', context),
    payload: { ...goalFacts(goal), current_value },
  });
}

/**
 * White space is reduced before the text is cut, so line breaks and double blanks don't use up the
 * 80 characters. "Call  back" becomes "Call back".
 */
export const buildClientNoteRow = (note: TableRow<'client_notes'>, context: RowContext) =>
  feedRow('client_note', note.id, at(note.created_at, context), {
    title: label('noteAdded', context.language),
    subtitle: joinParts(
      excerpt((note.content ?? '').replace(/\s+/g, ' ').trim(), 80),
      noteCategoryLabel(note.category ?? '', context.language),
    ),
    payload: {
      note_id: note.id,
      category: note.category ?? null,
      is_pinned: note.is_pinned === true,
    },
  });

/**
 * A meal is a group of entries and has no id of its own. User, day and meal make up the key, which
 * stays the same when an entry is added to the meal.
 */
export function buildNutritionMealRow(
  meal: ActivityPayloads['nutrition_meal'],
  context: RowContext,
) {
  const { entry_date, meal_type, protein_g: P, carbs_g: C, fat_g: F } = meal;
  // Rounded once for both subtitle and payload: 639.6 is 640 in each.
  const calories = meal.calories === null ? null : Math.round(meal.calories);
  // A macro without any figure is left out, but a zero is shown: 42, null and 0 give "P42 F0".
  const macros = Object.entries({ P, C, F }).flatMap(([letter, grams]) =>
    grams === null ? [] : `${letter}${Math.round(grams)}`,
  );
  return feedRow(
    'nutrition_meal',
    `${context.userId}:${entry_date}:${meal_type}`,
    on(entry_date, context),
    {
      title: mealSlotLabel(meal_type, context.language),
      subtitle: joinParts(
        counted(meal.item_count, 'items', context.language),
        calories !== null && `${formatNumber(calories, context.language)} kcal`,
        macros.join(' '),
      ),
      payload: { ...meal, calories },
    },
  );
}

/**
 * Takes counts instead of a stored row, since a day without any log must also give an event.
 */
export function buildSupplementDayRow(
  counts: Omit<ActivityPayloads['supplement_day'], 'missed'>,
  context: RowContext,
) {
  const { scheduled_date: day, scheduled, taken, skipped } = counts;
  // A dose still open today may yet be taken, so only earlier days have missed ones. Of 3
  // scheduled with 1 taken and none skipped, 2 are missed; more taken than scheduled gives 0, not
  // a negative number.
  const payload = {
    ...counts,
    missed: day < context.today ? Math.max(0, scheduled - taken - skipped) : 0,
  };
  return feedRow('supplement_day', `${context.userId}:${day}`, on(day, context), {
    title: label('supplements', context.language),
    subtitle: supplementSubtitle(payload, context.language),
    payload,
  });
}

/**
 * Shared by the start and the end of a phase, so both events carry the same facts.
 */
const phaseFacts = (phase: TableRow<'phases'>) => ({
  phase_id: phase.id,
  intent: phase.intent ?? null,
  start_date: dateOnly(phase.start_date),
  end_date: dateOnly(phase.end_date),
});

export function buildPhaseStartedRow(phase: TableRow<'phases'>, context: RowContext) {
  const payload = phaseFacts(phase);
  // A phase without an end keeps null here, and `joinParts` then leaves the piece out.
  const until =
    payload.end_date && `${label('until', context.language)} ${formatDay(payload.end_date)}`;
  return feedRow('phase_started', phase.id, on(phase.start_date, context), {
    title: `${label('phaseStarted', context.language)}: ${phase.name ?? ''}`,
    subtitle: joinParts(phaseIntentLabel(phase.intent ?? '', context.language), until),
    payload,
  });
}

/**
 * The end of a phase is an event only when its last day is over. One that ends on 2026-08-12 gives
 * none on that day and appears from the 13th on.
 */
export function buildPhaseEndedRow(phase: TableRow<'phases'>, context: RowContext) {
  const payload = phaseFacts(phase);
  const length = dayCount(payload.start_date ?? '', payload.end_date ?? '');
  // A missing end passes this comparison as an empty text, but `on` then finds no day, so an open
  // phase gives no event either.
  const isOver = (payload.end_date ?? '') < context.today;
  return feedRow('phase_ended', phase.id, isOver ? on(phase.end_date, context) : null, {
    title: `${label('phaseEnded', context.language)}: ${phase.name ?? ''}`,
    subtitle: joinParts(
      phaseIntentLabel(phase.intent ?? '', context.language),
      length > 0 && counted(length, 'days', context.language),
    ),
    payload,
  });
}

/**
 * The empty text for the start only satisfies the type: without a readable day there is no moment,
 * and so no row that could carry it.
 */
export function buildCyclePeriodRow(period: TableRow<'cycle_periods'>, context: RowContext) {
  const length = finiteOrNull(period.period_length);
  return feedRow('cycle_period', period.id, on(period.start_date, context), {
    title: label('periodStarted', context.language),
    subtitle: length === null ? null : counted(length, 'days', context.language),
    payload: {
      period_id: period.id,
      start_date: dateOnly(period.start_date) ?? '',
      period_length: length,
    },
  });
}

/**
 * The lists may be stored as JSON or as text with commas. `["cramps"," acne"]` and `cramps, acne`
 * give the same words, and fields that are empty leave no gap between the others.
 */
export function buildCycleLogRow(log: TableRow<'cycle_logs'>, context: RowContext) {
  const { language } = context;
  return feedRow('cycle_log', log.id, on(log.log_date, context), {
    title: label('cycleLog', language),
    subtitle: joinParts(
      tolerantList(log.flow_intensity, (token) => cycleFlowLabel(token, language)),
      tolerantList(log.mood, (token) => cycleMoodLabel(token, language)),
      tolerantList(log.symptoms, (token) => cycleSymptomLabel(token, language)),
    ),
    payload: { log_id: log.id, log_date: dateOnly(log.log_date) ?? '' },
  });
}

export function buildExternalActivityRow(
  recording: TableRow<'external_workouts'>,
  context: RowContext,
) {
  // Built before the row, so that the subtitle is made from the same rounded figures: a heart rate
  // of 120.6 is 121 in both. A missing duration becomes 0, whereas the other figures stay null,
  // and distance and elevation keep their fractions.
  const payload = {
    recording_id: recording.id,
    activity_type: recording.activity_type ?? '',
    duration_s: roundedOrNull(recording.duration_s) ?? 0,
    distance_m: finiteOrNull(recording.distance_m),
    elevation_gain_m: finiteOrNull(recording.elevation_gain_m),
    active_energy_kcal: roundedOrNull(recording.active_energy_kcal),
    avg_hr: roundedOrNull(recording.avg_hr),
    source_type: recording.source_type ?? '',
    has_route: recording.has_route === true,
  };
  return feedRow('external_activity', recording.id, at(recording.started_at, context), {
    title: activityTypeDisplayName(payload.activity_type, context.language),
    subtitle: activitySubtitle(payload, context.language),
    payload,
  });
}
