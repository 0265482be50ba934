/*
 * Combines the search field, the muscle groups, a button for the filter panel and a row of
 * removable chips over one filter state that the caller owns. The controls write through the
 * setters in filters, and the chips are derived from the resulting filter on each render. Whether
 * the panel is open is the one thing stored here. The panel receives the same props as the bar, so
 * both show the same filter.
 */
import { EMPTY_EXERCISE_FILTER, type ExerciseFilter } from '@shared/exercises/filter';
import { activeFilterChips } from '@shared/exercises/filter-chips';
import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, SearchInput, UIcon } from '@/components/ui';
import { CountBadge } from '@/components/ui/count-badge';
import { cn } from '@/lib/cn';
import { ChipRow, RemovableChip } from '../chip';
import { MuscleGroupFilter } from '../muscles/muscle-group-filter';
import { ExerciseFilterPanel, type FilterSurfaceProps } from './exercise-filter-panel';

interface ExerciseFilterBarProps extends FilterSurfaceProps {
  searchPlaceholder?: string;
  autoFocus?: boolean;
  /** At the right end of the search row; it never shrinks. */
  trailing?: ReactNode;
}

/** The one filter surface of every exercise list. Every change applies at once. */
export function ExerciseFilterBar({
  searchPlaceholder,
  autoFocus = false,
  trailing,
  ...surface
}: ExerciseFilterBarProps) {
  const { t, i18n } = useTranslation();
  // The rest of the props stays together as surface because the panel takes it whole; only these
  // two are needed here.
  const { filters, muscleOptions } = surface;
  // Serves twice: the panel is anchored to this button, and the focus returns to it after a chip
  // is removed.
  const buttonRef = useRef<HTMLButtonElement>(null);
  const [isOpen, setIsOpen] = useState(false);
  const chips = activeFilterChips(filters.filter, i18n.language);
  /** A removed chip takes the focus with it, so the filter's button gets it. */
  const apply = (filter: ExerciseFilter) => {
    // This takes a complete filter, not a patch. Each chip brings the filter that remains without
    // it, and the reset button passes the shared empty one.
    filters.setFilter(filter);
    buttonRef.current?.focus();
  };
  return (
    <div className="flex flex-col gap-3">
      <div className="flex items-center gap-2">
        <SearchInput
          value={filters.filter.search}
          onChange={filters.setSearch}
          placeholder={searchPlaceholder ?? t('workouts.filter.searchPlaceholder')}
          autoFocus={autoFocus}
          className="min-w-0 flex-1"
        />
        <Button
          ref={buttonRef}
          type="button"
          variant="secondary"
          aria-label={t('workouts.filter.openPanel')}
          aria-haspopup="dialog"
          aria-expanded={isOpen}
          onClick={() => setIsOpen(!isOpen)}
          className={cn((isOpen || chips.length > 0) && 'border-edge')}
        >
          <UIcon name="filter" />
          {t('workouts.filter.label')}
          <CountBadge count={filters.activeFilterCount} />
        </Button>
        {trailing && (
          <div className="flex shrink-0 items-center gap-2 whitespace-nowrap">{trailing}</div>
        )}
      </div>
      <MuscleGroupFilter
        options={muscleOptions}
        selection={filters.filter.muscleSelection}
        onChange={filters.setMuscleSelection}
      />
      {chips.length > 0 && (
        <ChipRow className="border-hairline border-t pt-3">
          {chips.map(({ key, label: given, labelKey, next }) => {
            // A chip with a labelKey is translated here; otherwise its ready label is used. The
            // same text appears on the chip and in its title.
            const label = labelKey ? t(labelKey) : given;
            return (
              <RemovableChip
                key={key}
                title={t('workouts.filter.removeChip', { label })}
                onClick={() => apply(next)}
              >
                {label}
              </RemovableChip>
            );
          })}
          <Button
            type="button"
            variant="ghost"
            size="sm"
            className="h-6 text-2xs"
            onClick={() => apply(EMPTY_EXERCISE_FILTER)}
          >
            {t('workouts.filter.reset')}
          </Button>
        </ChipRow>
      )}
      {isOpen && (
        <ExerciseFilterPanel {...surface} anchorRef={buttonRef} onClose={() => setIsOpen(false)} />
      )}
    </div>
  );
}
