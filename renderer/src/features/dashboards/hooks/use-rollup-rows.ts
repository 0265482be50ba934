/** The three goal rollups in one shape. */

import type { GoalRollupResponse } from '@shared/analytics/goal-rollups';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import {
  useGoalsByClient,
  useGoalsByManager,
  useGoalsByTrainer,
} from '@/features/analytics/hooks/use-goal-rollups';
import type { GoalDimension, RollupRow } from '../lib/goal-rollup';
import { useGoalQueryFilters } from './use-goal-filters';

/**
 * Brings one rollup into the common shape and passes the state of its query through. `rows` stays
 * undefined until there is data, which keeps loading apart from an empty rollup.
 */
function useRows<Row>(
  read: {
    readonly data: { readonly rows: readonly Row[] } | undefined;
    readonly error: Error | null;
    readonly isFetching: boolean;
    refetch(): unknown;
  },
  toRow: (row: Row) => RollupRow,
) {
  const { data, error, isFetching, refetch } = read;
  const unknown = useTranslation().t('common.unknownPerson');
  // Keeps the same array between renders as long as its inputs do. `toRow` is one of them, so it
  // must be a constant of the module: an inline function would rebuild the rows on every render.
  // An empty or missing name becomes the translated placeholder.
  const rows = useMemo(
    () => data?.rows.map(toRow).map((row) => ({ ...row, name: row.name || unknown })),
    [data, toRow, unknown],
  );
  return { rows, error, isFetching, refetch };
}

type RowOf<By extends GoalDimension> = GoalRollupResponse<By>['rows'][number];

/**
 * Adds a common `id` and `name` to the row and keeps its own fields beside them.
 */
const ofManager = (row: RowOf<'manager'>) => ({
  ...row,
  id: row.manager_id,
  name: row.manager_name,
});
const ofTrainer = (row: RowOf<'trainer'>) => ({
  ...row,
  id: row.trainer_id,
  name: row.trainer_name,
});
const ofClient = (row: RowOf<'client'>) => ({ ...row, id: row.client_id, name: row.client_name });

/**
 * The parent is one level up: a manager's id for trainers, a trainer's id for clients.
 */
export type UseRollupRows = (parentId?: string) => ReturnType<typeof useRows>;

/**
 * Managers have no parent here, so an id that is passed in is ignored.
 */
const useManagerRows: UseRollupRows = () =>
  useRows(useGoalsByManager(useGoalQueryFilters()), ofManager);

const useTrainerRows: UseRollupRows = (managerId) =>
  useRows(useGoalsByTrainer(useGoalQueryFilters(), managerId), ofTrainer);

const useClientRows: UseRollupRows = (trainerId) =>
  useRows(useGoalsByClient(useGoalQueryFilters(), trainerId), ofClient);

/** A component that calls one of these must be keyed by its dimension. */
export const ROLLUP_HOOKS: Readonly<Record<GoalDimension, UseRollupRows>> = {
  manager: useManagerRows,
  trainer: useTrainerRows,
  client: useClientRows,
};
