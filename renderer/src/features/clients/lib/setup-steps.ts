/*
 * Defines the steps of the setup guide, judges how far each one is and reports what is done with
 * them. The step id ties these together: it finds the coach's decisions and the name used in usage
 * reports.
 */
import type { UsageEventProps } from '@shared/usage/catalogue';
import type { ClientPanelId } from '@/lib/client-panels';
import { trackUsage } from '@/lib/usage/reporting';
import type { SetupDecisions } from './setup-decisions-store';

type StepUsage = UsageEventProps<'client_setup_guide_step'>;

interface StepDefinition {
  readonly id: string;
  /**
   * Kept apart from `id`, since the usage catalogue spells its names differently, such as
   * workout_plan for workoutPlan.
   */
  readonly usage: NonNullable<StepUsage['step']>;
  readonly panelId: ClientPanelId;
}

/**
 * `as const` keeps the literal ids, from which `SetupStep` takes its union, while `satisfies`
 * checks each entry.
 */
const STEPS = [
  { id: 'access', usage: 'access', panelId: 'featureSettings' },
  { id: 'profile', usage: 'profile', panelId: 'information' },
  { id: 'workoutPlan', usage: 'workout_plan', panelId: 'workoutPlan' },
  { id: 'nutritionPlan', usage: 'nutrition_plan', panelId: 'nutritionPlan' },
  { id: 'supplementPlan', usage: 'supplement_plan', panelId: 'supplementPlan' },
  { id: 'habits', usage: 'habits', panelId: 'habits' },
  { id: 'surveys', usage: 'surveys', panelId: 'surveys' },
  { id: 'goals', usage: 'goals', panelId: 'goals' },
  { id: 'knowledgeBase', usage: 'knowledge_base', panelId: 'knowledgeBase' },
  { id: 'firstWeek', usage: 'first_week', panelId: 'calendar' },
  { id: 'clientStart', usage: 'client_start', panelId: 'contract' },
] as const satisfies readonly StepDefinition[];

export type SetupStep = StepDefinition & { readonly id: (typeof STEPS)[number]['id'] };

export const SETUP_STEPS: readonly SetupStep[] = STEPS;

/** How far a step is, as the guide words it. */
export function setupStepState(
  { id, count, hasFailed }: { id: string; count: number | undefined; hasFailed: boolean },
  { omitted, reviewed }: Pick<SetupDecisions, 'omitted' | 'reviewed'>,
) {
  // The first match wins: an omitted step stays omitted even if its count failed to load, and a
  // failure hides an earlier review.
  if (omitted.includes(id)) return 'omitted';
  if (hasFailed) return 'failed';
  if (reviewed.includes(id)) return 'reviewed';
  // A count of 0 and one not yet known both read as open.
  return count ? 'done' : 'open';
}

/** Without a step, the operation concerns the whole guide. */
export function trackSetupGuideStep(
  stepId: string | undefined,
  op: NonNullable<StepUsage['op']>,
): void {
  // An unknown id is not reported at all, because an event without a step would count for the
  // whole guide.
  const step = SETUP_STEPS.find(({ id }) => id === stepId)?.usage;
  if (step || stepId === undefined)
    trackUsage('client_setup_guide_step', { ...(step && { step }), op });
}
