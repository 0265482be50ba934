/*
 * Reads a client's scheduled meals and the log of those completed, and creates or deletes
 * schedules. Both reads go through one shared query shape and are then mapped for the views:
 * schedules to a list, completions to a map for lookup by meal and day.
 */
import { useMemo } from 'react';
import { useEntityCreate, useEntityDelete, useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereEquals } from '@/lib/query/filters';
import { completionKey, toCompletionItem, toListItem } from '../lib/meal-schedules';

/**
 * With all pages asked for, 500 is the size of a page and not a cap on the rows. An empty user id
 * sends nothing.
 */
const useRowsOfClient = <E extends 'mealSchedules' | 'mealScheduleCompletions'>(
  entity: E,
  userId: string,
) =>
  useEntityPageAdvanced(
    entity,
    {
      filters: [whereEquals('user_id', userId)],
      orderBy: 'scheduled_date',
      orderDir: 'ASC',
      limit: 500,
    },
    { enabled: Boolean(userId), allPages: true },
  );

export function useClientMealSchedules(userId: string) {
  const { data, isLoading, error, refetch } = useRowsOfClient('mealSchedules', userId);
  // The fallback sits inside the memo, so the empty list also keeps its identity between renders.
  const items = useMemo(() => data?.items.map(toListItem) ?? [], [data]);
  return { items, isLoading, error, refetch };
}

/** The client's own log: staff only read it. */
export function useMealScheduleCompletions(userId: string) {
  const { data, isLoading, error, refetch } = useRowsOfClient('mealScheduleCompletions', userId);
  const completionByKey = useMemo(() => {
    const items = data?.items.map(toCompletionItem) ?? [];
    // One meal can recur, so its id alone wouldn't tell the days apart. Of two completions with
    // the same key, the later in the list wins.
    return new Map(
      items.map((item) => [completionKey(item.mealScheduleId, item.scheduledDate), item]),
    );
  }, [data]);
  return { completionByKey, isLoading, error, refetch };
}

export const useCreateMealSchedule = () => useEntityCreate('mealSchedules');

export const useDeleteMealSchedule = () => useEntityDelete('mealSchedules');
