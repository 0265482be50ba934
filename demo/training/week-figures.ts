/*
 * Derives two tables of weekly figures, one per client and week, the other also per muscle group.
 * Both start from `completedSessions`, which gives each session its week, and then group by
 * `byWeek`. They only read from the source and return complete rows, so the same source gives the
 * same figures whatever order the rows arrived in.
 */
import { groupBy } from '@shared/core/group-by';
import { finiteOrNull, roundTo, sum } from '@shared/core/numbers';
import { dateOnly, isoMonday } from '@shared/days/civil-day';
import { type SessionSetView, toSessionSetView } from '@shared/training/session-views';
import { calculateTotalVolume, sessionVolumeCountsSet } from '@shared/training/session-volume';
import type { DerivedRows, RowSource } from '../tables/derived-rows';
import type { Row } from '../tables/stored-table';
import { mainMuscleGroup } from './main-muscle';

type IsWanted = (row: Row) => boolean;

interface OfWeek {
  readonly user_id: unknown;
  readonly company_id: unknown;
  readonly week_start: string;
}

/**
 * A list of one or none, so that `flatMap` drops a row without a day. A week is named by its
 * Monday: 2026-03-08 falls under 2026-03-02.
 */
const inWeek = ({ user_id, company_id }: Row, day: string | null): OfWeek[] =>
  day ? [{ user_id, company_id, week_start: isoMonday(day) }] : [];

const byWeek = ({ user_id, week_start }: OfWeek) => `${user_id} ${week_start}`;

/**
 * The scheduled day goes before the day of the start, so a session done late counts in the week it
 * was planned for. With neither date it is left out.
 */
const completedSessions = (source: RowSource, isWanted: IsWanted) =>
  source
    .find('workout_sessions', (row) => row.status === 'completed' && isWanted(row))
    .flatMap((session) =>
      inWeek(session, dateOnly(session.scheduled_date) ?? dateOnly(session.started_at)).map(
        (week) => ({ ...week, session }),
      ),
    );

/** How often and how much a client has trained, and what they ate on the days that they logged. */
export const weeklySummaries: DerivedRows = {
  table: 'client_weekly_summaries',
  from: ['workout_sessions', 'nutrition_entries'],
  keys: ['week_start'],
  derive(source, isWanted) {
    const sessions = groupBy(completedSessions(source, isWanted), byWeek);
    const meals = groupBy(
      source.find('nutrition_entries', isWanted).flatMap((meal) => {
        // The day is kept beside the week because the average is taken over distinct days.
        const day = dateOnly(meal.entry_date);
        return inWeek(meal, day).map((week) => ({ ...week, day, meal }));
      }),
      byWeek,
    );
    // Keys of both kinds are joined, so a week with only meals or only sessions gets a row too.
    return [...new Set([...sessions.keys(), ...meals.keys()])].flatMap((key) => {
      const [trained, eaten] = [sessions.get(key) ?? [], meals.get(key) ?? []];
      const [week] = [...trained, ...eaten];
      if (!week) return [];
      const days = new Set(eaten.map(({ day }) => day)).size;
      const calories = sum(eaten.map(({ meal }) => finiteOrNull(meal.calories) ?? 0));
      // Without a logged day the average is null, not 0, which would read as a day without food.
      return {
        user_id: week.user_id,
        company_id: week.company_id,
        week_start: week.week_start,
        session_count: trained.length,
        total_volume_kg: sum(
          trained.map(({ session }) => finiteOrNull(session.total_volume_kg) ?? 0),
        ),
        avg_calories_per_day: days > 0 ? roundTo(calories / days, 1) : null,
      };
    });
  },
};

const isWorkingSet = ({ status, isWarmup, loadDisplayUnit }: SessionSetView) =>
  sessionVolumeCountsSet({ status, is_warmup: isWarmup, load_display_unit: loadDisplayUnit });

/** What each muscle group has moved in a week. */
export const muscleVolumes: DerivedRows = {
  table: 'client_muscle_volume',
  from: ['workout_sessions', 'workout_session_exercises', 'workout_session_sets'],
  keys: ['week_start', 'muscle_group'],
  // Works inwards from sessions to entries to sets. `isWanted` is asked only about sessions;
  // entries and sets are then chosen by what they belong to.
  derive(source, isWanted) {
    const sessions = new Map(
      completedSessions(source, isWanted).map((each) => [each.session.id, each]),
    );
    const entries = new Map(
      source
        .find('workout_session_exercises', (row) => sessions.has(row.workout_session_id))
        .map((row) => [row.id, row]),
    );
    const sets = source
      .find('workout_session_sets', (row) => entries.has(row.workout_session_exercise_id))
      .flatMap((row) => {
        const entry = entries.get(row.workout_session_exercise_id);
        const trained = sessions.get(entry?.workout_session_id);
        const set = toSessionSetView({ ...row, id: String(row.id) });
        if (!trained || !isWorkingSet(set)) return [];
        // An exercise without a known group gives null, and its sets form a group of their own
        // instead of being lost.
        const muscle_group = mainMuscleGroup(source.get('exercises', entry?.exercise_id)) ?? null;
        return { ...trained, muscle_group, set };
      });
    // One session can bring several sets to a group, so sessions are counted by distinct id: three
    // sets from one session give `set_count` 3 and `session_count` 1.
    return [...groupBy(sets, (each) => `${byWeek(each)} ${each.muscle_group}`).values()].flatMap(
      (own) => {
        const [first] = own;
        if (!first) return [];
        const { user_id, company_id, week_start, muscle_group } = first;
        return {
          user_id,
          company_id,
          week_start,
          muscle_group,
          volume_kg: calculateTotalVolume(own.map(({ set }) => set)),
          session_count: new Set(own.map(({ session }) => session.id)).size,
          set_count: own.length,
        };
      },
    );
  },
};
