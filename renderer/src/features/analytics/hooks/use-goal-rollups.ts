/*
 * Reads goals rolled up by manager, trainer or client, as well as completion events and
 * categories. The queries share one freshness and failure policy, and those with filters build
 * their key from the set fields only.
 */
import {
  type GoalQueryFilters,
  type GoalScope,
  unpackClientRollup,
} from '@shared/analytics/goal-rollups';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { ANALYTICS_FRESH_MS } from './analytics-query';

const keys = queryKeys.analytics;
/**
 * The screens show a failure in place; offline, a toast would appear on every visit of a dashboard.
 */
const FRESH = { staleTime: ANALYTICS_FRESH_MS, meta: { background: true } };

/** Only the fields that are set, so that equal filters share a cache entry. */
const filtersToQueryShape = (filters: GoalQueryFilters = {}) =>
  Object.fromEntries(Object.entries(filters).filter(([, value]) => Boolean(value)));

/**
 * Only the key is reduced; the request gets the filters as passed. Absent filters and `{}` both
 * give the key `{}`.
 */
export const useGoalsByManager = (filters?: GoalQueryFilters) =>
  useIpcQuery(
    keys.goalsByManager(filtersToQueryShape(filters)),
    () => ipc.analytics.listGoalsByManager(filters),
    FRESH,
  );

export const useGoalsByTrainer = (filters?: GoalQueryFilters, managerId?: string) =>
  useIpcQuery(
    keys.goalsByTrainer(filtersToQueryShape(filters), managerId),
    () => ipc.analytics.listGoalsByTrainer(filters, managerId),
    FRESH,
  );

/**
 * The cache keeps the reply as it came, and `select` unpacks it for the screen.
 */
export const useGoalsByClient = (filters?: GoalQueryFilters, trainerId?: string) =>
  useIpcQuery(
    keys.goalsByClient(filtersToQueryShape(filters), trainerId),
    () => ipc.analytics.listGoalsByClient(filters, trainerId),
    { ...FRESH, select: unpackClientRollup },
  );

/**
 * The limit is part of the key: leaving it out and passing 50 share an entry, while 20 gets its
 * own.
 */
export const useGoalCompletionEvents = (
  filters?: GoalQueryFilters,
  scope?: GoalScope,
  limit = 50,
) =>
  useIpcQuery(
    keys.goalCompletionEvents(filtersToQueryShape(filters), scope, limit),
    () => ipc.analytics.listGoalCompletionEvents(filters, scope, limit),
    FRESH,
  );

export const useGoalCategories = () =>
  useIpcQuery(keys.goalCategories(), () => ipc.analytics.listGoalCategories(), FRESH);
