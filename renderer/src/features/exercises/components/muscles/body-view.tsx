/*
 * Draws one side of the body as SVG, in one of two modes that the presence of intensity decides: a
 * picture of load, or a filter with regions to tap. Both paint the frame first and the regions
 * after it, because later SVG shapes cover earlier ones. The component keeps no state: a tap goes
 * out as a region key, and the result comes back in the selected set.
 */
import type { MuscleMapLayer, MuscleMapRegion } from '@shared/training/muscle-regions';
import {
  BODY_DRAWINGS,
  MUSCLE_MAP_VIEW_BOX,
  type MuscleMapFigure,
  type MuscleMapView,
  regionsToPaint,
} from '../../lib/body-geometry';
import {
  isRegionAvailable,
  type MuscleAvailability,
  type MuscleSet,
  regionLabel,
  regionSelectionState,
} from '../../lib/map-selection';
import { Paths, RegionShapes } from './region-shapes';

interface BodyViewProps {
  view: MuscleMapView;
  figure: MuscleMapFigure;
  height: number;
  caption: string;
  layer?: MuscleMapLayer;
  selected?: MuscleSet;
  available?: MuscleAvailability;
  german?: boolean;
  onToggleRegion?: (regionKey: string) => void;
  /** By region key, from 0 to 1. With it the figure is a picture of load, and takes no taps. */
  intensity?: Readonly<Record<string, number>>;
}

/** Outlines take the colour of the background: `--body-ground` where that is not the page. */
export function BodyView({
  view,
  figure,
  height,
  caption,
  layer = 'superficial',
  selected = new Set(),
  available = null,
  german = false,
  onToggleRegion,
  intensity,
}: BodyViewProps) {
  const superficial = regionsToPaint(view, 'superficial');
  const placed = (region: MuscleMapRegion) => ({ region, view, figure });
  // A region that the record doesn't mention counts as unloaded.
  const heatOf = ({ key }: MuscleMapRegion) => intensity?.[key] ?? 0;

  // Superficial regions are all painted, even at 0, so the body stays complete. Deep ones follow
  // on top only when loaded: of two at 0.4 and 0, the first is drawn and the second would merely
  // cover the muscles above it.
  const load = () =>
    [...superficial, ...regionsToPaint(view, 'deep').filter((region) => heatOf(region) > 0)].map(
      (region) => <RegionShapes key={region.key} {...placed(region)} heat={heatOf(region)} />,
    );
  // On the deep layer the superficial regions lie underneath as a passive backdrop, without state,
  // label or handler. Only regions of the chosen layer react, and of these only the available
  // ones.
  const filter = () => (
    <>
      {layer === 'deep' &&
        superficial.map((region) => <RegionShapes key={region.key} {...placed(region)} />)}
      {regionsToPaint(view, layer).map((region) => (
        <RegionShapes
          key={region.key}
          {...placed(region)}
          interactive={isRegionAvailable(region, available)}
          state={regionSelectionState(region, selected)}
          label={regionLabel(region, german)}
          onToggle={() => onToggleRegion?.(region.key)}
        />
      ))}
    </>
  );

  const box = MUSCLE_MAP_VIEW_BOX;
  // The width follows from the height, so the proportions of the view box hold: a box of 100 by
  // 200 at height 260 would be 130 wide. The role is 'group' for the filter, since 'img' would
  // hide the regions inside from screen readers.
  return (
    <figure className="flex flex-col items-center gap-1">
      <svg
        role={intensity ? 'img' : 'group'}
        aria-label={caption}
        viewBox={`0 0 ${box.width} ${box.height}`}
        width={(height * box.width) / box.height}
        height={height}
        strokeWidth={0.8}
        className="fill-body stroke-[var(--body-ground,var(--color-surface-1))]"
      >
        {Object.entries(BODY_DRAWINGS[figure][view].frame).map(([name, outline]) => (
          <Paths key={name} {...outline} />
        ))}
        {intensity ? load() : filter()}
      </svg>
      <figcaption className="text-2xs text-foreground-subtle">{caption}</figcaption>
    </figure>
  );
}
