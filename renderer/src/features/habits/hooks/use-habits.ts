/*
 * Reads habit templates, the habits of one user and the completions or streak of one habit, and
 * gives components view models instead of rows. habitQueries describes the two pages behind a
 * user's habits, and useHabitsForUser runs both and joins them by habit id. The user, completion
 * and streak hooks stay disabled while their id is empty, so no request goes out with an empty
 * filter value. Joined and indexed results are memoized on the query data, so they keep their
 * identity between renders.
 */
import { withPasts } from '@shared/habits/habit-days';
import { useMemo } from 'react';
import { entityPageQuery, useEntityDetail, useEntityPageAdvanced } from '@/hooks/use-entity';
import type { LibraryListOptions } from '@/hooks/use-library-page-scope';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';
import { HABIT_LIBRARY } from '../lib/habit-library';
import { toHabitCardVM, toHabitCompletionVM, toHabitStreakVM } from '../lib/habit-records';

export const useHabitTemplates = (search = '', options: LibraryListOptions = {}) =>
  useLibraryTemplates(HABIT_LIBRARY, search, options);

export function useHabitTemplateDetail(id: Id) {
  const read = useEntityDetail('companyHabitTemplates', id);
  // Null stands for a template that is still loading as well as for one that isn't there; the
  // other fields of the read tell them apart.
  return { ...read, template: read.data ?? null };
}

export function habitQueries(userId: Id) {
  const query = { filters: [whereEquals('user_id', userId)] };
  // Only the habits need an order. Streaks are looked up by habit id, so they use the plain query.
  const oldestFirst = { ...query, orderBy: 'created_at', orderDir: 'ASC' } as const;
  return {
    rows: entityPageQuery('habits', { ...oldestFirst, withPast: true }, true),
    streaks: entityPageQuery('habitStreaks', query, true),
  };
}

/** Oldest first; archived and inactive ones included. */
export function useHabitsForUser(userId: Id) {
  const queries = habitQueries(userId);
  const enabled = Boolean(userId);
  const rows = useQuery({ ...queries.rows, enabled });
  const streaks = useQuery({ ...queries.streaks, enabled });
  const habits = useMemo(() => {
    // Until the streaks arrive the map is empty, and each card gets a null streak instead of
    // waiting. Should two rows name the same habit, the later one wins.
    const streakOf = new Map(streaks.data?.items.map((row) => [row.habit_id, row]));
    return withPasts(
      (rows.data?.items ?? []).map((row) => toHabitCardVM(row, streakOf.get(row.id) ?? null)),
    );
  }, [rows.data, streaks.data]);
  return {
    habits,
    isLoading: rows.isLoading || streaks.isLoading,
    error: rows.error ?? streaks.error,
    // A card is made from both pages, so refreshing one alone could pair a new habit row with an
    // old streak.
    refetch: () => Promise.all([rows.refetch(), streaks.refetch()]),
  };
}

/** The newest 400, which is more than a year of one daily dose. */
export function useHabitCompletions(habitId: Id) {
  const { data, isPending, error, refetch } = useEntityPageAdvanced(
    'habitCompletions',
    {
      filters: [whereEquals('habit_id', habitId)],
      orderBy: 'scheduled_date',
      orderDir: 'DESC',
      limit: 400,
    },
    { enabled: Boolean(habitId) },
  );
  // The list keeps every dose, newest date first. The map holds one dose for a date: of several on
  // the same date, the last in the list replaces the others.
  const lists = useMemo(() => {
    const completions = (data?.items ?? []).map(toHabitCompletionVM);
    return { completions, byDate: new Map(completions.map((dose) => [dose.scheduledDate, dose])) };
  }, [data]);
  // A panel that is just opening shows the cards before their queries run.
  return { ...lists, isLoading: isPending, error, refetch };
}

export function useHabitStreak(habitId: Id) {
  const { data, isLoading, error } = useEntityPageAdvanced(
    'habitStreaks',
    { filters: [whereEquals('habit_id', habitId)], limit: 1 },
    { enabled: Boolean(habitId) },
  );
  const row = data?.items[0];
  return { streak: row ? toHabitStreakVM(row) : null, isLoading, error };
}
