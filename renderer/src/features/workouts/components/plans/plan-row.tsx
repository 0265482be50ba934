import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { Badge, Button, ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PlanPeriodStatus } from '@/features/clients/components/client-plan-list';
import { WorkoutPlanSummary } from '@/features/clients/components/client-plan-summaries';
import { PlanNameToggle } from '@/features/clients/components/plan-name-toggle';
import { PlanPeriodFields } from '@/features/clients/components/plan-period-fields';
import type { PlanListStatus } from '@/features/clients/lib/plan-list';
import { TrainingActivitySettings } from '@/features/nutrition/components/activity/training-activity-settings';
import { PhaseBindingRow } from '@/features/phases/components/phase-binding-row';
import { useTablePermission } from '@/hooks/use-table-permission';
import { calendarDatePart, formatShortMonthDate } from '@/lib/format';
import { openTab } from '@/stores/layout-store';
import { usePlanPublication } from '../../hooks/use-plan-publication';
import { useDeleteWorkoutPlan, useUpdateWorkoutPlan } from '../../hooks/use-workout-plans';
import type { WorkoutPlanView } from '../../lib/plan-rows';
import { workoutPlanTab } from '../../lib/workout-tabs';
import { WorkoutTemplateEditorPage } from '../../pages/workout-template-editor-page';

const formatPlanDate = (day: string) => formatShortMonthDate(calendarDatePart(day));

interface PlanRowProps {
  plan: WorkoutPlanView;
  clientId: string;
  contractId: string;
  status: PlanListStatus;
  anchorDay: string | null;
  hidden: boolean;
  isOpen: boolean;
  onToggle: () => void;
}

export function PlanRow({
  plan,
  clientId,
  contractId,
  status,
  anchorDay,
  hidden,
  isOpen,
  onToggle,
}: PlanRowProps) {
  const { t } = useTranslation();
  const { canEdit, canDelete } = useTablePermission('workout_plans');
  const publication = usePlanPublication(plan, clientId, contractId);
  const update = useUpdateWorkoutPlan();
  const deletion = useDeleteWorkoutPlan();
  const [isDeleting, setDeleting] = useState(false);
  const { id, name, startDate, endDate, publishedAt } = plan;

  function openInTab(): void {
    if (isOpen) onToggle();
    openTab(workoutPlanTab(plan, clientId, contractId));
  }

  return (
    <section
      aria-label={name}
      hidden={hidden}
      data-client-plan-id={id}
      className="rounded-card border border-hairline"
    >
      <div className="flex flex-wrap items-center gap-2 px-3 pt-2">
        <PlanNameToggle name={name} isOpen={isOpen} onToggle={onToggle} />
        {publication.isClientOwned ? (
          <span title={t('workouts.plans.publication.clientOwnedHint')} className="flex">
            <Badge variant="info">{t('workouts.plans.publication.clientOwned')}</Badge>
          </span>
        ) : (
          <Badge variant={publishedAt ? 'success' : 'warning'}>
            {t(
              publishedAt
                ? 'workouts.plans.publication.published'
                : 'workouts.plans.publication.hidden',
            )}
          </Badge>
        )}
        <PlanPeriodStatus status={status} />
        <div className="ml-auto flex items-center gap-1">
          {canEdit && !publication.isClientOwned && (
            <Button
              variant={publishedAt ? 'ghost' : 'secondary'}
              size="sm"
              loading={publication.isRunning}
              disabled={update.isPending}
              onClick={publication.toggle}
            >
              {t(
                publishedAt
                  ? 'workouts.plans.publication.hide'
                  : 'workouts.plans.publication.publish',
              )}
            </Button>
          )}
          <GlyphButton
            icon="external-link"
            label={t('workouts.plans.openInTab')}
            onClick={openInTab}
          />
          {canDelete && (
            <GlyphButton
              icon="trash"
              label={t('workouts.plans.delete')}
              onClick={() => setDeleting(true)}
            />
          )}
        </div>
      </div>
      <div className="flex flex-col gap-1 pr-3 pb-3 pl-8.5">
        <PlanPeriodFields
          texts="workouts.plans"
          startDate={startDate}
          endDate={endDate}
          disabled={!canEdit}
          formatDay={formatPlanDate}
          onSave={(updates) => update.mutateAsync({ id, updates })}
        />
        {isOpen && canEdit && (
          <PhaseBindingRow
            ownerProfileId={clientId}
            value={plan.phaseId}
            label={t('workouts.plans.phase')}
            onSave={(phase_id) => update.mutateAsync({ id, updates: { phase_id } })}
          />
        )}
        {isOpen && <TrainingActivitySettings contractId={contractId} userId={clientId} />}
        {!isOpen && <WorkoutPlanSummary planId={id} anchorDay={anchorDay} />}
        {publication.error && (
          <p role="alert" className="text-2xs text-danger-ink">
            {publication.error}
          </p>
        )}
      </div>
      <FirstVisitPanel active={isOpen}>
        {() => (
          <div hidden={!isOpen} className="border-hairline border-t">
            <WorkoutTemplateEditorPage params={{ templateId: id, mode: 'plan' }} />
          </div>
        )}
      </FirstVisitPanel>
      <ConfirmDialog
        open={isDeleting}
        variant="danger"
        title={t('workouts.plans.delete')}
        message={t('workouts.plans.deleteMessage', { name })}
        confirmLabel={t('common.delete')}
        loading={deletion.isPending}
        onCancel={() => setDeleting(false)}
        onConfirm={() => deletion.mutate(id, { onSettled: () => setDeleting(false) })}
      />
    </section>
  );
}
