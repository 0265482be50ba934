/*
 * Builds the requests for the tabs of the goal breakdown and the timeline. What a tab is limited
 * to travels in its params, and its id is derived from the same scope, so different scopes get
 * different ids.
 */
import type { TFunction } from 'i18next';
import type { TabParams, TabRequest } from '@/lib/tabs/tab';
import { clientTab, screenTab } from '@/lib/tabs/tab-requests';
import type { GoalDimension, RollupRow } from './goal-rollup';

const KEY = 'analytics.goalsRollup';

/**
 * The id follows the spread and so replaces the one from screenTab.
 */
export const breakdownTab = (dimension: 'manager' | 'trainer'): TabRequest => ({
  ...screenTab(
    'goals-rollup',
    dimension === 'manager' ? `${KEY}.tabTitleByManager` : `${KEY}.tabTitleByTrainer`,
    { dimension },
  ),
  id: `goals-rollup-${dimension}`,
});

/** One level down from a row: a manager's trainers, a trainer's clients, a client's workspace. */
export function drillDownTab(
  from: GoalDimension,
  { id, name }: RollupRow,
  t: TFunction,
): TabRequest {
  if (from === 'client') return clientTab(id, name);
  // A manager 'm1' yields the id 'goals-rollup-trainer-m1' with `managerId: 'm1'`, the param by
  // which GoalsRollupPage narrows the trainers.
  const dimension = from === 'manager' ? 'trainer' : 'client';
  return {
    id: `goals-rollup-${dimension}-${id}`,
    type: 'goals-rollup',
    title: t(
      from === 'manager' ? `${KEY}.tabTitleTrainersScoped` : `${KEY}.tabTitleClientsScoped`,
      { name },
    ),
    params: { dimension, [`${from}Id`]: id, parentName: name },
  };
}

export function timelineTab(
  { managerId, trainerId, parentName }: TabParams,
  t: TFunction,
): TabRequest {
  // If both ids are given, the manager's names the tab, but the params carry both.
  const scopeId = managerId || trainerId;
  if (!scopeId) return screenTab('goals-timeline', `${KEY}.timelineTabTitle`);
  return {
    id: `goals-timeline-${scopeId}`,
    type: 'goals-timeline',
    title: parentName
      ? t('analytics.goalsTimeline.breadcrumbScoped', { name: parentName })
      : t(`${KEY}.timelineTabTitle`),
    params: {
      ...(managerId && { managerId }),
      ...(trainerId && { trainerId }),
      ...(parentName && { parentName }),
    },
  };
}
