import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FirstVisitPanel } from '@/components/layout/first-visit-panel';
import { Badge, Button, ConfirmDialog, InlineDateField, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { PlanPeriodStatus } from '@/features/clients/components/client-plan-list';
import { WorkoutPlanSummary } from '@/features/clients/components/client-plan-summaries';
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
    openTab(workoutPlanTab(plan));
  }

  return (
    <section aria-label={name} hidden={hidden} className="rounded-card border border-hairline">
      <div className="flex flex-wrap items-center gap-2 px-3 pt-2">
        <button
          type="button"
          aria-expanded={isOpen}
          onClick={onToggle}
          className="flex h-7 min-w-0 items-center gap-2 rounded-control font-medium"
        >
          <UIcon
            name={isOpen ? 'chevron-down' : 'chevron-right'}
            size={14}
            className="text-foreground-muted"
          />
          <span title={name} className="truncate">
            {name}
          </span>
        </button>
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
        <div className="flex flex-wrap items-center gap-2 text-foreground-muted">
          <InlineDateField
            value={startDate}
            label={startDate ? formatPlanDate(startDate) : t('workouts.plans.noStart')}
            ariaLabel={t('workouts.plans.startDate')}
            max={endDate ?? undefined}
            disabled={!canEdit}
            onSave={(start_date) => update.mutateAsync({ id, updates: { start_date } })}
          />
          –
          <InlineDateField
            value={endDate}
            label={endDate ? formatPlanDate(endDate) : t('workouts.plans.noEnd')}
            ariaLabel={t('workouts.plans.endDate')}
            min={startDate ?? undefined}
            disabled={!canEdit}
            onSave={(end_date) => update.mutateAsync({ id, updates: { end_date } })}
          />
        </div>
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
