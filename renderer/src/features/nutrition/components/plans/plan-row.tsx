import { laterDay } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { LibraryDescription } from '@/components/library/library-description';
import { Badge, Button, ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PlanPeriodStatus } from '@/features/clients/components/client-plan-list';
import { NutritionPlanSummary } from '@/features/clients/components/client-plan-summaries';
import { PlanNameToggle } from '@/features/clients/components/plan-name-toggle';
import { PlanPeriodFields } from '@/features/clients/components/plan-period-fields';
import type { PlanListStatus } from '@/features/clients/lib/plan-list';
import { PhaseBindingRow } from '@/features/phases/components/phase-binding-row';
import { useAction } from '@/hooks/use-action';
import { useTablePermission } from '@/hooks/use-table-permission';
import { flushPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { openTab } from '@/stores/layout-store';
import {
  useDeleteNutritionPlan,
  useToggleNutritionPlanActive,
  useUpdateNutritionPlan,
} from '../../hooks/use-nutrition-plans';
import type { NutritionPlanDetail } from '../../lib/nutrition-records';
import { NutritionTemplateEditorPage } from '../../pages/nutrition-template-editor-page';
import { PlanActivitySettings } from '../activity/plan-activity-settings';

interface PlanRowProps {
  plan: NutritionPlanDetail;
  clientId: string;
  contractId: string;
  today: string;
  status: PlanListStatus;
  hidden: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

export function PlanRow({
  plan,
  clientId,
  contractId,
  today,
  status,
  hidden,
  isOpen,
  onToggle,
}: PlanRowProps) {
  const { t } = useTranslation();
  const { canEdit, canDelete } = useTablePermission('nutrition_plans');
  const { updatePlan } = useUpdateNutritionPlan();
  const { toggleActive } = useToggleNutritionPlanActive();
  const { deletePlan } = useDeleteNutritionPlan();
  const { run, isBusy } = useAction();
  const [isDeleting, setDeleting] = useState(false);
  const { id, name, startDate, endDate, isActive } = plan;
  const missingStart = startDate || status === 'past' ? undefined : today;

  async function openInTab(): Promise<void> {
    await flushPendingEditorWrite(id);
    if (isOpen) onToggle();
    openTab({
      id: `nutrition-plan-${id}`,
      type: 'nutrition-plan',
      title: name,
      params: { templateId: id, clientId, clientContractId: contractId },
    });
  }

  async function remove(): Promise<void> {
    // Or the editor would try to save into the deleted row as it closes.
    await flushPendingEditorWrite(id).catch(() => {});
    await deletePlan(id);
  }

  return (
    <section
      aria-label={name}
      hidden={hidden}
      data-client-plan-id={id}
      className="rounded-card border border-hairline"
    >
      <div className="flex items-center gap-2 px-3 pt-2">
        <LibraryDescription description={plan.description} className="min-w-0">
          <PlanNameToggle name={name} hasTooltip={false} isOpen={isOpen} onToggle={onToggle} />
        </LibraryDescription>
        {isActive && <Badge variant="success">{t('nutrition.plan.active')}</Badge>}
        <PlanPeriodStatus status={status} />
        <div className="ml-auto flex items-center gap-1">
          {canEdit && (
            <Button
              variant={isActive ? 'ghost' : 'secondary'}
              size="sm"
              disabled={isBusy}
              onClick={() => run(() => toggleActive(id, !isActive, missingStart))}
            >
              {t(isActive ? 'nutrition.plan.deactivate' : 'nutrition.plan.activate')}
            </Button>
          )}
          <GlyphButton
            icon="external-link"
            label={t('nutrition.plan.openInTab')}
            onClick={() => run(openInTab)}
          />
          {canDelete && (
            <GlyphButton
              icon="trash"
              label={t('nutrition.plan.delete')}
              onClick={() => setDeleting(true)}
            />
          )}
        </div>
      </div>
      <div className="flex flex-col gap-2 pr-3 pb-3 pl-8.5">
        <PlanPeriodFields
          texts="nutrition.plan"
          startDate={startDate}
          endDate={endDate}
          disabled={!canEdit}
          onSave={(change) => updatePlan(id, change)}
        />
        <NutritionPlanSummary
          plan={{ data: plan.data, start_date: startDate }}
          day={laterDay(today, startDate ?? today)}
        />
        {canEdit && (
          <PhaseBindingRow
            ownerProfileId={clientId}
            value={plan.phaseId}
            label={t('nutrition.plan.phase')}
            onSave={(phase_id) => updatePlan(id, { phase_id })}
          />
        )}
        <PlanActivitySettings plan={plan} userId={clientId} />
      </div>
      <FirstVisitPanel active={isOpen}>
        {() => (
          <div hidden={!isOpen} className="border-hairline border-t">
            <NutritionTemplateEditorPage
              embedded
              mode="plan"
              templateId={id}
              clientId={clientId}
              contractId={contractId}
            />
          </div>
        )}
      </FirstVisitPanel>
      <ConfirmDialog
        open={isDeleting}
        variant="danger"
        title={t('nutrition.plan.delete')}
        message={t('nutrition.plan.deleteMessage', { name })}
        confirmLabel={t('common.delete')}
        loading={isBusy}
        onCancel={() => setDeleting(false)}
        onConfirm={() => run(remove)}
      />
    </section>
  );
}
