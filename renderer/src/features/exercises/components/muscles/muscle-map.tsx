/*
 * Lets the user choose muscles on a front and a back view of the body, and lists the chosen ones
 * underneath as removable chips. Both views share the caller's set: a tap toggles a whole region,
 * a chip removes one muscle, and either way the result goes to onChange. Only the choice of layer
 * is kept here.
 */
import { languageOf } from '@shared/text/language';
import { muscleName } from '@shared/training/muscle-names';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { MUSCLE_MAP_VIEWS, type MuscleMapFigure } from '../../lib/body-geometry';
import {
  type MuscleAvailability,
  type MuscleSet,
  selectedIdsWithoutRegion,
  toggleMuscle,
  toggleRegion,
} from '../../lib/map-selection';
import { Chip, ChipRow, RemovableChip } from '../chip';
import { BodyView } from './body-view';

/**
 * Also the props of the list view, so one object can feed both.
 */
export interface MuscleChoiceProps {
  selected: MuscleSet;
  /**
   * Receives the complete next set, not just the change.
   */
  onChange: (next: MuscleSet) => void;
  available?: MuscleAvailability;
  className?: string;
}

interface MuscleMapProps extends MuscleChoiceProps {
  figure: MuscleMapFigure;
  height?: number | undefined;
}

export function MuscleMap({
  selected,
  onChange,
  figure,
  available = null,
  height = 340,
  className,
}: MuscleMapProps) {
  const { t, i18n } = useTranslation();
  // Applies to both views at once. Switching layers leaves the selection alone, so muscles chosen
  // on the other layer remain in the chips below.
  const [isDeep, setIsDeep] = useState(false);
  // Chosen ids that no region covers can't be seen or tapped on the drawing. They are named in a
  // warning line, and the chips, which run over the whole set, still allow removing them.
  const offMap = selectedIdsWithoutRegion(selected);
  // The chips are sorted by id rather than by displayed name, so their order doesn't depend on the
  // language or on the sequence of taps. With nothing chosen, a hint takes their place.
  return (
    <div className={cn('flex flex-col items-center gap-2', className)}>
      <div className="flex flex-wrap justify-center gap-4">
        {MUSCLE_MAP_VIEWS.map((view) => (
          <BodyView
            key={view}
            view={view}
            figure={figure}
            layer={isDeep ? 'deep' : 'superficial'}
            selected={selected}
            available={available}
            german={languageOf(i18n.language) === 'de'}
            height={height}
            caption={t(`workouts.anatomy.${view}`)}
            onToggleRegion={(key) => onChange(toggleRegion(selected, key, available))}
          />
        ))}
      </div>
      <Chip state={isDeep} onClick={() => setIsDeep(!isDeep)}>
        {t('workouts.muscleMap.deepToggle')}
      </Chip>
      {selected.size === 0 ? (
        <p className="flex h-6 items-center text-2xs text-foreground-subtle">
          {t('workouts.muscleMap.clickHint')}
        </p>
      ) : (
        <ChipRow label={t('workouts.muscleMap.selection')} className="self-stretch">
          {[...selected].sort().map((id) => (
            <RemovableChip key={id} onClick={() => onChange(toggleMuscle(selected, id))}>
              {muscleName(id, i18n.language)}
            </RemovableChip>
          ))}
        </ChipRow>
      )}
      {offMap.length > 0 && (
        <p className="self-stretch text-2xs text-warning-ink">
          {t('workouts.muscleMap.offMap')}: {offMap.join(', ')}
        </p>
      )}
    </div>
  );
}
