/*
 * Shows the dialog in which an exercise is sought and marked, then added or swapped for another.
 * The outer component loads the exercise to be replaced and derives the starting filter from it;
 * Picker takes that baseline and gets its rows, filters, paging and marked exercise from
 * useExercisePicker. A choice leaves the dialog as a picked row, as a newly created exercise or as
 * an activity that fits the search.
 */
import { EMPTY_EXERCISE_FILTER, type ExerciseFilter } from '@shared/exercises/filter';
import { swapPreselection } from '@shared/exercises/picker';
import { languageOf } from '@shared/text/language';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useAuthStore } from '@/stores/auth-store';
import { useExerciseDetails } from '../../hooks/use-exercise-catalog';
import { type ExercisePickerOptions, useExercisePicker } from '../../hooks/use-exercise-picker';
import { useMuscleMapFigure } from '../../hooks/use-muscle-map-figure';
import { ExerciseFilterBar } from '../filter/exercise-filter-bar';
import { ActivityBridgeRow } from './activity-bridge-row';
import { PickerHeadSection } from './picker-head-section';
import { QuickCreate } from './quick-create';
import { SmartEmptyState } from './smart-empty-state';

export interface ExercisePickerModalProps extends ExercisePickerOptions {
  onCancel: () => void;
}

export function ExercisePickerModal(props: ExercisePickerModalProps) {
  // The hook runs for a plain addition too, since React doesn't allow skipping it. If no exercise
  // comes back, the baseline is the empty filter.
  const {
    exercises: [replaced],
    isLoading,
  } = useExerciseDetails([props.replaceExerciseId], true);
  // Waiting here gives Picker its complete baseline on the first render, instead of an empty
  // filter that changes later.
  if (isLoading) return null;
  return (
    <Picker
      {...props}
      baseline={{ ...EMPTY_EXERCISE_FILTER, ...(replaced && swapPreselection(replaced)) }}
    />
  );
}

function Picker({
  onCancel,
  baseline,
  ...options
}: ExercisePickerModalProps & { baseline: ExerciseFilter }) {
  // Besides t, i18n is needed because an activity carries its own labels by language.
  const { t, i18n } = useTranslation();
  const viewerId = useAuthStore((auth) => auth.userId);
  // The figure is the client's when the picker is opened for one, otherwise that of the signed-in
  // user.
  const figure = useMuscleMapFigure(options.clientUserId ?? viewerId);
  const picker = useExercisePicker(options, baseline);
  const { filters, page, marked, activity } = picker;
  const isSwap = Boolean(options.replaceExerciseId);
  // The key on the scrolling list holds page index and filter, so a change of either mounts the
  // list anew and it starts at the top. QuickCreate gets the search text only when the total is 0,
  // which means a search in vain can be created without typing it again.
  return (
    <Dialog
      open
      size="wide"
      onClose={onCancel}
      className="h-190"
      bodyClassName="flex min-h-0 flex-1 flex-col gap-2 px-4 py-2"
      title={t(isSwap ? 'workouts.picker.replaceTitle' : 'workouts.picker.title')}
      footer={
        <DialogButtons
          label={t(isSwap ? 'workouts.picker.replace' : 'workouts.picker.add')}
          disabled={!marked}
          onCancel={onCancel}
          onConfirm={() => marked && picker.pick(marked)}
        />
      }
    >
      {/* The rows of the former search stay until the next ones are there: no key leads to them. */}
      <div className="contents" {...(!page.paging.isFetching && picker.listProps)}>
        <ExerciseFilterBar
          autoFocus
          filters={filters}
          muscleOptions={page.muscleOptions}
          counts={page.counts}
          resultCount={page.total}
          figure={figure}
        />
        <div
          key={JSON.stringify([page.paging.pageIndex, filters.filter])}
          className="-mx-2 min-h-0 flex-1 overflow-y-auto"
        >
          {picker.sections.map(({ id, ...section }) => (
            <PickerHeadSection key={id} {...section} {...picker.rowProps} />
          ))}
          {page.isLoading && <LoadingState />}
          {page.error && <ErrorState error={page.error} onRetry={page.refetch} />}
          {!page.isLoading && !page.error && page.exercises.length === 0 && (
            <SmartEmptyState
              hints={page.hints}
              onPickHint={filters.setSearch}
              hasFilters={filters.hasFilters}
            />
          )}
        </div>
      </div>
      <PageNavigation paging={page.paging} />
      {activity && (
        <ActivityBridgeRow
          activityKey={activity.key}
          label={activity[languageOf(i18n.language)]}
          onSelect={activity.onSelect}
        />
      )}
      <div className="shrink-0">
        <QuickCreate
          sought={page.total === 0 ? filters.filter.search : ''}
          onSelect={options.onSelect}
        />
      </div>
    </Dialog>
  );
}
