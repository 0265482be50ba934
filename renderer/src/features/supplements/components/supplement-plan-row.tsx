import type { TableRow } from '@shared/sdk/table-row';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { ConfirmDialog, InlineSelect } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PlanPeriodStatus } from '@/features/clients/components/client-plan-list';
import { SupplementPlanSummary } from '@/features/clients/components/client-plan-summaries';
import { PlanNameToggle } from '@/features/clients/components/plan-name-toggle';
import { PlanPeriodFields } from '@/features/clients/components/plan-period-fields';
import type { PlanListStatus } from '@/features/clients/lib/plan-list';
import { PhaseBindingRow } from '@/features/phases/components/phase-binding-row';
import { useAction } from '@/hooks/use-action';
import { useTablePermission } from '@/hooks/use-table-permission';
import { showErrorToast } from '@/lib/feedback';
import { useDeleteSupplementPlan, useUpdateSupplementPlan } from '../hooks/use-supplement-plans';
import { PLAN_STATUSES, type SupplementPlanListItem } from '../lib/supplement-records';
import { SupplementTemplateEditorPage } from './supplement-template-editor-page';

interface SupplementPlanRowProps {
  plan: SupplementPlanListItem & { readonly listStartDate: string | null };
  clientId: string;
  listStatus: PlanListStatus;
  hidden: boolean;
  isOpen: boolean;
  onToggle: () => void;
  onOpenTab: () => void;
}

export function SupplementPlanRow({
  plan,
  clientId,
  listStatus,
  hidden,
  isOpen,
  onToggle,
  onOpenTab,
}: SupplementPlanRowProps) {
  const { t } = useTranslation();
  const { canEdit, canDelete } = useTablePermission('supplement_plans');
  const updatePlan = useUpdateSupplementPlan().mutateAsync;
  const deletePlan = useDeleteSupplementPlan();
  const deletion = useAction();
  const [isDeleting, setDeleting] = useState(false);
  const { id, name, startDate, endDate } = plan;
  const save = (updates: Partial<TableRow<'supplement_plans'>>) => updatePlan({ id, updates });

  return (
    <section
      aria-label={name}
      hidden={hidden}
      data-client-plan-id={id}
      className="rounded-card border border-hairline"
    >
      <div className="flex items-center gap-2 px-3 pt-2">
        <PlanNameToggle name={name} isOpen={isOpen} onToggle={onToggle} />
        <PlanPeriodStatus status={listStatus} />
        <div className="ml-auto flex shrink-0 items-center gap-1">
          <InlineSelect
            aria-label={t('supplements.plan.status')}
            disabled={!canEdit}
            value={plan.status}
            options={PLAN_STATUSES.map((value) => ({
              value,
              label: t(`supplements.planStatus.${value}`),
            }))}
            onChange={({ target }) => save({ status: target.value }).catch(showErrorToast)}
          />
          <GlyphButton
            icon="external-link"
            label={t('supplements.plan.openInTab')}
            onClick={onOpenTab}
          />
          {canDelete && (
            <GlyphButton
              icon="trash"
              label={t('supplements.plan.delete')}
              onClick={() => setDeleting(true)}
            />
          )}
        </div>
      </div>
      <div className="flex flex-col gap-1 pr-3 pb-3 pl-8.5">
        <PlanPeriodFields
          texts="supplements.plan"
          startDate={startDate}
          endDate={endDate}
          disabled={!canEdit}
          earliestEnd={plan.listStartDate}
          onSave={save}
        />
        {isOpen && canEdit && (
          <PhaseBindingRow
            ownerProfileId={clientId}
            value={plan.phaseId}
            label={t('supplements.plan.phase')}
            onSave={(phase_id) => save({ phase_id })}
          />
        )}
        {!isOpen && <SupplementPlanSummary planId={id} anchorDay={plan.listStartDate} />}
      </div>
      <FirstVisitPanel active={isOpen}>
        {() => (
          <div hidden={!isOpen} className="border-hairline border-t">
            <SupplementTemplateEditorPage data={{ templateId: id }} mode="plan" embedded />
          </div>
        )}
      </FirstVisitPanel>
      <ConfirmDialog
        open={isDeleting}
        title={t('supplements.plan.delete')}
        message={t('supplements.plan.deleteMessage', { name })}
        confirmLabel={t('common.delete')}
        loading={deletion.isBusy}
        onCancel={() => setDeleting(false)}
        onConfirm={() => deletion.run(() => deletePlan(id))}
      />
    </section>
  );
}
