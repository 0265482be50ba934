import { EMPTY_EXERCISE_FILTER, type ExerciseFilter } from '@shared/exercises/filter';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { showPickerHeadSections, swapPreselection } from '@shared/exercises/picker';
import { languageOf } from '@shared/text/language';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { PageNavigation } from '@/components/ui/page-navigation';
import { useRowKeys } from '@/hooks/use-row-keys';
import { useAuthStore } from '@/stores/auth-store';
import { useExerciseCatalogPage, useExerciseDetails } from '../../hooks/use-exercise-catalog';
import { useExerciseFilters } from '../../hooks/use-exercise-filters';
import { useExerciseSearchReport } from '../../hooks/use-exercise-search-report';
import { useMuscleMapFigure } from '../../hooks/use-muscle-map-figure';
import { useExerciseAlternatives, useRecentExercises } from '../../hooks/use-picker-suggestions';
import { bestExerciseBand, bridgeActivityForQuery } from '../../lib/activity-search';
import type { ExercisePickerResult } from '../../lib/picker-result';
import { ExerciseFilterBar } from '../filter/exercise-filter-bar';
import { ActivityBridgeRow } from './activity-bridge-row';
import { PickerHeadSection } from './picker-head-section';
import { QuickCreate } from './quick-create';
import { SmartEmptyState } from './smart-empty-state';

export interface ExercisePickerModalProps {
  /** Called once. The host then unmounts the picker. */
  onSelect: (pick: ExercisePickerResult) => void;
  onCancel: () => void;
  /** Without it no activity is offered. */
  onSelectActivity?: ((activityKey: string) => void) | undefined;
  /** The picker then offers alternatives, and opens on this exercise's muscle group and gear. */
  replaceExerciseId?: string | undefined;
  /** Whose figure is drawn and whose recent exercises are offered. */
  clientUserId?: string | undefined;
}

/** Wraps the ways to end a dialog, of which only the first one counts. */
function useSingleEnd() {
  const ended = useRef(false);
  return {
    hasEnded: () => ended.current,
    once:
      <Pick,>(end: (pick: Pick) => void) =>
      (pick: Pick) => {
        if (ended.current) return;
        ended.current = true;
        end(pick);
      },
  };
}

export function ExercisePickerModal(props: ExercisePickerModalProps) {
  const {
    exercises: [replaced],
    isLoading,
  } = useExerciseDetails([props.replaceExerciseId]);
  if (isLoading) return null;
  return (
    <Picker
      {...props}
      baseline={{ ...EMPTY_EXERCISE_FILTER, ...(replaced && swapPreselection(replaced)) }}
    />
  );
}

function Picker({
  onSelect,
  onCancel,
  onSelectActivity,
  replaceExerciseId,
  clientUserId,
  baseline,
}: ExercisePickerModalProps & { baseline: ExerciseFilter }) {
  const { t, i18n } = useTranslation();
  const viewerId = useAuthStore((auth) => auth.userId);
  const figure = useMuscleMapFigure(clientUserId ?? viewerId);
  const filters = useExerciseFilters(baseline);
  const { search } = filters.filter;
  const page = useExerciseCatalogPage(filters.filter);
  const reportOpened = useExerciseSearchReport('picker', search, page);
  const alternatives = useExerciseAlternatives(replaceExerciseId);
  const recent = useRecentExercises(clientUserId, replaceExerciseId);
  const [markedId, setMarkedId] = useState<string>();

  const { hasEnded, once } = useSingleEnd();
  const select = once(onSelect);
  const pick = (exercise: ExerciseListItem) => {
    if (!hasEnded()) reportOpened(exercise.id);
    select({
      exerciseId: exercise.id,
      exerciseName: exerciseDisplayName(exercise, i18n.language),
      isCustom: false,
      ownerUserId: exercise.ownerUserId,
    });
  };

  const { pageIndex } = page.paging;
  const showsHead = pageIndex === 0 && showPickerHeadSections(search, filters.filter, baseline);
  const sections = [
    ...(showsHead
      ? [
          { id: 'alternatives', title: t('workouts.picker.alternatives'), rows: alternatives },
          { id: 'recent', title: t('workouts.picker.recent'), rows: recent },
        ]
      : []),
    {
      id: 'found',
      title: t('workouts.filter.resultCount', { count: page.total }),
      rows: page.exercises,
    },
  ];
  const rows = sections.flatMap((section) => section.rows);
  // A row that a search has taken off the screen must not be what the button adds.
  const marked = rows.find(({ id }) => id === markedId);
  const { rowProps: keysOf, listProps } = useRowKeys(
    rows.map(({ id }) => id),
    markedId,
  );
  const activity =
    onSelectActivity && bridgeActivityForQuery(search, bestExerciseBand(page.exercises, search));
  const rowProps = {
    selectedId: markedId,
    keysOf,
    onClick: ({ id }: ExerciseListItem) => setMarkedId(id),
    onDoubleClick: pick,
    picturesOf: (id: string) => ({
      entityMediaUrl: page.media[id],
      equipmentImageUrl: page.equipmentImages[id],
    }),
  };

  return (
    <Dialog
      open
      size="wide"
      onClose={onCancel}
      className="h-190"
      bodyClassName="flex min-h-0 flex-1 flex-col gap-2 px-4 py-2"
      title={t(replaceExerciseId ? 'workouts.picker.replaceTitle' : 'workouts.picker.title')}
      footer={
        <DialogButtons
          label={t(replaceExerciseId ? 'workouts.picker.replace' : 'workouts.picker.add')}
          disabled={!marked}
          onCancel={onCancel}
          onConfirm={() => marked && pick(marked)}
        />
      }
    >
      {/* The rows of the former search stay until the next ones are there: no key leads to them. */}
      <div className="contents" {...(!page.paging.isFetching && listProps)}>
        <ExerciseFilterBar
          autoFocus
          filters={filters}
          muscleOptions={page.muscleOptions}
          counts={page.counts}
          resultCount={page.total}
          figure={figure}
        />
        <div
          key={JSON.stringify([pageIndex, filters.filter])}
          className="-mx-2 min-h-0 flex-1 overflow-y-auto"
        >
          {sections.map(({ id, ...section }) => (
            <PickerHeadSection key={id} {...section} {...rowProps} />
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
          onSelect={once(onSelectActivity)}
        />
      )}
      <div className="shrink-0">
        <QuickCreate onSelect={select} />
      </div>
    </Dialog>
  );
}
