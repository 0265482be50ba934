/*
 * Draws several scores from 0 to 100 as a polygon on evenly spread spokes, with rings behind it.
 * RadarChart gives each axis an `at` function that maps a distance from the centre to a point.
 * Rings, spokes, vertices and labels are all placed through it, so they share the same angles. The
 * drawing is a square of `size`, widened on both sides when labels need the room.
 */
import { clamp } from '@shared/core/numbers';
import { useTranslation } from 'react-i18next';
import { ChartNotice } from '../drawing/chart-notice';
import { pointList, polar } from '../drawing/coordinates';
import { Drawing } from '../drawing/drawing';
import { INK } from '../drawing/ink';
import { Label } from '../drawing/label';

const LABEL_DISTANCE = 14;

export interface RadarAxis {
  readonly label: string;
  /** From 0 to 100. */
  readonly value: number;
}

export interface RadarChartProps {
  /** The first points up, the others follow clockwise. */
  axes: readonly RadarAxis[];
  size?: number;
  color?: string;
  showLabels?: boolean;
  rings?: number;
  className?: string;
}

/** The room for labels on either side of the square. */
const laneFor = (axes: readonly RadarAxis[]): number =>
  Math.max(0, ...axes.map(({ label }) => 6 * label.length + 8 - LABEL_DISTANCE));

const anchorAt = (fromCentre: number) => {
  // Spokes straight up or down may miss the centre by a rounding error, so 2 pixels of play keep
  // their labels centred.
  if (Math.abs(fromCentre) < 2) return 'middle';
  return fromCentre > 0 ? 'start' : 'end';
};

/** Several scores of one subject as a polygon. */
export function RadarChart({
  axes,
  size = 200,
  color = INK.accent,
  showLabels = true,
  rings = 4,
  className,
}: RadarChartProps) {
  const { t } = useTranslation();
  // Fewer than three points enclose no area. The hook stays above this return because it has to
  // run on every render.
  if (axes.length < 3) {
    return (
      <ChartNotice className={className} style={{ width: size, height: size }}>
        {t('charts.needMoreAxes')}
      </ChartNotice>
    );
  }

  const centre = size / 2;
  const radius = centre - (showLabels ? 28 : 8);
  // A label at the side starts 14 inside the square's edge, so only the rest of its text needs a
  // lane: ten letters take 6 * 10 + 8 - 14 = 54 on each side.
  const lane = showLabels ? laneFor(axes) : 0;
  const width = size + 2 * lane;
  const spokes = axes.map(({ label, value }, k) => {
    const at = (distance: number) => polar(centre, distance, (k * 360) / axes.length);
    // NaN counts as 0, and values out of range stop at the centre or the rim. At size 200 with
    // labels the radius is 72, so a value of 50 lies 36 from the centre.
    return { k, label, at, vertex: at((clamp(value || 0, 0, 100) / 100) * radius) };
  });
  const ringRadii = Array.from({ length: rings }, (_, ring) => (radius * (ring + 1)) / rings);

  return (
    <Drawing
      width={width}
      height={size}
      viewBox={`${-lane} 0 ${width} ${size}`}
      className={className}
    >
      <g fill="none" stroke={INK.hairline} strokeWidth={1}>
        {ringRadii.map((ring) => (
          <polygon key={ring} points={pointList(spokes.map(({ at }) => at(ring)))} opacity={0.5} />
        ))}
        {spokes.map(({ k, at }) => (
          <polyline key={k} points={pointList([at(0), at(radius)])} opacity={0.3} />
        ))}
      </g>
      <polygon
        data-mark="radar-shape"
        points={pointList(spokes.map(({ vertex }) => vertex))}
        fill={color}
        fillOpacity={0.15}
        stroke={color}
        strokeWidth={2}
        strokeLinejoin="round"
      />
      {spokes.map(({ k, vertex: [x, y] }) => (
        <circle key={k} cx={x.toFixed(1)} cy={y.toFixed(1)} r={3} fill={color} />
      ))}
      {showLabels &&
        spokes.map(({ k, label, at }) => {
          const [x, y] = at(radius + LABEL_DISTANCE);
          return (
            <Label key={k} x={x} y={y + 3} textAnchor={anchorAt(x - centre)}>
              {label}
            </Label>
          );
        })}
    </Drawing>
  );
}
