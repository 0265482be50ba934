/*
 * Orders and totals the rows of a goal table, whichever dimension they stand for. nextSort turns
 * the current sort and a chosen column into the next sort, and sortRollup applies that to a copy
 * of the rows.
 */
import { sum } from '@shared/core/numbers';

export type GoalDimension = 'manager' | 'trainer' | 'client';

export interface RollupRow {
  readonly id: string;
  readonly name: string;
  readonly total_goals: number;
  readonly active_goals: number;
  readonly completed_goals: number;
  readonly period_completed: number;
  readonly completion_rate: number;
  readonly at_risk_goals: number;
}

export type SortColumn = Exclude<keyof RollupRow, 'id' | 'active_goals' | 'completed_goals'>;

export interface RollupSort {
  readonly column: SortColumn;
  readonly direction: 'asc' | 'desc';
}

export const INITIAL_SORT: RollupSort = { column: 'completion_rate', direction: 'desc' };

export function nextSort(current: RollupSort, column: SortColumn): RollupSort {
  // A new column starts with its largest figures on top, but names start at A.
  if (column !== current.column) return { column, direction: column === 'name' ? 'asc' : 'desc' };
  return { column, direction: current.direction === 'asc' ? 'desc' : 'asc' };
}

/**
 * With base sensitivity, case and accents make no difference: 'Ömer' sorts as 'omer'.
 */
const collator = new Intl.Collator('de', { sensitivity: 'base' });

export function sortRollup(rows: readonly RollupRow[], { column, direction }: RollupSort) {
  // Flipping the sign instead of reversing the result leaves equal rows in their incoming order in
  // both directions.
  const sign = direction === 'asc' ? 1 : -1;
  return [...rows].sort(
    (a, b) => sign * (column === 'name' ? collator.compare(a.name, b.name) : a[column] - b[column]),
  );
}

/** The rate is weighted by goals, not a mean of the rows' rates. */
export function rollupTotals(rows: readonly RollupRow[]) {
  const total = sum(rows.map((row) => row.total_goals));
  return {
    total,
    rate: total > 0 ? sum(rows.map((row) => row.completed_goals)) / total : 0,
    atRisk: sum(rows.map((row) => row.at_risk_goals)),
    periodCompleted: sum(rows.map((row) => row.period_completed)),
  };
}
