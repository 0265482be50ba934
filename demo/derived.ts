import { correlationInsights } from './analytics/correlation-insights';
import { habitStreaks } from './clients/habit-streaks';
import type { DerivedRows } from './tables/derived-rows';
import { muscleVolumes, weeklySummaries } from './training/week-figures';

/** The tables that the server fills from others. No data file adds a row to them. */
export const DERIVED: readonly DerivedRows[] = [
  weeklySummaries,
  muscleVolumes,
  habitStreaks,
  correlationInsights,
];
