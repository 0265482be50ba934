import { jsonRecord } from '@shared/core/json-column';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog, type ConfirmDialogProps } from '@/components/ui/confirm-dialog';
import { useClientDay } from '@/hooks/use-client-day';
import { useEntityPageAdvanced } from '@/hooks/use-entity';
import { formatWeekdayDayMonth } from '@/lib/format';
import { whereDays, whereEquals } from '@/lib/query/filters';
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
  const { today } = useClientDay(clientId);
  const { data } = useEntityPageAdvanced(
    'dayOverrides',
    {
      filters: [
        whereEquals('user_id', clientId),
        whereEquals('mode', 'replace'),
        ...whereDays('override_date', today),
      ],
      orderBy: 'override_date',
    },
    { allPages: true },
  );
  const days = data?.items
    .filter(({ payload }) => Object.values(jsonRecord(payload)).includes(plan.id))
    .map(({ override_date }) => formatWeekdayDayMonth(override_date));
  return (
    <ConfirmDialog
      open
      title={t('clients.planList.delete')}
      message={[
        t(`${PLAN_KINDS[kind].texts}.deleteMessage`, { name: plan.name }),
        days?.length && t('clients.planList.usedByExceptions', { days: days.join(', ') }),
      ]
        .filter(Boolean)
        .join(' ')}
      confirmLabel={t('common.delete')}
      {...dialog}
    />
  );
}
