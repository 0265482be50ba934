import { useTranslation } from 'react-i18next';
import { Badge, Button } from '@/components/ui';
import { TrainingActivitySettings } from '@/features/nutrition/components/activity/training-activity-settings';
import { ClientPlanRow } from '@/features/plans/components/client-plan-row';
import type { PlanRowProps } from '@/features/plans/hooks/use-client-plans';
import type { WorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { useTablePermission } from '@/hooks/use-table-permission';
import { usePlanPublication } from '../../hooks/use-plan-publication';
import { useStartQuestion } from '../../hooks/use-start-question';
import { useDeleteWorkoutPlan, useUpdateWorkoutPlan } from '../../hooks/use-workout-plans';
import { workoutPlanTab } from '../../lib/workout-tabs';
import { WorkoutTemplateEditorPage } from '../../pages/workout-template-editor-page';
import { WorkoutPlanSummary } from './workout-plan-summary';

export function PlanRow({ plan, state, clientId, contractId }: PlanRowProps<WorkoutPlanView>) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('workout_plans');
  const publication = usePlanPublication(plan, clientId);
  const update = useUpdateWorkoutPlan();
  const deletion = useDeleteWorkoutPlan();
  const { id, publishedAt, listStartDate = null, endDate } = plan;
  const start = useStartQuestion(id, listStartDate);
  return (
    <ClientPlanRow
      kind="workoutPlan"
      clientId={clientId}
      plan={plan}
      state={state}
      tab={workoutPlanTab(plan, clientId, contractId)}
      badges={
        publication.isClientOwned ? (
          <span title={t('workouts.plans.publication.clientOwnedHint')} className="flex">
            <Badge variant="info">{t('workouts.plans.publication.clientOwned')}</Badge>
          </span>
        ) : (
          <Badge variant={publishedAt ? 'success' : 'warning'}>
            {t(`workouts.plans.publication.${publishedAt ? 'published' : 'hidden'}`)}
          </Badge>
        )
      }
      actions={
        canEdit &&
        !publication.isClientOwned && (
          <Button
            variant={publishedAt ? 'ghost' : 'secondary'}
            size="sm"
            loading={publication.isRunning}
            disabled={update.isPending}
            onClick={publication.toggle}
          >
            {t(`workouts.plans.publication.${publishedAt ? 'hide' : 'publish'}`)}
          </Button>
        )
      }
      summary={<WorkoutPlanSummary planId={id} anchorDay={listStartDate} lastDay={endDate} />}
      settings={<TrainingActivitySettings userId={clientId} />}
      notice={
        <>
          {start.dialog}
          {publication.error && (
            <p role="alert" className="text-2xs text-danger-ink">
              {publication.error}
            </p>
          )}
        </>
      }
      editor={<WorkoutTemplateEditorPage params={{ templateId: id, mode: 'plan' }} />}
      onSave={async (updates) => {
        const day = updates.start_date;
        if (!day || (await start.admits(day))) await update.mutateAsync({ id, updates });
      }}
      onDelete={() => deletion.mutateAsync(id)}
    />
  );
}
