/*
 * Offers a muscle filter as chips, as a body map or as a list, with a switch between them. The
 * chips work directly on the caller's selection. For the map and the list it is turned into a set
 * of muscle ids, and each changed set is turned back before it goes to onChange. Since the caller
 * holds the selection and only the mode is local, switching views loses nothing.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Segments } from '@/components/ui/segments';
import { cn } from '@/lib/cn';
import type { MuscleMapFigure } from '../../lib/body-geometry';
import {
  availableMuscles,
  MUSCLE_MAP_PRESETS,
  type MuscleSet,
  mapSelectionFor,
  presetSelectionState,
  toExerciseFilterMuscleIds,
  togglePreset,
} from '../../lib/map-selection';
import { Chip, ChipRow } from '../chip';
import { MuscleGroupFilter, type MuscleGroupFilterProps } from './muscle-group-filter';
import { MuscleMap } from './muscle-map';
import { MuscleMapList } from './muscle-map-list';

/**
 * The order here is the order of the switch, and each value also completes a translation key.
 */
const MODES = ['chips', 'map', 'list'] as const;
export type MuscleSurfaceMode = (typeof MODES)[number];

interface MuscleFilterSurfaceProps extends MuscleGroupFilterProps {
  figure: MuscleMapFigure;
  /** Left of the mode switch. */
  heading?: ReactNode;
  initiallyAsMap?: boolean;
  mapHeight?: number;
}

/** One selection in three views, and the only place that converts it to and from the map's set. */
export function MuscleFilterSurface({
  figure,
  heading,
  initiallyAsMap,
  mapHeight,
  className,
  ...chips
}: MuscleFilterSurfaceProps) {
  const { t } = useTranslation();
  const { options, selection, onChange } = chips;
  // Read on the first render only; a later change of initiallyAsMap doesn't move the user to
  // another view.
  const [mode, setMode] = useState<MuscleSurfaceMode>(initiallyAsMap ? 'map' : 'chips');
  // Keeps its identity while the options stay the same, which lets the list view reuse the groups
  // that it memoizes on this value.
  const available = useMemo(() => availableMuscles(options), [options]);
  // A selection may name a group without listing any muscles. The ids of the unknown group stand
  // in the options, so they are passed along.
  const selected = mapSelectionFor(
    selection,
    options.unknown.map(({ id }) => id),
  );
  const choose = (next: MuscleSet) => onChange(toExerciseFilterMuscleIds(next));
  // Map and list take the same props, so one object serves both, and they can't differ in what is
  // chosen or available.
  const choice = { selected, available, onChange: choose };
  // Presets appear with the map only. Their state and their toggling are worked out from the same
  // set and availability as the map, so a preset chip and the regions below it change together.
  return (
    <div className={cn('flex flex-col gap-2', className)}>
      <div className="flex items-center justify-between gap-2">
        {heading}
        <Segments
          aria-label={t('common.view')}
          value={mode}
          onChange={setMode}
          className="text-2xs *:h-6"
          options={MODES.map((value) => ({ value, label: t(`workouts.muscleMap.mode.${value}`) }))}
        />
      </div>
      {mode === 'chips' && <MuscleGroupFilter {...chips} />}
      {mode === 'list' && <MuscleMapList {...choice} />}
      {mode === 'map' && (
        <>
          <ChipRow label={t('workouts.muscleMap.presets.label')}>
            {MUSCLE_MAP_PRESETS.map((preset) => (
              <Chip
                key={preset.key}
                state={presetSelectionState(preset, selected, available)}
                onClick={() => choose(togglePreset(selected, preset, available))}
              >
                {t(`workouts.muscleMap.presets.${preset.key}`)}
              </Chip>
            ))}
          </ChipRow>
          <MuscleMap {...choice} figure={figure} height={mapHeight} />
        </>
      )}
    </div>
  );
}
