/*
 * Draws one muscle region of the body, either as a still shape coloured by heat or as a checkbox
 * for mouse and keyboard. RegionShapes looks the outline up by figure, view and region key, and
 * Paths turns it into SVG. Both modes take their colour from the same mix of accent and body
 * colour; the share of accent comes from the heat in one and from the selection state in the
 * other.
 */
import type { MuscleMapRegion } from '@shared/training/muscle-regions';
import type { KeyboardEvent } from 'react';
import {
  BODY_DRAWINGS,
  MIRROR_TRANSFORM,
  type MuscleMapFigure,
  type MuscleMapView,
  type Outline,
} from '../../lib/body-geometry';
import type { RegionSelectionState } from '../../lib/map-selection';

const ACCENT_PERCENT = { none: 0, partial: 55, all: 100 } as const;
/** Keeps the least worked muscle apart from an idle one. */
const HEAT_FLOOR_PERCENT = 18;

/**
 * Heat above 0 is spread over 18 to 100, so 0.01 gives 19 and 0.5 gives 59. More than 1 counts as
 * 1, and 0 or less gives the plain body colour.
 */
const heatPercent = (heat: number) =>
  heat > 0 ? Math.round(HEAT_FLOOR_PERCENT + (100 - HEAT_FLOOR_PERCENT) * Math.min(heat, 1)) : 0;

const filled = (percent: number) => ({
  fill: `color-mix(in srgb, var(--color-accent) ${percent}%, var(--color-body))`,
  transition: 'fill 120ms',
});

/**
 * An outline with mirror set is drawn a second time through the transform, so its path data
 * describes one side only.
 */
export const Paths = ({ d, mirror }: Outline) => (
  <>
    <path d={d} />
    {mirror && <path d={d} transform={MIRROR_TRANSFORM} />}
  </>
);

interface RegionShapesProps {
  region: MuscleMapRegion;
  view: MuscleMapView;
  figure: MuscleMapFigure;
  interactive?: boolean;
  state?: RegionSelectionState;
  label?: string;
  onToggle?: () => void;
  /** From 0 to 1. */
  heat?: number;
}

export function RegionShapes({
  region,
  view,
  figure,
  interactive,
  state = 'none',
  label,
  onToggle,
  heat,
}: RegionShapesProps) {
  // A region without an outline in this view renders nothing.
  const outline = BODY_DRAWINGS[figure][view].regions[region.key];
  if (!outline) return null;
  // A missing heat is not the same as 0: both get the plain body colour, but the missing one is
  // drawn at 0.45 opacity. The state, label and onToggle props have no effect in this mode.
  if (!interactive) {
    return (
      <g
        aria-hidden
        data-region={region.key}
        style={filled(heatPercent(heat ?? 0))}
        fillOpacity={heat === undefined ? 0.45 : 1}
        className="pointer-events-none"
      >
        <Paths {...outline} />
      </g>
    );
  }
  // An SVG group has no key handling of its own, so Enter and Space have to be turned into a
  // toggle here.
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    // Space would otherwise scroll the page.
    event.preventDefault();
    onToggle?.();
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing holds no input elements
    <g
      role="checkbox"
      tabIndex={0}
      aria-label={label}
      aria-checked={state === 'partial' ? 'mixed' : state === 'all'}
      data-region={region.key}
      onClick={onToggle}
      onKeyDown={onKeyDown}
      style={filled(ACCENT_PERCENT[state])}
      className="cursor-pointer outline-none hover:stroke-foreground-muted focus-visible:stroke-2 focus-visible:stroke-foreground"
    >
      <title>{label}</title>
      <Paths {...outline} />
    </g>
  );
}
