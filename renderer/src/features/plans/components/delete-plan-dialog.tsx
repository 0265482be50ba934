/*
 * Asks before a plan is deleted, with a message worded for its kind. The dialog is open for as
 * long as it is rendered, so the caller closes it by removing it; busy state and both handlers
 * pass straight through.
 */
import { useTranslation } from 'react-i18next';
import { ConfirmDialog, type ConfirmDialogProps } from '@/components/ui/confirm-dialog';
import { useReplacedDays } from '../hooks/use-replaced-days';
import { PLAN_KINDS, type PlanKind } from '../lib/plan-kinds';

interface DeletePlanDialogProps
  extends Pick<ConfirmDialogProps, 'loading' | 'onConfirm' | 'onCancel'> {
  kind: PlanKind;
  clientId: string;
  plan: { readonly id: string; readonly name: string };
}

/** Also names the coming days on which the plan replaces another. */
export function DeletePlanDialog({ kind, clientId, plan, ...dialog }: DeletePlanDialogProps) {
  const { t } = useTranslation();
  // Without such days the second sentence is falsy and gets filtered out, leaving no stray space
  // in the message.
  const days = useReplacedDays(clientId, plan.id);
  return (
    <ConfirmDialog
      open
      title={t('clients.planList.delete')}
      message={[
        t(`${PLAN_KINDS[kind].texts}.deleteMessage`, { name: plan.name }),
        days && t('clients.planList.usedByExceptions', { days }),
      ]
        .filter(Boolean)
        .join(' ')}
      confirmLabel={t('common.delete')}
      {...dialog}
    />
  );
}
