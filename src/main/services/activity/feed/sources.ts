/** Where each kind of event comes from. What makes a row an event is part of its query. */
import type { ActivityFeedRow, FeedEventType } from '@shared/activity/activity-feed';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import { instantMs } from '@shared/days/client-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { TableRow } from '@shared/sdk/table-row';
import { withoutRepeats } from '@shared/training/recorded-twice';
import type { ColumnOf, RowQuery, Where } from '../../persistence/reader/query';
import { secondOf } from '../client-frame';
import { measurementsOf } from '../measurements';
import { nameMap } from '../name-map';
import { mealSource } from './meals';
import * as rows from './rows';
import {
  daySource,
  type FeedRequest,
  type FeedSource,
  type RowContext,
  throughEndOf,
  timedSource,
} from './source';
import { supplementDaySource } from './supplement-days';

type Recording = TableRow<'external_workouts'>;

/**
 * A source is opened per request; being a generator, it queries nothing until its first row is
 * asked for.
 */
type Open = (request: FeedRequest) => FeedSource;

/**
 * Takes the walk first, by instant or by day, and then the table with the column to sort and bound
 * by. The caller's conditions are spread first, so user_id and the range on the sort column
 * replace whatever they say about those two.
 */
const fromTable =
  (source: typeof timedSource) =>
  <T extends TableName>(
    table: T,
    column: ColumnOf<T>,
    toFeedRow: (row: TableRow<T>, context: RowContext) => ActivityFeedRow | null,
    where: (userId: string) => Where<T> = () => ({}),
  ): Open =>
  (request) =>
    source(request, {
      // A computed key widens to `string`; the signature has tied `column` to the table.
      read: (range, limit) =>
        request.reader.rows(table, {
          where: { ...where(request.userId), user_id: request.userId, [column]: range },
          orderBy: { [column]: 'desc' } as RowQuery<T>['orderBy'],
          limit,
        }),
      sortValue: (row) => textOrNull(row[column]),
      toFeedRow,
    });

const timed = fromTable(timedSource);
const daily = fromTable(daySource);

/**
 * Sessions are walked twice, once by each column, because one without a usable date can be placed
 * only by its start.
 */
const sessions =
  (source: typeof timedSource, column: 'scheduled_date' | 'started_at'): Open =>
  (request) =>
    source(request, {
      read(range, limit) {
        const { reader, userId: user_id, today } = request;
        // Only the walk by started_at adds this condition. A session planned for tomorrow but
        // started today is listed at its start, while one dated today or earlier is left to the
        // walk by scheduled_date, so the two don't both show it.
        const undated = { anyOf: [{ scheduled_date: null }, { scheduled_date: { gt: today } }] };
        const found = reader.rows('workout_sessions', {
          where: { ...(column === 'started_at' && undated), user_id, [column]: range },
          orderBy: { [column]: 'desc' },
          limit,
        });
        // The names are looked up for the whole chunk together, since the row builder sees just
        // one session at a time.
        const nameOf = nameMap(
          reader,
          'workouts',
          found.map((row) => row.workout_id),
        );
        return found.map((row) => ({ ...row, workout_name: nameOf(row.workout_id) }));
      },
      sortValue: (row) => row[column],
      toFeedRow: rows.buildWorkoutSessionRow,
    });

/** Whether another recording shows the same workout. One that lasts longer than a day is none. */
function isRepeat({ id, started_at, duration_s }: Recording, { reader, userId }: RowContext) {
  const start = instantMs(started_at) ?? 0;
  // Bounds are cut with the same function as the ticks of the timed walk, and throughEndOf then
  // takes in the whole last second.
  const at = (ms: number) => secondOf(new Date(ms).toISOString());
  const end = start + (finiteOrNull(duration_s) ?? 0) * 1000;
  // A recording from 10:00 with 3600 seconds is compared with those that start between 10:00 the
  // day before and 11:00. The day before is needed because an earlier recording may still be
  // running at 10:00.
  const around = reader.rows('external_workouts', {
    where: { user_id: userId, started_at: { gte: at(start - DAY_MS), lt: throughEndOf(at(end)) } },
  });
  // The recording itself lies in the window, so its absence from the kept ones means that another
  // was preferred.
  return !withoutRepeats(around).some((kept) => kept.id === id);
}

const noTemplate = () => ({ is_template: false });

/**
 * Pairs instead of a map, because a kind may have several sources. Those of one kind must not
 * overlap: a habit with completed_at comes from the timed source, as a null matches no bound, and
 * the daily one asks for the null and sorts by scheduled_date. One goal or phase can give two
 * events, each placed by its own column.
 */
export const FEED_SOURCES: readonly (readonly [FeedEventType, Open])[] = [
  ['workout_session', sessions(daySource, 'scheduled_date')],
  ['workout_session', sessions(timedSource, 'started_at')],
  ['body_metric', timed('metric_entries', 'measured_at', rows.buildBodyMetricRow, measurementsOf)],
  ['habit_checkin', timed('habit_completions', 'completed_at', rows.buildHabitCheckinRow)],
  [
    'habit_checkin',
    daily('habit_completions', 'scheduled_date', rows.buildHabitCheckinRow, () => ({
      completed_at: null,
    })),
  ],
  ['survey_completed', timed('survey_completions', 'completed_at', rows.buildSurveyCompletedRow)],
  ['goal_created', timed('client_goals', 'created_at', rows.buildGoalCreatedRow)],
  ['goal_completed', timed('client_goals', 'completed_at', rows.buildGoalCompletedRow)],
  ['client_note', timed('client_notes', 'created_at', rows.buildClientNoteRow)],
  ['nutrition_meal', mealSource],
  ['phase_started', daily('phases', 'start_date', rows.buildPhaseStartedRow, noTemplate)],
  ['phase_ended', daily('phases', 'end_date', rows.buildPhaseEndedRow, noTemplate)],
  [
    'cycle_period',
    daily('cycle_periods', 'start_date', rows.buildCyclePeriodRow, () => ({
      is_predicted: { not: true },
    })),
  ],
  ['cycle_log', daily('cycle_logs', 'log_date', rows.buildCycleLogRow)],
  [
    'external_activity',
    timed(
      'external_workouts',
      'started_at',
      (recording, context) =>
        isRepeat(recording, context) ? null : rows.buildExternalActivityRow(recording, context),
      () => ({ matched_session_id: null }),
    ),
  ],
  ['supplement_day', supplementDaySource],
];
