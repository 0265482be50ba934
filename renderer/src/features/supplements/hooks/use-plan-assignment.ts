import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import type { AssignmentMode } from '@/components/library/assignment-dialog';
import { useAction } from '@/hooks/use-action';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { WordedError } from '@/lib/friendly-error';
import { reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import {
  copyPlan,
  createPlan,
  deleteSupplementPlanWithItems,
  SupplementPlanCleanupError,
} from '../lib/plan-writes';
import type { SupplementPlanFormData } from '../lib/supplement-forms';
import { useRefreshingWrite } from './use-supplement-plans';

export interface AssignmentRequest {
  readonly mode: AssignmentMode;
  readonly formData: SupplementPlanFormData;
  readonly sourcePlanId?: string | undefined;
}

export type PlanAssignment = ReturnType<typeof usePlanAssignment>;

/** One assignment at a time, and none while a half-made plan is left: either would double doses. */
export function usePlanAssignment(
  contractId: string,
  onAssigned: (planId: string, mode: AssignmentMode) => void,
) {
  const { t } = useTranslation();
  const refreshing = useRefreshingWrite('supplementPlanItems');
  const [failure, sayFailure] = useSentence();
  const [partialPlanId, setPartialPlanId] = useState<string>();
  const { run, isBusy } = useAction((error) => {
    const planId = error instanceof SupplementPlanCleanupError ? error.planId : partialPlanId;
    const sentence: Sentence = (t) =>
      planId
        ? t('supplements.plan.partialCreateFailed', { planId })
        : error instanceof WordedError
          ? error.message
          : t('supplements.plan.createFailed');
    setPartialPlanId(planId);
    sayFailure(sentence);
    toast.error(sentence(t));
  });

  async function assign({ mode, formData, sourcePlanId }: AssignmentRequest): Promise<void> {
    if (partialPlanId) return;
    sayFailure();
    const plan = await refreshing(
      sourcePlanId
        ? copyPlan(contractId, sourcePlanId, formData)
        : createPlan(contractId, formData),
    );
    reportPlanAssigned('supplement', mode, plan.id);
    onAssigned(plan.id, mode);
  }

  async function removePartial(): Promise<void> {
    if (partialPlanId) await refreshing(deleteSupplementPlanWithItems(partialPlanId));
    setPartialPlanId(undefined);
    sayFailure();
  }

  return {
    failure,
    partialPlanId,
    isBusy,
    assign: (request: AssignmentRequest) => run(() => assign(request)),
    removePartial: () => run(removePartial),
    /** The notice of a half-made plan stays until that plan is removed. */
    dismissFailure: () => partialPlanId ?? sayFailure(),
  };
}
