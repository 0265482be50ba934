/*
 * Shows all filter dimensions in a popover beside the caller's button, under a sticky header with
 * the number of results and a reset. The body follows the shared list of dimensions: muscles get
 * their own surface, which opens as a map, and the others go to FilterControl. Changes go straight
 * to the setters in filters, so there is nothing to confirm before closing.
 */
import type { FilterableExercise } from '@shared/exercises/filter';
import { EXERCISE_FILTER_DIMENSIONS } from '@shared/exercises/filter-options';
import type { MuscleFilterOptions } from '@shared/exercises/muscle-selection';
import { type PanelCounts, panelCounts } from '@shared/exercises/panel-counts';
import { languageOf } from '@shared/text/language';
import type { RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { PopoverCard } from '@/components/ui/popover-card';
import { useAuthStore } from '@/stores/auth-store';
import type { UseExerciseFiltersResult } from '../../hooks/use-exercise-filters';
import type { MuscleMapFigure } from '../../lib/body-geometry';
import { MuscleFilterSurface } from '../muscles/muscle-filter-surface';
import { FilterControl } from './filter-control';

export interface FilterSurfaceProps {
  filters: UseExerciseFiltersResult;
  muscleOptions: MuscleFilterOptions;
  /**
   * Ready counts win over countBasis. With neither of them, the options are counted over an empty
   * list.
   */
  counts?: PanelCounts;
  /** Counted here when there are no `counts`. */
  countBasis?: readonly FilterableExercise[];
  /**
   * Comes from the caller and appears in the header; it is not derived from the counts of the
   * options.
   */
  resultCount: number;
  figure: MuscleMapFigure;
}

interface ExerciseFilterPanelProps extends FilterSurfaceProps {
  anchorRef: RefObject<HTMLElement | null>;
  onClose: () => void;
}

/**
 * Taken from the shared list, so a dimension added there fails to compile here until active counts
 * it.
 */
type Dimension = (typeof EXERCISE_FILTER_DIMENSIONS)[number]['key'];

export function ExerciseFilterPanel({
  anchorRef,
  onClose,
  filters,
  muscleOptions,
  counts: given,
  countBasis = [],
  resultCount,
  figure,
}: ExerciseFilterPanelProps) {
  const { t, i18n } = useTranslation();
  const language = languageOf(i18n.language);
  const { userId, companyId } = useAuthStore();

  const { muscleSelection, gear, movement, source } = filters.filter;
  // Without ready counts this runs on each render, so the numbers follow the filter as it changes.
  // The viewer's ids are passed as null when nobody is signed in or there is no company.
  const counts =
    given ??
    panelCounts(countBasis, filters.filter, {
      viewerUserId: userId ?? null,
      viewerCompanyId: companyId ?? null,
    });
  // How many choices are set in each dimension, shown beside its heading unless it is 0. A muscle
  // group with two single muscles counts as 3, and the source counts as 1 unless it is 'all'.
  const active: Record<Dimension, number> = {
    muscles: muscleSelection.muscleIds.length + (muscleSelection.group ? 1 : 0),
    gear: gear.length,
    movement: movement.length,
    source: source === 'all' ? 0 : 1,
  };

  return (
    <PopoverCard
      anchorRef={anchorRef}
      onClose={onClose}
      aria-label={t('workouts.filter.label')}
      className="w-96 [--body-ground:var(--color-floating)]"
    >
      <header className="sticky top-0 z-sticky flex h-9 items-center justify-between border-hairline border-b bg-floating pr-2 pl-4">
        <h2 aria-live="polite" className="figures font-semibold">
          {t('workouts.filter.resultCount', { count: resultCount })}
        </h2>
        <Button
          type="button"
          variant="ghost"
          size="sm"
          disabled={!filters.hasFilters}
          onClick={filters.clearFilters}
        >
          {t('workouts.filter.reset')}
        </Button>
      </header>
      <div className="flex flex-col gap-3 px-4 pt-2 pb-4">
        {EXERCISE_FILTER_DIMENSIONS.map(({ key, [language]: title }) => {
          // Built ahead of the branch because the muscle surface takes its heading as a prop,
          // while the other sections place it above their control.
          const heading = (
            <h3 key={key} className="font-semibold">
              {title}{' '}
              {active[key] > 0 && (
                <span className="figures ml-1 font-normal text-2xs text-foreground-subtle">
                  {active[key]}
                </span>
              )}
            </h3>
          );
          // The comparison also narrows the key to the three dimensions that FilterControl
          // accepts.
          return key === 'muscles' ? (
            <MuscleFilterSurface
              key={key}
              heading={heading}
              options={muscleOptions}
              selection={muscleSelection}
              onChange={filters.setMuscleSelection}
              figure={figure}
              initiallyAsMap
              mapHeight={284}
            />
          ) : (
            <section key={key} className="flex flex-col gap-1">
              {heading}
              <FilterControl dimension={key} filters={filters} counts={counts} />
            </section>
          );
        })}
      </div>
    </PopoverCard>
  );
}
