/*
 * Renders the control for one filter dimension other than muscles. Gear and movement become chips,
 * of which several can be on, while the source becomes segments with a single choice. The shared
 * helpers decide which options are listed from the counts, the current selection and the language.
 */
import {
  type FilterOption,
  visibleGearOptions,
  visibleMovementOptions,
  visibleSourceOptions,
} from '@shared/exercises/filter-options';
import type { PanelCounts } from '@shared/exercises/panel-counts';
import { languageOf } from '@shared/text/language';
import { useTranslation } from 'react-i18next';
import { Segments } from '@/components/ui/segments';
import type { UseExerciseFiltersResult } from '../../hooks/use-exercise-filters';
import { ExerciseFilterChips } from './exercise-filter-chips';

interface FilterControlProps {
  dimension: 'gear' | 'movement' | 'source';
  filters: UseExerciseFiltersResult;
  counts: PanelCounts;
}

/**
 * Renames key to value, which the chips expect, and passes the other properties through: a key 'a'
 * with count 2 becomes a value 'a' with count 2.
 */
const asChips = (options: readonly FilterOption[]) =>
  options.map(({ key, ...option }) => ({ value: key, ...option }));

export function FilterControl({ dimension, filters, counts }: FilterControlProps) {
  const { t, i18n } = useTranslation();
  const language = languageOf(i18n.language);
  const { gear, movement, source } = filters.filter;
  if (dimension === 'gear')
    return (
      <ExerciseFilterChips
        options={asChips(visibleGearOptions(counts.gear, gear, language))}
        selected={gear}
        onToggle={filters.toggleGear}
      />
    );
  if (dimension === 'movement')
    return (
      <ExerciseFilterChips
        options={asChips(visibleMovementOptions(counts.movement, movement, language))}
        selected={movement}
        onToggle={filters.toggleMovement}
      />
    );
  // Only the source is left at this point. Its count is written into the label, so a label “Own”
  // with 4 exercises reads “Own 4”.
  return (
    <Segments
      aria-label={t('workouts.filter.source')}
      value={source}
      onChange={filters.setSource}
      className="justify-between whitespace-nowrap text-2xs *:h-6 *:px-1.5"
      options={visibleSourceOptions(counts.source, source, language, counts.sourceTotal).map(
        ({ key, label, count }) => ({ value: key, label: `${label} ${count}` }),
      )}
    />
  );
}
