/*
 * Reduces a tab to the small view that the chat works with. The tab's type and params give a kind,
 * the kind decides which param names the record, and `withViewDetails` then lays the editor's
 * details on top and strips what the kind may not carry. The resulting view also feeds the key
 * under which threads and details are stored.
 */
import type { AiChatView, AiChatViewDetails } from '@shared/ai/chat-view';
import type { AiChatViewKind } from '@shared/ai/chat-vocabulary';
import type { Tab, TabParams } from '@/lib/tabs/tab';
import type { TabType } from '@/lib/tabs/tab-types';

type ViewedTab = Pick<Tab, 'id' | 'type' | 'params'> & { readonly dirty?: boolean };

const KIND_BY_TAB: Partial<Record<TabType, AiChatViewKind>> = {
  dashboard: 'overview',
  'client-detail': 'client',
  'workout-session': 'workout_session',
  'workout-occurrence': 'workout_occurrence',
  'workout-template': 'workout_template',
  'nutrition-plan': 'nutrition_plan',
  'nutrition-template': 'nutrition_template',
  'supplement-plan': 'supplement_plan',
  'supplement-template': 'supplement_template',
  'exercise-library': 'exercise_library',
  'food-database': 'food_library',
  recipe: 'recipe',
};

/**
 * One tab type serves two kinds: a `workout-template` tab in plan mode is a client's plan, not a
 * template. Tab types missing from the table become `other`.
 */
const kindOf = ({ type, params }: ViewedTab): AiChatViewKind =>
  type === 'workout-template' && params.mode === 'plan'
    ? 'workout_plan'
    : (KIND_BY_TAB[type] ?? 'other');

/**
 * These kinds belong to one client, so they may carry client, contract, date and workout. The
 * suffix test takes in any later kind that ends in `_plan`.
 */
const isPlanKind = (kind: AiChatViewKind): boolean =>
  kind.endsWith('_plan') || kind === 'workout_session' || kind === 'workout_occurrence';

function entityIdOf(kind: AiChatViewKind, params: TabParams): string | undefined {
  if (kind === 'workout_session') return params.sessionId;
  if (kind === 'workout_occurrence') return params.workoutId;
  if (kind === 'recipe') return params.recipeId;
  // A workout template tab in plan mode may carry its record in `templateId`: with `mode: 'plan'`
  // and `templateId: 't'` the entity is `t`.
  if (kind.endsWith('_plan')) return params.planId ?? params.templateId;
  return kind.endsWith('_template') ? params.templateId : undefined;
}

/** All that the chat learns of a tab. What its editor publishes outranks its params. */
export function aiChatView(
  tab: ViewedTab | undefined,
  details: AiChatViewDetails = {},
): AiChatView {
  // Without a tab the chat still needs a stable view, so it gets a fixed one.
  if (!tab) return { tabId: 'overview', kind: 'overview', dirty: false };
  const { params } = tab;
  const kind = kindOf(tab);
  // Collects candidates regardless of kind; passing them through `withViewDetails` is what drops
  // the ones that the kind may not carry.
  const host = {
    tabId: tab.id,
    kind,
    entityId: entityIdOf(kind, params),
    clientId: params.clientId ?? params.clientUserId,
    contractId: params.contractId ?? params.clientContractId,
    date: params.date,
    workoutId: params.workoutId,
    dirty: Boolean(tab.dirty),
  };
  return withViewDetails(host, details);
}

/** Lays an editor's details over a view, and keeps only the members that its kind may carry. */
export function withViewDetails(view: AiChatView, details: AiChatViewDetails = {}): AiChatView {
  // The tab, the kind and the entity come from the view alone; an editor cannot publish itself
  // onto another record.
  const { tabId, kind } = view;
  const members = {
    entityId: view.entityId,
    ...((kind === 'client' || isPlanKind(kind)) && {
      clientId: details.clientId ?? view.clientId,
      contractId: details.contractId ?? view.contractId,
      date: details.date ?? view.date,
    }),
    ...(isPlanKind(kind) && { workoutId: details.workoutId ?? view.workoutId }),
    ...(kind === 'client' && { section: details.section ?? view.section }),
  };
  // Empty members are dropped only after the merge. A published `contractId` of `''` therefore
  // beats the one in the params and then vanishes, which lets an editor say that no contract
  // applies. `dirty` is true as soon as either side says so.
  return {
    tabId,
    kind,
    ...Object.fromEntries(Object.entries(members).filter(([, value]) => value)),
    dirty: Boolean(view.dirty || details.dirty),
  };
}

/** Differs for every actor, record, client and contract, so that none sees another's thread. */
export const aiChatViewDetailsKey = (scope: string, view: AiChatView): string =>
  JSON.stringify([scope, view.tabId, view.kind, view.entityId, view.clientId, view.contractId]);
