/*
 * Two tabs open the same editor page: one passes its template id, the other passes a plan id as
 * templateId with mode plan.
 */
import type { PageProps } from '@/features/contribution';
import { SupplementTemplateEditorPage } from '../components/supplement-template-editor-page';

export const SupplementTemplateTab = ({ params: { templateId = '' } }: PageProps) => (
  <SupplementTemplateEditorPage data={{ templateId }} />
);

export const SupplementPlanTab = ({ params: { planId = '' } }: PageProps) => (
  <SupplementTemplateEditorPage data={{ templateId: planId }} mode="plan" />
);
