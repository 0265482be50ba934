/*
 * Shows one workout plan of a client as a row with its publication state, summary, settings and
 * editor. Plans owned by the client get a badge but no publish button, and neither does anyone
 * without the right to edit. The plan's workouts are read here for the sake of saving: their IDs
 * lead to the replaced days, and their fixed dates show what a new period leaves out. Both end in
 * warnings, which come after the change is stored and don't hold it up.
 */
import { addDays, dateOnly } from '@shared/days/civil-day';
import { coversDay } from '@shared/days/day-term';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { Badge, Button } from '@/components/ui';
import { TrainingActivitySettings } from '@/features/nutrition/components/activity/training-activity-settings';
import { ClientPlanRow, type PlanChange } from '@/features/plans/components/client-plan-row';
import type { PlanRowProps } from '@/features/plans/hooks/use-client-plans';
import type { WorkoutPlanView } from '@/features/plans/hooks/use-client-workout-plans';
import { usePlanChange } from '@/features/plans/hooks/use-plan-change';
import { useReplacedDays } from '@/features/plans/hooks/use-replaced-days';
import { childrenOf } from '@/features/plans/lib/children-of';
import { useClientDay } from '@/hooks/use-client-day';
import { useCompletePlanRows } from '@/hooks/use-complete-plan-rows';
import { useTablePermission } from '@/hooks/use-table-permission';
import { usePlanPublication } from '../../hooks/use-plan-publication';
import { useDeleteWorkoutPlan } from '../../hooks/use-workout-plans';
import { workoutPlanTab } from '../../lib/workout-tabs';
import { WorkoutTemplateEditorPage } from '../../pages/workout-template-editor-page';
import { WorkoutPlanSummary } from './workout-plan-summary';

export function PlanRow({ plan, state, clientId, contractId }: PlanRowProps<WorkoutPlanView>) {
  const { t } = useTranslation();
  const { canEdit } = useTablePermission('workout_plans');
  const { today } = useClientDay(clientId);
  const publication = usePlanPublication(plan, clientId);
  const deletion = useDeleteWorkoutPlan();
  const { id, publishedAt, startDate, listStartDate = null, endDate } = plan;
  const change = usePlanChange('workouts', clientId, id);
  const workouts = useCompletePlanRows('workouts', childrenOf('workout_plan_id', id)).data;
  // Until the workouts are read, no IDs are passed on.
  const exceptions = useReplacedDays(clientId, ...(workouts?.items ?? []).map((day) => day.id));

  // If the change fails, the await throws and neither warning is shown. Both can appear after one
  // save, the one for replaced days first.
  async function save(updates: PlanChange): Promise<void> {
    // The number of days by which the fixed dates move along. Replaced days stay where they are,
    // so they are worth a warning only if this isn't zero.
    const later = await change.mutateAsync(updates);
    if (later && exceptions)
      toast.warning(t('clients.planList.exceptionsNotMoved', { days: exceptions }));
    // These are still the old dates after the await, as they come from the render in which save
    // was called.
    const before = { from: startDate, to: endDate };
    // Fields that the change doesn't mention keep their old value. One that it does mention wins,
    // even if it is null.
    const { start_date, end_date } = { start_date: startDate, end_date: endDate, ...updates };
    const after = { from: dateOnly(start_date), to: dateOnly(end_date) };
    // Stays undefined while the workouts aren't loaded, and then there is no count and no warning.
    const dates = workouts?.items.flatMap((row) => [...parseSpecificDates(row.specific_dates)]);
    // Counts days that are not yet past, were inside the old period and are outside the new one
    // after moving. With a period of 1 to 28 January and a start moved to the 8th, 25 January
    // becomes 1 February and counts, while 15 January becomes the 22nd and doesn't. A day that was
    // outside before is not blamed on this change.
    const count = dates?.filter(
      (day) => today <= day && coversDay(before, day) && !coversDay(after, addDays(day, later)),
    ).length;
    if (count) toast.warning(t('workouts.plans.outsidePeriod', { count }));
  }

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
            disabled={change.isPending}
            onClick={publication.toggle}
          >
            {t(`workouts.plans.publication.${publishedAt ? 'hide' : 'publish'}`)}
          </Button>
        )
      }
      summary={<WorkoutPlanSummary planId={id} anchorDay={listStartDate} lastDay={endDate} />}
      settings={<TrainingActivitySettings userId={clientId} />}
      notice={
        publication.error && (
          <p role="alert" className="text-2xs text-danger-ink">
            {publication.error}
          </p>
        )
      }
      editor={<WorkoutTemplateEditorPage params={{ templateId: id, mode: 'plan' }} />}
      onSave={save}
      onDelete={() => deletion.mutateAsync(id)}
    />
  );
}
