/** A month holds thousands of rows, so the large tables give only the columns that a chip shows. */
import type {
  CalendarFacts,
  CalendarFactsArgs,
  CalendarSession,
} from '@shared/activity/calendar-facts';
import { groupBy } from '@shared/core/group-by';
import { textOrNull } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { addDays, utcMidnight } from '@shared/days/civil-day';
import { DAYS_AROUND } from '@shared/training/counted-workouts';
import { sessionSetProgress } from '@shared/training/session-status';
import { z } from 'zod';
import type { MirrorReader } from '../persistence/reader/mirror-reader';
import { readWorkouts } from '../training/sessions/recorded-sessions';
import { clientFrame } from './client-frame';
import { creditedActivity } from './credited-activity';
import { measurementsOf } from './measurements';
import { nameMap } from './name-map';
import { recordedExercises } from './recorded-exercises';

/**
 * One row of the query in exercisesBySession. The keys are the aliases of its SELECT, so a column
 * that is renamed there has to be renamed here too. The snapshot stays unknown because it is
 * passed on unread.
 */
const sessionExercise = z.object({
  id: z.string(),
  sessionId: z.string(),
  exerciseId: z.string().nullable(),
  status: z.string().nullable(),
  snapshot: z.unknown(),
});

/**
 * Reads for all the sessions together instead of one by one: first the exercises, then their sets
 * and catalogue names by the ids just found. A session without exercises gets no key in the
 * result, and sessionsOf relies on that for its fallback.
 */
function exercisesBySession(reader: MirrorReader, sessionIds: readonly string[]) {
  const entries = reader.aggregate({
    from: { workout_session_exercises: { workout_session_id: { in: sessionIds } } },
    sql: `SELECT id, workout_session_id AS sessionId, exercise_id AS exerciseId, status,
        exercise_snapshot AS snapshot
      FROM workout_session_exercises ORDER BY order_index`,
    row: sessionExercise,
  });
  const setsOf = groupBy(
    reader.columns('workout_session_sets', ['workout_session_exercise_id', 'status'], {
      where: { workout_session_exercise_id: { in: entries.map(({ id }) => id) } },
    }),
    (set) => set.workout_session_exercise_id,
  );
  const catalogueName = nameMap(
    reader,
    'exercises',
    entries.map(({ exerciseId }) => exerciseId),
  );
  // The exerciseId is dropped here, having served to find the name, while sessionId has to stay on
  // the entry for the grouping below. An exercise without sets passes undefined to
  // sessionSetProgress.
  const exercises = entries.map(({ exerciseId, ...entry }) => {
    const sets = setsOf.get(entry.id)?.map((set) => ({ status: textOrNull(set.status) }));
    const { completed: setsDone, total: setsTotal } = sessionSetProgress([{ sets }]);
    return { ...entry, name: catalogueName(exerciseId), setsDone, setsTotal };
  });
  return groupBy(exercises, ({ sessionId }) => sessionId);
}

/**
 * Moves both ends outwards by DAYS_AROUND and keeps the client's id, so that the result can stand
 * in for the original arguments.
 */
const rangeAround = ({ from, to, ...args }: CalendarFactsArgs): CalendarFactsArgs => ({
  ...args,
  from: addDays(from, -DAYS_AROUND),
  to: addDays(to, DAYS_AROUND),
});

/**
 * Bounds in UTC that leave a whole day to spare on either side, because a local day may begin or
 * end on another UTC date. For the single day 2026-08-10 they run from 2026-08-09T00:00Z up to,
 * but not including, 2026-08-12T00:00Z. Rows of neighbouring days therefore come along.
 */
const instantsAround = ({ from, to }: CalendarFactsArgs) => ({
  gte: utcMidnight(addDays(from, -1)).toISOString(),
  lt: utcMidnight(addDays(to, 2)).toISOString(),
});

