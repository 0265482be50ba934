/*
 * Shows one supplement plan of a client as a row, with a status select, notices, a summary and the
 * embedded editor. The layout is that of the shared `ClientPlanRow`; this component supplies the
 * supplement parts and the calls that change or delete the plan. A status change goes directly to
 * the update, while edits made in the row itself go through `usePlanChange`.
 */
import { useTranslation } from 'react-i18next';
import { InlineSelect } from '@/components/ui';
import { ClientPlanRow } from '@/features/plans/components/client-plan-row';
import type { PlanRowProps } from '@/features/plans/hooks/use-client-plans';
import { usePlanChange } from '@/features/plans/hooks/use-plan-change';
import { useReplacedDays } from '@/features/plans/hooks/use-replaced-days';
import { useAction } from '@/hooks/use-action';
import { useTablePermission } from '@/hooks/use-table-permission';
import { formatCalendarDate } from '@/lib/format';
import {
  useDeleteSupplementPlan,
  useDoubledSupplements,
  useUpdateSupplementPlan,
} from '../hooks/use-supplement-plans';
import { supplementPlanTab } from '../lib/supplement-library';
import { PLAN_STATUSES, type SupplementPlanListItem } from '../lib/supplement-records';
import { SupplementPlanSummary } from './supplement-plan-summary';
import { SupplementTemplateEditorPage } from './supplement-template-editor-page';

export function SupplementPlanRow({
  plan,
  state,
  clientId,
  contractId,
}: PlanRowProps<SupplementPlanListItem>) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('supplement_plans');
  const updatePlan = useUpdateSupplementPlan().mutateAsync;
  const deletePlan = useDeleteSupplementPlan();
  const { run, isBusy } = useAction();
  // A plan without a start in the list gets null here, which the summary takes as its anchor day.
  const { id, listStartDate = null, endDate } = plan;
  const change = usePlanChange('supplementPlanItems', clientId, id);
  // Names of doubled supplements, joined with commas into the warning. They share one paragraph
  // with the replaced days from the next line; when there are neither, the paragraph has no
  // content and `empty:hidden` takes it out of the layout.
  const doubled = useDoubledSupplements(clientId, id);
  const exceptions = useReplacedDays(clientId, id);

  return (
    <ClientPlanRow
      kind="supplementPlan"
      clientId={clientId}
      plan={plan}
      state={state}
      tab={supplementPlanTab(plan, clientId, contractId)}
      actions={
        <InlineSelect
          aria-label={t('supplements.plan.status')}
          disabled={!canEdit || isBusy}
          value={plan.status}
          options={PLAN_STATUSES.map((value) => ({
            value,
            label: t(`supplements.planStatus.${value}`),
          }))}
          onChange={({ target }) => {
            // The select hands over a plain string. Looking it up in the list gives it the type of
            // a status without a cast.
            const status = PLAN_STATUSES.find((each) => each === target.value);
            // `run` and `isBusy` come from the same hook, so the select is disabled while the
            // update is under way. `void` marks the promise as deliberately not awaited.
            void run(() => updatePlan({ id, updates: { status } }));
          }}
        />
      }
      notice={
        <>
          {state.status === 'current' && plan.status !== 'active' && (
            <p className="text-foreground-muted">
              {t('supplements.plan.stillSeen', { day: formatCalendarDate(endDate) })}
            </p>
          )}
          <p className="text-warning-ink empty:hidden">
            {exceptions && `${t('supplements.plan.aloneOn', { days: exceptions })} `}
            {doubled.length > 0 && t('supplements.plan.doubled', { names: doubled.join(', ') })}
          </p>
        </>
      }
      summary={<SupplementPlanSummary planId={id} anchorDay={listStartDate} lastDay={endDate} />}
      editor={<SupplementTemplateEditorPage data={{ templateId: id }} mode="plan" embedded />}
      onSave={(updates) => change.mutateAsync(updates)}
      onDelete={() => deletePlan(id)}
    />
  );
}
