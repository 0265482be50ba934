import type { ExerciseFilter } from '@shared/exercises/filter';
import type { ExerciseListItem } from '@shared/exercises/list-item';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { showPickerHeadSections } from '@shared/exercises/picker';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRowKeys } from '@/hooks/use-row-keys';
import { bestExerciseBand, bridgeActivityForQuery } from '../lib/activity-search';
import type { ExercisePickerResult } from '../lib/picker-result';
import { useExerciseCatalogPage } from './use-exercise-catalog';
import { useExerciseFilters } from './use-exercise-filters';
import { useExerciseSearchReport } from './use-exercise-search-report';
import { useExerciseAlternatives, useRecentExercises } from './use-picker-suggestions';

export interface ExercisePickerOptions {
  /** The host unmounts the picker at once. */
  onSelect: (pick: ExercisePickerResult) => void;
  /** Without it no activity is offered. */
  onSelectActivity?: ((activityKey: string) => void) | undefined;
  /** The picker then offers alternatives, and opens on this exercise's muscle group and gear. */
  replaceExerciseId?: string | undefined;
  /** Whose figure is drawn and whose recent exercises are offered. */
  clientUserId?: string | undefined;
}

/** What the picker offers and what picking a row does. It opens with the filter `baseline`. */
export function useExercisePicker(
  { onSelect, onSelectActivity, replaceExerciseId, clientUserId }: ExercisePickerOptions,
  baseline: ExerciseFilter,
) {
  const { t, i18n } = useTranslation();
  const filters = useExerciseFilters(baseline);
  const { search } = filters.filter;
  const page = useExerciseCatalogPage(filters.filter);
  const reportOpened = useExerciseSearchReport('picker', search, page);
  const alternatives = useExerciseAlternatives(replaceExerciseId);
  const recent = useRecentExercises(clientUserId, replaceExerciseId);
  const [markedId, setMarkedId] = useState<string>();

  const pick = (exercise: ExerciseListItem) => {
    reportOpened(exercise.id);
    onSelect({
      exerciseId: exercise.id,
      exerciseName: exerciseDisplayName(exercise, i18n.language),
      isCustom: false,
      ownerUserId: exercise.ownerUserId,
    });
  };

  const showsHead =
    page.paging.pageIndex === 0 && showPickerHeadSections(search, filters.filter, baseline);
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
  const { rowProps: keysOf, listProps } = useRowKeys(
    rows.map(({ id }) => id),
    markedId,
    search.trim() ? () => rows[0] && pick(rows[0]) : undefined,
  );
  const activity =
    onSelectActivity && bridgeActivityForQuery(search, bestExerciseBand(page.exercises, search));

  return {
    filters,
    page,
    sections,
    /** A row that a search has taken off the screen must not be what the button adds. */
    marked: rows.find(({ id }) => id === markedId),
    pick,
    activity: activity && { ...activity, onSelect: onSelectActivity },
    listProps,
    rowProps: {
      selectedId: markedId,
      keysOf,
      onClick: ({ id }: ExerciseListItem) => setMarkedId(id),
      onDoubleClick: pick,
      picturesOf: (id: string) => ({
        entityMediaUrl: page.media[id],
        equipmentImageUrl: page.equipmentImages[id],
      }),
    },
  };
}