/** Also those of the days around, which may count for a planned day of the range. */
function sessionsOf(reader: MirrorReader, args: CalendarFactsArgs): CalendarSession[] {
  const user_id = args.clientUserId;
  const around = rangeAround(args);
  const days = { gte: around.from, lte: around.to };
  const { logged, recorded } = readWorkouts(reader, user_id, days, instantsAround(around));
  const sessions = [...logged, ...recorded];
  const shown = instantsAround(args);
  // Exercises and sets are read just for sessions near the range itself. Those further out are
  // returned too, but only to be counted, so they do without this costly part.
  const exercisesOf = exercisesBySession(
    reader,
    sessions.flatMap(({ id, scheduled_date, started_at }) => {
      // Either a bare date or a full instant, compared as text. The lower bound is cut to its date
      // because "2026-08-09" sorts before "2026-08-09T00:00:00.000Z" and would be lost. A session
      // with neither value fails the lower bound.
      const at = scheduled_date ?? started_at ?? '';
      return shown.gte.slice(0, 10) <= at && at < shown.lt ? id : [];
    }),
  );
  const recordedOf = recordedExercises(reader, recorded);
  const workoutName = nameMap(
    reader,
    'workouts',
    sessions.map(({ workout_id }) => workout_id),
  );
  // The workout's current name wins over the one stored with the session. Exercises logged in the
  // app win over those derived from a recording, and an empty list stands for none.
  return sessions.map((session) => {
    const { id, workout_id, status, scheduled_date, started_at, completed_at, name } = session;
    return {
      ...{ id, workout_id, status, scheduled_date, started_at, completed_at },
      name: workoutName(workout_id) ?? name ?? null,
      exercises: exercisesOf.get(id) ?? recordedOf.get(id) ?? [],
      isRecording: recordedOf.has(id),
    };
  });
}

/**
 * The ranges differ by table. Date columns take the days as given, both ends included; instants
 * reach a day further each way, and sessions and overrides go out by DAYS_AROUND. A reader of the
 * result has to sort rows into days itself.
 */
export function calendarFacts(reader: MirrorReader, args: CalendarFactsArgs): CalendarFacts {
  const user_id = args.clientUserId;
  const days = { gte: args.from, lte: args.to };
  const around = rangeAround(args);
  const scheduled = { where: { user_id, scheduled_date: days } };
  // Read ahead of the result because the survey names are looked up by the ids found in these
  // rows.
  const answers = reader.fields(
    'survey_completions',
    ['survey_id', 'response_id', 'status', 'scheduled_date', 'scheduled_time', 'completed_at'],
    scheduled,
  );
  const surveyName = nameMap(
    reader,
    'surveys',
    answers.map(({ survey_id }) => survey_id),
  );
  return {
    sessions: sessionsOf(reader, args),
    diary: reader
      .columns('nutrition_entries', ['id', 'entry_date', 'food_name', 'calories'], {
        where: { user_id, entry_date: days },
      })
      .map((row) => ({
        id: String(row.id),
        entry_date: String(row.entry_date),
        food_name: textOrNull(row.food_name),
        calories: finiteOrNull(row.calories),
      })),
    doses: reader.fields(
      'supplement_completions',
      ['plan_item_id', 'status', 'scheduled_date', 'scheduled_time', 'completed_at', 'updated_at'],
      scheduled,
    ),
    habitCompletions: reader.fields(
      'habit_completions',
      ['habit_id', 'status', 'scheduled_date'],
      scheduled,
    ),
    surveyAnswers: answers.map((row) => ({ ...row, surveyName: surveyName(row.survey_id) })),
    metrics: reader
      .rows('metric_entries', {
        where: { ...measurementsOf(user_id), measured_at: instantsAround(args) },
      })
      .map((row) => ({
        id: row.id,
        metric_key: row.metric_key,
        measured_at: row.measured_at,
        source_type: row.source_type,
        value_number: row.value_number,
        value_text: row.value_text,
        value_boolean: row.value_boolean,
      })),
    activeEnergy: creditedActivity(clientFrame(reader, user_id), args.from, args.to),
    overrides: reader.rows('day_overrides', {
      where: { user_id, override_date: { gte: around.from, lte: around.to } },
    }),
    notes: reader.rows('client_notes', { where: { user_id, created_at: instantsAround(args) } }),
  };
}
