/*
 * Lists the map's regions by muscle group, each with a checkbox and, where it has several muscles,
 * a chip for each. The set of muscle ids comes from the caller, and the state of every checkbox is
 * derived from it, so a chip click also updates the box above it. Both kinds of click hand a new
 * set to onChange.
 */
import { languageOf } from '@shared/text/language';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { Checkbox } from '@/components/ui/checkbox';
import { cn } from '@/lib/cn';
import {
  buildMuscleMapList,
  regionSelectionState,
  toggleMuscle,
  toggleRegion,
} from '../../lib/map-selection';
import { Chip, ChipRow } from '../chip';
import type { MuscleChoiceProps } from './muscle-map';

/** The body map as a plain list, for keyboards and screen readers. */
export function MuscleMapList({
  selected,
  onChange,
  available = null,
  className,
}: MuscleChoiceProps) {
  const { t, i18n } = useTranslation();
  // Reduces the locale to a key under which groups and regions carry their names.
  const language = languageOf(i18n.language);
  // Depends on language and availability but not on the selection, so ticking a box doesn't
  // rebuild the list.
  const groups = useMemo(() => buildMuscleMapList(language, available), [language, available]);
  return (
    <div className={cn('relative flex max-h-105 flex-col gap-3 overflow-y-auto', className)}>
      {groups.map(({ group, regions }) => (
        <fieldset key={group.key}>
          <legend className="font-medium">{group[language]}</legend>
          {regions.map(({ region, muscles }) => {
            // One of three outcomes: 'all' ticks the box, 'partial' shows it as indeterminate, and
            // anything else leaves it empty.
            const state = regionSelectionState(region, selected);
            // A region with a single muscle gets no chips, since they would only repeat its
            // checkbox. The layer is written beside the name, because a list can't show depth as
            // the drawing does.
            return (
              <div key={region.key}>
                <div className="flex h-7 items-center justify-between gap-2 pr-2">
                  <Checkbox
                    label={region[language]}
                    checked={state === 'all'}
                    indeterminate={state === 'partial'}
                    onChange={() => onChange(toggleRegion(selected, region.key, available))}
                  />
                  <span className="text-2xs text-foreground-subtle">
                    {t(`workouts.muscleMap.${region.layer}`)}
                  </span>
                </div>
                {muscles.length > 1 && (
                  <ChipRow className="mb-1 ml-6">
                    {muscles.map(({ id, label }) => (
                      <Chip
                        key={id}
                        state={selected.has(id)}
                        onClick={() => onChange(toggleMuscle(selected, id))}
                      >
                        {label}
                      </Chip>
                    ))}
                  </ChipRow>
                )}
              </div>
            );
          })}
        </fieldset>
      ))}
    </div>
  );
}
