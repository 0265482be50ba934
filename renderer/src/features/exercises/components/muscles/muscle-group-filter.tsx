/*
 * Filters by muscle group and, within it, by single muscles. The component holds no state: each
 * click builds a complete selection for onChange, and the rows are drawn from what the caller
 * passes back. A group with an empty list of muscles stands for the whole group, which is what the
 * 'all' chip shows and restores.
 */
import {
  EMPTY_MUSCLE_SELECTION,
  type MuscleFilterOptions,
  type MuscleFilterSelection,
} from '@shared/exercises/muscle-selection';
import { muscleName } from '@shared/training/muscle-names';
import { muscleGroupLabel, UNKNOWN_MUSCLE_GROUP } from '@shared/training/muscle-taxonomy';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { toggled } from '@/lib/toggled';
import { Chip, ChipRow } from '../chip';

export interface MuscleGroupFilterProps {
  options: MuscleFilterOptions;
  selection: MuscleFilterSelection;
  onChange: (selection: MuscleFilterSelection) => void;
  label?: string | undefined;
  className?: string;
}

/** A row of muscle groups and, under the chosen one, a row of its muscles. */
export const MuscleGroupFilter = memo(function MuscleGroupFilter({
  options,
  selection: { group, muscleIds },
  onChange,
  label,
  className,
}: MuscleGroupFilterProps) {
  const { t, i18n } = useTranslation();
  // With nothing to offer, the whole filter disappears instead of leaving an empty row.
  if (options.groups.length === 0 && options.unknown.length === 0) return null;

  const groupChip = (key: string) => ({
    large: true,
    state: key === group,
    // Muscle ids belong to their group, so they are dropped on a change. From 'legs' with two
    // muscles, a click on 'arms' gives 'arms' with none, and a second click on 'arms' clears the
    // filter.
    onClick: () => onChange(key === group ? EMPTY_MUSCLE_SELECTION : { group: key, muscleIds: [] }),
  });
  // Unknown muscles are kept apart from the groups, so they need their own branch. With no group
  // chosen, or one that the options no longer hold, this is empty and the second row is left out.
  const offered =
    group === UNKNOWN_MUSCLE_GROUP
      ? options.unknown
      : (options.groups.find((option) => option.group.key === group)?.muscles ?? []);
  // Sorted by the name in the current language, not by id. The map makes a new array first, so the
  // sort leaves the caller's options untouched.
  const muscles = offered
    .map(({ id, count }) => ({ id, count, name: muscleName(id, i18n.language) }))
    .sort((a, b) => a.name.localeCompare(b.name));
  // Switching off the last chosen muscle leaves an empty list, so the filter widens to the whole
  // group instead of matching nothing. The raw id stays readable as the title of each muscle chip.
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <ChipRow label={label}>
        {options.groups.map(({ group: { key }, count }) => (
          <Chip key={key} {...groupChip(key)} count={count}>
            {muscleGroupLabel(key, i18n.language)}
          </Chip>
        ))}
        {options.unknown.length > 0 && (
          <Chip
            {...groupChip(UNKNOWN_MUSCLE_GROUP)}
            count={options.unknown.length}
            title={t('workouts.muscleFilter.unknownGroupHint')}
          >
            {t('workouts.muscleFilter.unknownGroup')}
          </Chip>
        )}
      </ChipRow>
      {muscles.length > 0 && (
        <ChipRow>
          <Chip state={muscleIds.length === 0} onClick={() => onChange({ group, muscleIds: [] })}>
            {t('workouts.muscleFilter.all')}
          </Chip>
          {muscles.map(({ id, name, count }) => (
            <Chip
              key={id}
              state={muscleIds.includes(id)}
              count={count}
              title={id}
              onClick={() => onChange({ group, muscleIds: toggled(muscleIds, id) })}
            >
              {name}
            </Chip>
          ))}
        </ChipRow>
      )}
    </div>
  );
});
