import type { EntityName } from '@shared/sdk/entity-channels';
import type { UsageEventProps } from '@shared/usage/catalogue';
import type { ClientPanelId } from '@/lib/client-panels';
import { trackUsage } from '@/lib/usage/reporting';
import type { SetupDecisions } from './setup-decisions-store';

type StepUsage = UsageEventProps<'client_setup_guide_step'>;

interface StepDefinition {
  readonly id: string;
  readonly usage: NonNullable<StepUsage['step']>;
  readonly panelId: ClientPanelId;
  /** The step is done once such a row exists. Without this, only the coach's review says so. */
  readonly rows?: {
    readonly entity: EntityName;
    /** That which names the client, or one of the client's contracts. */
    readonly column: 'user_id' | 'assigned_to' | 'client_contract_id';
  };
}

const ofClient = (entity: EntityName) => ({ entity, column: 'user_id' }) as const;

const STEPS = [
  { id: 'access', usage: 'access', panelId: 'featureSettings' },
  { id: 'profile', usage: 'profile', panelId: 'information' },
  {
    id: 'workoutPlan',
    usage: 'workout_plan',
    panelId: 'workoutPlan',
    rows: ofClient('workoutPlans'),
  },
  {
    id: 'nutritionPlan',
    usage: 'nutrition_plan',
    panelId: 'nutritionPlan',
    rows: ofClient('nutritionPlans'),
  },
  {
    id: 'supplementPlan',
    usage: 'supplement_plan',
    panelId: 'supplementPlan',
    rows: ofClient('supplementPlans'),
  },
  { id: 'habits', usage: 'habits', panelId: 'habits', rows: ofClient('habits') },
  {
    id: 'surveys',
    usage: 'surveys',
    panelId: 'surveys',
    rows: { entity: 'surveys', column: 'client_contract_id' },
  },
  {
    id: 'goals',
    usage: 'goals',
    panelId: 'goals',
    rows: ofClient('clientGoals'),
  },
  {
    id: 'knowledgeBase',
    usage: 'knowledge_base',
    panelId: 'knowledgeBase',
    rows: { entity: 'kbAssignments', column: 'assigned_to' },
  },
  { id: 'firstWeek', usage: 'first_week', panelId: 'calendar' },
  { id: 'clientStart', usage: 'client_start', panelId: 'contract' },
] as const satisfies readonly StepDefinition[];

export type SetupStep = StepDefinition & { readonly id: (typeof STEPS)[number]['id'] };

export const SETUP_STEPS: readonly SetupStep[] = STEPS;

/** How far a step is, as the guide words it. */
export function setupStepState(
  { id, count, hasFailed }: { id: string; count: number; hasFailed: boolean },
  { omitted, reviewed }: Pick<SetupDecisions, 'omitted' | 'reviewed'>,
) {
  if (omitted.includes(id)) return 'omitted';
  if (hasFailed) return 'failed';
  if (reviewed.includes(id)) return 'reviewed';
  return count > 0 ? 'done' : 'open';
}

/** Without a step, the operation concerns the whole guide. */
export function trackSetupGuideStep(
  stepId: string | undefined,
  op: NonNullable<StepUsage['op']>,
): void {
  const step = SETUP_STEPS.find(({ id }) => id === stepId)?.usage;
  if (step || stepId === undefined)
    trackUsage('client_setup_guide_step', { ...(step && { step }), op });
}
