/*
 * Defines the kinds of hits with their icons and decides where a hit leads. One config object
 * gives the type, the list of kinds and their order. `openResultTab` asks `tabOf` for a tab
 * request and turns to the settings when there is none.
 */
import { openSettingsDestination } from '@/features/settings/lib/settings-destinations';
import type { TabRequest } from '@/lib/tabs/tab';
import { clientTab, screenTab } from '@/lib/tabs/tab-requests';
import type { TabType } from '@/lib/tabs/tab-types';
import type { IconName } from '@/styles/icon-names';

/** In the order in which their hits are listed. */
export const SEARCH_ENTITY_CONFIG = {
  client: { icon: 'user' },
  workout_template: { icon: 'file-edit' },
  nutrition_template: { icon: 'carrot' },
  supplement_template: { icon: 'bottle' },
  survey: { icon: 'clipboard' },
  task: { icon: 'check-square' },
  setting: { icon: 'cog' },
  exercise: { icon: 'dumbbell' },
  activity: { icon: 'run' },
} satisfies Record<string, { icon: IconName }>;

export type SearchEntityType = keyof typeof SEARCH_ENTITY_CONFIG;
/**
 * `Object.keys` returns these names in the order written above, which also orders the filter
 * buttons. The cast is needed because it is typed as plain strings.
 */
export const SEARCH_ENTITY_TYPES = Object.keys(SEARCH_ENTITY_CONFIG) as readonly SearchEntityType[];

export interface SearchResult {
  readonly id: string;
  readonly type: SearchEntityType;
  readonly title: string;
  readonly subtitle: string;
  /** The details of the selected hit. */
  readonly preview: string;
}

function tabOf({ id, type, title }: SearchResult): TabRequest | undefined {
  // Builds the request from the hit's id. A survey "s1" gives the tab id `survey-s1` and the
  // params `{ surveyId: 's1' }`. The inner `type` is the tab's and hides the hit's.
  const editor = (prefix: string, type: TabType, param: string): TabRequest => ({
    id: `${prefix}-${id}`,
    type,
    title,
    params: { [param]: id },
  });
  switch (type) {
    case 'client':
      return clientTab(id, title);
    case 'exercise':
      // Leads to the library as a whole; the hit's id isn't passed on.
      return screenTab('exercise-library', 'search.entityPlural.exercise');
    case 'activity':
      return screenTab('activity-catalog', 'workouts.activityCatalog.title', { activityType: id });
    case 'workout_template':
      return editor('workout-template', 'workout-template', 'templateId');
    case 'nutrition_template':
      return editor('nutrition-template', 'nutrition-template', 'templateId');
    case 'supplement_template':
      return editor('supplement-template', 'supplement-template', 'templateId');
    case 'survey':
      return editor('survey', 'survey-builder', 'surveyId');
    case 'task':
      return editor('task', 'task-detail', 'taskId');
    case 'setting':
      // A setting has no tab of its own, and undefined tells the caller so.
      return undefined;
  }
}

/**
 * `openTab` is handed in, so nothing here depends on the layout store.
 */
export function openResultTab(result: SearchResult, openTab: (tab: TabRequest) => void): void {
  const tab = tabOf(result);
  if (tab) openTab(tab);
  else openSettingsDestination(result.id);
}
