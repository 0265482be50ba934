/*
 * Assigns a supplement plan to a contract, either new from form data or copied from another plan.
 * The write is kept alive until it finishes, then the affected reads are refreshed, and only then
 * are the usage report and the caller's callback run. A failure ends up both as a sentence the
 * dialog can show and as a toast.
 */
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import type { AssignmentMode } from '@/components/library/assignment-dialog';
import { useAction } from '@/hooks/use-action';
import { type Sentence, useSentence } from '@/hooks/use-sentence';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { WordedError } from '@/lib/friendly-error';
import { reportPlanAssigned } from '@/lib/usage/plan-editor-usage';
import { copyPlan, createPlan } from '../lib/plan-writes';
import type { SupplementPlanFormData } from '../lib/supplement-forms';
import { useRefreshingWrite } from './use-supplement-plans';

export interface AssignmentRequest {
  readonly mode: AssignmentMode;
  readonly formData: SupplementPlanFormData;
  /**
   * Its presence alone decides between copying and creating; the mode is only reported and passed
   * on.
   */
  readonly sourcePlanId?: string | undefined;
}

export type PlanAssignment = ReturnType<typeof usePlanAssignment>;

/** One assignment at a time: two would double the doses. */
export function usePlanAssignment(
  contractId: string,
  onAssigned: (planId: string, mode: AssignmentMode) => void,
) {
  const { t } = useTranslation();
  const refreshing = useRefreshingWrite('supplementPlanItems');
  const [failure, sayFailure] = useSentence();
  const { run, isBusy } = useAction((error) => {
    // Kept as a function of the translator, so the dialog and the toast share one wording. An
    // error that brings its own words keeps them; others get the general sentence.
    const sentence: Sentence = (t) =>
      error instanceof WordedError ? error.message : t('supplements.plan.createFailed');
    sayFailure(sentence);
    toast.error(sentence(t));
  });

  async function assign({ mode, formData, sourcePlanId }: AssignmentRequest): Promise<void> {
    // Clears the last failure before a new attempt.
    sayFailure();
    const write = sourcePlanId
      ? copyPlan(contractId, sourcePlanId, formData)
      : createPlan(contractId, formData);
    // If the write fails, this line throws and nothing is reported as assigned. A failed refresh
    // doesn't throw, so an assignment that was stored still counts as done.
    const plan = await refreshing(finishBeforeClosing(write));
    reportPlanAssigned('supplement', mode, plan.id);
    onAssigned(plan.id, mode);
  }

  return {
    failure,
    isBusy,
    // Goes through run, which supplies isBusy and the failure handling; the inner function has
    // neither.
    assign: (request: AssignmentRequest) => run(() => assign(request)),
    dismissFailure: () => sayFailure(),
  };
}
