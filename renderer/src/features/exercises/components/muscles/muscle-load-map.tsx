/*
 * Shows how a load spreads over the body, as two coloured figures beside a list of bars. The
 * figures read the intensity by region, the rows read the muscles, and muscles without a place on
 * the map are named below the list. Nothing is sorted here: the first muscle serves as the
 * yardstick for all bars, so the muscles are expected in descending order of load.
 */
import type { MuscleLoad } from '@shared/analytics/muscle-load';
import { muscleName } from '@shared/training/muscle-names';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui';
import { cn } from '@/lib/cn';
import { formatUpTo } from '@/lib/format';
import {
  MUSCLE_MAP_VIEWS,
  type MuscleMapFigure,
  type MuscleMapView,
} from '../../lib/body-geometry';
import { BodyView } from './body-view';

interface MuscleLoadMapProps {
  load: MuscleLoad;
  figure: MuscleMapFigure;
  height?: number;
  /**
   * Limits the rows only; the figures are coloured from the whole load.
   */
  maxListed?: number;
  /** What the caller counted, such as sets. Without it, shares are listed. */
  unitLabel?: string | undefined;
  className?: string;
}

/** What a set of exercises works: the body coloured by load, and the most loaded muscles. */
export function MuscleLoadMap({
  load: { muscles, regionIntensity, unmapped },
  figure,
  height = 260,
  maxListed = 8,
  unitLabel,
  className,
}: MuscleLoadMapProps) {
  const { t, i18n } = useTranslation();
  // Matters only in a container narrower than 280 px, where the other side is hidden by CSS and a
  // button swaps them. From 280 px on, both sides are visible and the button is hidden, so no
  // width is measured in code.
  const [side, setSide] = useState<MuscleMapView>('front');
  // The button is labelled with the side that it leads to, not the one on view.
  const otherSide = side === 'front' ? 'back' : 'front';
  const [top] = muscles;
  // Besides showing the empty message, this guarantees a first muscle for the rows below, which
  // read its load.
  if (!top)
    return (
      <p className={cn('text-foreground-muted', className)}>{t('workouts.muscleLoad.empty')}</p>
    );

  // The line about further muscles appears only when the list was really cut: 10 muscles with a
  // limit of 8 leave 2, while exactly 8 leave no line.
  return (
    <div className={cn('@container', className)}>
      <div className="flex flex-wrap items-center justify-center gap-x-6 gap-y-3">
        <div className="flex @min-[280px]:flex-row flex-col items-center gap-2">
          {MUSCLE_MAP_VIEWS.map((view) => (
            <div key={view} className={cn(view !== side && '@max-[280px]:hidden')}>
              <BodyView
                view={view}
                figure={figure}
                height={height}
                caption={t(`workouts.anatomy.${view}`)}
                intensity={regionIntensity}
              />
            </div>
          ))}
          <Button
            type="button"
            variant="ghost"
            size="sm"
            className="@min-[280px]:hidden"
            onClick={() => setSide(otherSide)}
          >
            {t(`workouts.anatomy.${otherSide}`)}
          </Button>
        </div>
        <div className="min-w-0 flex-1 basis-64">
          <ul>
            {muscles.slice(0, maxListed).map((entry) => (
              <MuscleLoadRow
                key={entry.muscleId}
                entry={entry}
                peak={top.load}
                unitLabel={unitLabel}
              />
            ))}
          </ul>
          <div className="text-2xs text-foreground-subtle">
            {muscles.length > maxListed && (
              <p>{t('workouts.muscleLoad.more', { count: muscles.length - maxListed })}</p>
            )}
            {unmapped.length > 0 && (
              <p>
                {t('workouts.muscleMap.offMap')}:{' '}
                {unmapped.map((id) => muscleName(id, i18n.language)).join(', ')}
              </p>
            )}
          </div>
        </div>
      </div>
    </div>
  );
}

interface MuscleLoadRowProps {
  entry: MuscleLoad['muscles'][number];
  /**
   * The load of the first muscle, equal for all rows so that their bars can be compared.
   */
  peak: number;
  unitLabel: string | undefined;
}

function MuscleLoadRow({ entry, peak, unitLabel }: MuscleLoadRowProps) {
  const { t, i18n } = useTranslation();
  const name = muscleName(entry.muscleId, i18n.language);
  // The share is a fraction, so 0.456 becomes 46.
  const share = Math.round(entry.share * 100);
  const role = t(`workouts.muscleLoad.role.${entry.role}`);
  // A load of 3 against a peak of 12 fills 0.25 of the track. A peak of 0 gives 0 instead of NaN,
  // and the cap keeps a bar within its track should an entry exceed the peak.
  const width = peak > 0 ? Math.min(1, entry.load / peak) : 0;
  // Bar and meter tell different things: a top muscle with a share of 0.3 fills the track but is
  // announced as 30 %. The figure at the end is the load when there is a unit, otherwise the
  // share. Muscles in any role but primary get a paler bar.
  return (
    <li title={`${role} — ${share} %`} className="flex h-7 items-center gap-2">
      <span title={name} className="w-1/2 truncate">
        {name}
      </span>
      {/* biome-ignore lint/a11y/useSemanticElements: the bar's length is not the value that it reports */}
      <div
        role="meter"
        aria-label={name}
        aria-valuemin={0}
        aria-valuemax={100}
        aria-valuenow={share}
        aria-valuetext={`${share} %, ${role}`}
        className="h-1.5 flex-1 rounded-full bg-surface-2"
      >
        <div
          className={cn(
            'h-full rounded-full',
            entry.role === 'primary' ? 'bg-accent' : 'bg-accent/55',
          )}
          style={{ width: `${width * 100}%` }}
        />
      </div>
      <span className="figures w-16 shrink-0 whitespace-nowrap text-right text-2xs text-foreground-muted">
        {unitLabel ? `${formatUpTo(entry.load, 1)} ${unitLabel}` : `${share} %`}
      </span>
    </li>
  );
}
