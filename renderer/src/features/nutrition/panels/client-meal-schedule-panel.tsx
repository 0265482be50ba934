/*
 * Shows a client's scheduled meals grouped by day, with what the client logged and any exception
 * that skips or replaces a day. Schedules, completions and overrides are read separately and
 * joined while rendering: scheduleDays groups the meals, and each day then looks up its own
 * override and completions. Changes that would close an open day editor go through a shared draft
 * guard. Days are reckoned in the client's time zone, not the trainer's.
 */
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, Spinner } from '@/components/ui';
import { Segments } from '@/components/ui/segments';
import { WithWorkspaceContract } from '@/components/with-workspace-contract';
import type { PanelProps } from '@/features/contribution';
import { DayOverridePanel } from '@/features/day-overrides/components/day-override-panel';
import { FeatureOverrideToolbar } from '@/features/day-overrides/components/feature-override-toolbar';
import { useDayOverrides } from '@/features/day-overrides/hooks/use-day-overrides';
import { useDraftGuard } from '@/features/day-overrides/hooks/use-draft-guard';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { cn } from '@/lib/cn';
import { combineReads } from '@/lib/query/read-state';
import { nutritionReplacePicker } from '../components/plans/nutrition-replace-picker';
import { RowAction } from '../components/row-action';
import { CreateMealScheduleDialog } from '../components/schedules/create-meal-schedule-dialog';
import { MealScheduleRow } from '../components/schedules/meal-schedule-row';
import { ScheduleDayHeading } from '../components/schedules/schedule-day-heading';
import {
  useClientMealSchedules,
  useDeleteMealSchedule,
  useMealScheduleCompletions,
} from '../hooks/use-meal-schedules';
import {
  completionKey,
  SCHEDULE_FILTERS,
  type ScheduleFilter,
  scheduleDays,
} from '../lib/meal-schedules';

/**
 * The panel needs a contract id for its exceptions and new meals, so it is rendered only from
 * within the contract wrapper, which supplies one.
 */
export function ClientMealSchedulePanelWrapper({ clientId }: PanelProps) {
  return (
    <WithWorkspaceContract clientId={clientId}>
      {({ id }) => <ClientMealSchedulePanel userId={clientId} contractId={id} />}
    </WithWorkspaceContract>
  );
}

function ClientMealSchedulePanel({ userId, contractId }: { userId: string; contractId: string }) {
  const { t } = useTranslation();
  // Decides what is upcoming or past and is also handed to the create dialog, so both agree on the
  // day.
  const { today } = useClientDay(userId);
  const { canCreate, canDelete } = useTablePermission('meal_schedules');
  const schedules = useClientMealSchedules(userId);
  const completions = useMealScheduleCompletions(userId);
  const overrides = useDayOverrides({ userId });
  // Folds the three reads into one loading flag, one error and one retry. The empty message waits
  // for all of them, so it can't appear while a read is pending or has failed.
  const { isLoading, error, refetch } = combineReads(schedules, completions, overrides);
  const deletion = useDeleteMealSchedule();
  // The guard works through three parts that belong together: leave wraps a change of filter or
  // day, control is given to the open editor, and dialog has to be rendered below. Without the
  // dialog, a question about an unsaved draft would have no place to appear.
  const guard = useDraftGuard();
  const [filter, setFilter] = useState<ScheduleFilter>('upcoming');
  // Holds one day, so at most one exception editor is open at a time.
  const [editedDay, setEditedDay] = useState<string | null>(null);
  const [isCreating, setCreating] = useState(false);
  // Regroups when the items, the client's day or the filter change, but not when a dialog or
  // editor opens.
  const days = useMemo(
    () => scheduleDays(schedules.items, today, filter),
    [schedules.items, today, filter],
  );

  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center justify-between">
        <Segments<ScheduleFilter>
          aria-label={t('nutrition.mealSchedule.filterLabel')}
          options={SCHEDULE_FILTERS.map((value) => ({
            value,
            label: t(`nutrition.mealSchedule.filter.${value}`),
          }))}
          value={filter}
          onChange={(next) => guard.leave(() => setFilter(next))}
        />
        {canCreate && (
          <RowAction icon="plus" variant="secondary" onClick={() => setCreating(true)}>
            {t('nutrition.mealSchedule.create')}
          </RowAction>
        )}
      </div>
      <FeatureOverrideToolbar
        feature="nutrition"
        clientContractId={contractId}
        replacePicker={nutritionReplacePicker(userId)}
      />
      {isLoading && <Spinner size="sm" />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!isLoading && !error && days.length === 0 && (
        <EmptyState icon="clock" title={t('nutrition.mealSchedule.empty')} />
      )}
      {days.map(({ day, meals }) => {
        // Undefined can mean "no exception" as well as "not read yet". The editor therefore also
        // gets readBlocked, which is true while the overrides are loading or have failed.
        const override = overrides.lookup('nutrition', day);
        // Toggling the open day closes it, toggling another day moves the editor there.
        const isEdited = day === editedDay;
        // A skipped day stays listed and is merely dimmed. Completions are keyed by meal and day,
        // because a recurring meal appears under several days with the same id; the id alone would
        // show one day's log on all of them. Without the permission to delete, the rows get no
        // delete handler.
        return (
          <section key={day}>
            <ScheduleDayHeading
              day={day}
              today={today}
              count={meals.length}
              override={override}
              isEdited={isEdited}
              onToggle={() => guard.leave(() => setEditedDay(isEdited ? null : day))}
            />
            {isEdited && (
              <DayOverridePanel
                date={day}
                feature="nutrition"
                clientContractId={contractId}
                replacePicker={nutritionReplacePicker(userId)}
                existingOverrideId={override?.id}
                initial={override}
                readBlocked={overrides.isLoading || overrides.error !== null}
                draftControlRef={guard.control}
                onClose={() => setEditedDay(null)}
              />
            )}
            <ul className={cn(override?.mode === 'skip' && 'opacity-60')}>
              {meals.map(({ item, anchorDay }) => (
                <MealScheduleRow
                  key={item.id}
                  item={item}
                  anchorDay={anchorDay}
                  completion={completions.completionByKey.get(completionKey(item.id, day))}
                  onDelete={canDelete ? (id) => deletion.mutateAsync(id) : undefined}
                />
              ))}
            </ul>
          </section>
        );
      })}
      {guard.dialog}
      {isCreating && (
        <CreateMealScheduleDialog
          userId={userId}
          contractId={contractId}
          today={today}
          onClose={() => setCreating(false)}
        />
      )}
    </div>
  );
}
