/*
 * Reads a client's diary entries within optional days and meal type, and derives the list and its
 * daily view from them.
 */
import { useMemo } from 'react';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { whereDays, whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { diaryDays, toEntryListItem } from '../lib/diary-entries';

interface DiaryOptions {
  readonly startDate?: string;
  readonly endDate?: string;
  readonly mealType?: string;
}

/** A client's food diary, newest day first. Read to the end, or the totals would be too low. */
export function useClientNutritionEntries(
  userId: Id,
  { startDate, endDate, mealType }: DiaryOptions = {},
) {
  // The limit is the size of a page, not of the result, since allPages fetches the rest. Nothing
  // is requested without a user id.
  const { data, isLoading, error, refetch } = useEntityPageAdvanced(
    'nutritionEntries',
    {
      filters: [
        whereEquals('user_id', userId),
        ...whereDays('entry_date', startDate, endDate),
        ...(mealType ? [whereEquals('meal_type', mealType)] : []),
      ],
      orderBy: 'entry_date',
      orderDir: 'DESC',
      limit: 1000,
    },
    { enabled: Boolean(userId), allPages: true },
  );
  // Recomputed only when the data changes, so the entries keep their identity between renders.
  // Before the data arrives, the diary is built from an empty list.
  const diary = useMemo(() => {
    const entries = data?.items.map(toEntryListItem) ?? [];
    return { entries, ...diaryDays(entries) };
  }, [data]);
  return { ...diary, isLoading, error, refetch };
}
