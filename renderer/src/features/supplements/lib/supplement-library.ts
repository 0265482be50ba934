/*
 * Describes supplement templates to the library and builds the tab request for a client's plan.
 */
import type { TabRequest } from '@/lib/tabs/tab';
import { type SupplementPlanListItem, toTemplateListItem } from './supplement-records';

export const SUPPLEMENT_LIBRARY = {
  kind: 'supplement',
  table: 'supplementTemplates',
  mapItem: toTemplateListItem,
  order: { orderBy: 'name', orderDir: 'ASC' },
  words: 'supplements',
  icon: 'bottle',
  editorTab: 'supplement-template',
} as const;

/**
 * The tab's id depends on the plan alone, so requests for the same plan carry the same id.
 */
export const supplementPlanTab = (
  plan: SupplementPlanListItem,
  clientId: string,
  contractId: string,
): TabRequest => ({
  id: `supplement-plan-${plan.id}`,
  type: 'supplement-plan',
  params: { planId: plan.id, clientId, contractId },
  title: plan.name,
});
