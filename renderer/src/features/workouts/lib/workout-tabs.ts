/*
 * Builds the tab requests for a template and for a client's plan, which share one id pattern and
 * type but differ in params.
 */
import type { TabRequest } from '@/lib/tabs/tab';

interface Named {
  readonly id: string;
  readonly name: string;
}

export const workoutTemplateTab = ({ id, name }: Named): TabRequest => ({
  id: `workout-template-${id}`,
  type: 'workout-template',
  params: { templateId: id },
  title: name,
});

export const workoutPlanTab = (plan: Named, clientId: string, contractId: string): TabRequest => ({
  ...workoutTemplateTab(plan),
  params: { templateId: plan.id, mode: 'plan', clientId, contractId },
});
