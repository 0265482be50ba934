/** Completes the rows of a page with the facts that need a second query, one query for each kind. */
import type { ActivityFeedRow, FeedEventType, FeedRowOf } from '@shared/activity/activity-feed';
import { addDays } from '@shared/days/civil-day';
import { formOnDay } from '@shared/days/past-rows';
import { metricDefinition, metricUnitFor } from '@shared/metrics/catalogue';
import { wholeDaysOf } from '@shared/metrics/whole-days';
import { z } from 'zod';
import { dayValuesOf, metricContext, TREND_LOOKBACK_DAYS, weekTrend } from '../measurements';
import { nameMap } from '../name-map';
import type { SessionRecords } from '../session-records';
import type { RowContext } from './source';
import { formatNumber, habitTitle, joinParts, workoutSubtitle } from './texts';

type Rows<Type extends FeedEventType> = readonly FeedRowOf<Type>[];

const sessionAggregate = z.object({
  session_id: z.string(),
  exercises_total: z.number(),
  sets_done: z.number(),
  sets_total: z.number(),
});

/**
 * Replaces the zeros that the row was built with and writes the subtitle, which depends on these
 * counts.
 */
function withSetCounts(
  { reader, language }: RowContext,
  rows: Rows<'workout_session'>,
  records: SessionRecords,
) {
  if (rows.length === 0) return [];
  // One result for each session that has exercises. SQLite's `total` gives 0 where `sum` would
  // give null, so an exercise without sets still passes the schema.
  const aggregates = reader.aggregate({
    from: {
      workout_session_exercises: {
        workout_session_id: { in: rows.map(({ payload }) => payload.session_id) },
      },
      workout_session_sets: {},
    },
    // No LEFT JOIN: for that, the sets of all sessions would be read first.
    sql: `SELECT e.workout_session_id AS session_id, count(*) AS exercises_total,
        total((SELECT total(s.status = 'completed') FROM workout_session_sets s
          WHERE s.workout_session_exercise_id = +e.id)) AS sets_done,
        total((SELECT count(*) FROM workout_session_sets s
          WHERE s.workout_session_exercise_id = +e.id)) AS sets_total
      FROM workout_session_exercises e GROUP BY 1`,
    row: sessionAggregate,
  });
  return rows.map((row) => {
    // Undefined for a session without exercises. Spreading that adds nothing, and the zeros of the
    // row remain.
    const counts = aggregates.find(({ session_id }) => session_id === row.payload.session_id);
    const prs = records.get(row.payload.session_id) ?? [];
    const payload = { ...row.payload, ...counts, prs, pr_count: prs.length };
    return { ...row, payload, subtitle: workoutSubtitle(payload, language) };
  });
}

/** Each as it was on its day, also by now deleted. A measured one counts in its metric's unit. */
function withHabits({ reader, userId, language }: RowContext, rows: Rows<'habit_checkin'>) {
  if (rows.length === 0) return [];
  // Reads the user's habits together with past and deleted forms, as a check-in may be older than
  // the present form of its habit.
  const where = { user_id: userId };
  const habits = reader.rows('habits', { where, withPast: true, includeDeleted: true });
  return rows.map((row) => {
    const { habit_id, status, scheduled_date } = row.payload;
    // A check-in without a scheduled day is judged by the day on which it stands in the feed.
    const habit = formOnDay(habits, habit_id ?? '', scheduled_date ?? row.day);
    return {
      ...row,
      title: habitTitle(habit?.name?.trim() || null, status, language),
      payload: { ...row.payload, unit: metricUnitFor(habit?.metric_key ?? '') },
    };
  });
}

function withSurveyNames({ reader }: RowContext, rows: Rows<'survey_completed'>) {
  const nameOf = nameMap(
    reader,
    'surveys',
    rows.map(({ payload }) => payload.survey_id),
  );
  // Without a name the general title stays alone, with no colon after it.
  return rows.map((row) => ({
    ...row,
    title: [row.title, nameOf(row.payload.survey_id)].filter(Boolean).join(': '),
  }));
}

/**
 * Averages need days from before the page, so the entries are read again over a longer span rather
 * than taken from the rows.
 */
function withMetricTrends(context: RowContext, rows: Rows<'body_metric'>) {
  // Relies on feed order: the first row has the latest day and the last row the earliest.
  const [newest, oldest] = [rows[0], rows.at(-1)];
  if (!newest || !oldest) return [];
  const keys = [...new Set(rows.map(({ payload }) => payload.metric_key))];
  // The lookback starts from the oldest row, so that it too has its preceding days. Reading from
  // the page's own first day would change averages with the size of the page.
  const entriesOf = metricContext(
    context,
    keys,
    addDays(oldest.day, -TREND_LOOKBACK_DAYS),
    newest.day,
  );
  // Worked out once for each metric and then shared by its rows, however many of them the page
  // has.
  const daily = new Map(
    keys.map((key) => {
      const byDay = dayValuesOf(key, entriesOf(key), context.timeZone);
      return [key, wholeDaysOf(key, byDay, context.today)];
    }),
  );
  // The key of a metric that somebody invented is meaningless; its definition has the name.
  const customId = (key: string) => (metricDefinition(key) ? null : entriesOf(key)[0]?.metric_id);
  // Metrics of the catalogue give null here and keep the title that they were built with.
  const nameOf = nameMap(context.reader, 'progress_metrics', keys.map(customId));

  return rows.map((row) => {
    const { metric_key, value_number } = row.payload;
    // An entry without a number, such as a yes or no, gets the trend of an empty map instead of
    // one from other entries of its metric.
    const byDay = value_number === null ? undefined : daily.get(metric_key);
    const trend = weekTrend(byDay ?? new Map(), row.day);
    const mean = trend.rolling_avg_7d;
    // The earlier subtitle is the value itself; the mean is put behind it, as in "76 · Ø7d 75.9".
    return {
      ...row,
      title: nameOf(customId(metric_key)) ?? row.title,
      subtitle: joinParts(
        row.subtitle,
        mean !== null && `Ø7d ${formatNumber(mean, context.language)}`,
      ),
      payload: { ...row.payload, ...trend },
    };
  });
}

/**
 * Splits the page by type, so that each helper sees only its own rows and can query for them
 * together. Types without a helper pass through as they are.
 */
export function hydratePage(
  context: RowContext,
  rows: readonly ActivityFeedRow[],
  records: SessionRecords,
): ActivityFeedRow[] {
  const hydrated: ActivityFeedRow[] = [
    ...withSetCounts(
      context,
      rows.filter((row) => row.type === 'workout_session'),
      records,
    ),
    ...withHabits(
      context,
      rows.filter((row) => row.type === 'habit_checkin'),
    ),
    ...withSurveyNames(
      context,
      rows.filter((row) => row.type === 'survey_completed'),
    ),
    ...withMetricTrends(
      context,
      rows.filter((row) => row.type === 'body_metric'),
    ),
  ];
  // The groups are joined by type and have lost the feed's order. Looking them up by event id
  // while walking the original rows restores it.
  const byId = new Map(hydrated.map((row) => [row.event_id, row]));
  return rows.map((row) => byId.get(row.event_id) ?? row);
}
