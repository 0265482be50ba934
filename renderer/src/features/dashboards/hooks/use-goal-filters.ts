/*
 * Keeps the date range and category that the goal screens share, and turns them into the filters
 * of a query. Screens change the store through its setters, and queries read it through the hook
 * at the end, so a change reaches all of them.
 */
import type { GoalQueryFilters } from '@shared/analytics/goal-rollups';
import { create } from 'zustand';
import type { DateRange } from '@/components/ui/date-range-picker';
import { onAccountReset } from '@/stores/account-reset';

export interface GoalFilterState {
  readonly range: DateRange;
  /** As it is stored: the server compares raw values. */
  readonly category: string | undefined;
}

interface GoalFilters extends GoalFilterState {
  setRange(range: DateRange): void;
  setCategory(category?: string): void;
  reset(): void;
}

const DEFAULTS: GoalFilterState = { range: {}, category: undefined };

/** One filter for all goal screens of a window. */
export const useGoalFiltersStore = create<GoalFilters>((set) => ({
  ...DEFAULTS,
  setRange: (range) => set({ range }),
  setCategory: (category) => set({ category }),
  // Zustand merges this into the state, so the setters survive.
  reset: () => set(DEFAULTS),
}));

onAccountReset(() => useGoalFiltersStore.getState().reset());

/**
 * Leaves out a bound that isn't set instead of passing its key with an empty value.
 */
export const boundsOf = ({ from, to }: DateRange): DateRange => ({
  ...(from && { from }),
  ...(to && { to }),
});

/**
 * Without any bound it asks for all time explicitly; with only `from`, it sends just that.
 */
export function useGoalQueryFilters(): GoalQueryFilters {
  const { range, category } = useGoalFiltersStore();
  return {
    ...(range.from || range.to ? boundsOf(range) : { all_time: true }),
    ...(category && { category }),
  };
}
