/*
 * Draws one row for each signed difference, with a bar that runs right of the centre for gains and
 * left for losses. DivergingBars scales all values by the largest absolute one, so lengths can be
 * compared across rows and sides. Band draws the bar and hatches the rest of the ruler. The band
 * is 100 units wide and stretched over the row, so a position is also a percentage, and the label
 * beside the bar uses the same endOf as the bar itself.
 */
import { isFiniteNumber } from '@shared/core/guards';
import { Badge } from '@/components/ui/badge';
import { cn } from '@/lib/cn';
import { ChartNotice } from '../drawing/chart-notice';
import { Drawing } from '../drawing/drawing';
import { INK } from '../drawing/ink';

/** Percent of the row: kept free on each side for the end labels. */
const GUTTER = 22;
const CENTRE = 50;
/**
 * The ruler on each side of the centre, 50 - 22 = 28 percent of the row, so it reaches from 22 to
 * 78.
 */
const HALF = CENTRE - GUTTER;
const BAND_H = 12;

/** The largest bar stops short of its half's end, or it would look clipped. */
export const MAX_FILL = 0.9;

export interface DivergingBarRow {
  readonly id: string;
  readonly label: string;
  /** The signed difference. */
  readonly value: number;
  /** Written at the bar's end. */
  readonly valueLabel: string;
  /**
   * Shows a badge only if the chart also has a newLabel.
   */
  readonly isNew?: boolean;
}

export interface DivergingBarsProps {
  rows: readonly DivergingBarRow[];
  /** Keeps the hatch patterns of two charts on one page apart. */
  idPrefix: string;
  /** Without it no row is marked as new. */
  newLabel?: string;
  emptyLabel?: string;
  ariaLabel?: string;
  className?: string;
}

/**
 * Zero has a sign of its own here, though its label is written on the left like that of a negative
 * value.
 */
function signOf(value: number) {
  if (value === 0) return 'zero';
  return value < 0 ? 'negative' : 'positive';
}

/** Signed differences left and right of a centre line, both against one ruler. */
export function DivergingBars(props: DivergingBarsProps) {
  const { idPrefix, newLabel, emptyLabel, ariaLabel = '', className } = props;
  if (props.rows.length === 0) {
    return (
      <ChartNotice data-mark="diverging-bars-empty" className={className}>
        {emptyLabel}
      </ChartNotice>
    );
  }
  // An infinite value would become the maximum and shrink all other bars to nothing, and NaN would
  // spoil every position. Such a row stays, without a bar but with its own valueLabel.
  const rows = props.rows.map((row) => (isFiniteNumber(row.value) ? row : { ...row, value: 0 }));
  const maxAbs = Math.max(...rows.map(({ value }) => Math.abs(value)));
  // With a maximum of 6, a value of 6 ends at 50 + 28 * 0.9 = 75.2 and -4.5 at 50 - 0.75 * 25.2 =
  // 31.1. `value &&` skips the division for 0, which would be 0 / 0 if all rows were zero.
  const endOf = (value: number) => CENTRE + (value && (value / maxAbs) * HALF * MAX_FILL);

  return (
    <fieldset
      data-mark="diverging-bars"
      aria-label={ariaLabel}
      className={cn('flex min-w-0 flex-col gap-[0.5rem]', className)}
    >
      {rows.map(({ id, label, value, valueLabel, isNew }) => (
        <div key={id} data-mark="diverging-bars-row" data-sign={signOf(value)}>
          <div className="mb-1 flex items-center gap-2">
            <span data-mark="diverging-bars-name" title={label} className="truncate">
              {label}
            </span>
            {isNew && newLabel && (
              <span data-mark="diverging-bars-new" className="flex">
                <Badge variant="secondary" className="text-foreground-subtle">
                  {newLabel}
                </Badge>
              </span>
            )}
          </div>
          <div className="relative">
            <Band end={endOf(value)} hatchId={`${idPrefix}-hatch`} />
            <span
              data-mark="diverging-bars-label"
              className="figures absolute top-0 whitespace-nowrap bg-surface-1 text-4xs text-foreground-muted leading-[0.75rem]"
              style={
                value > 0
                  ? { left: `calc(${endOf(value)}% + 4px)` }
                  : { right: `calc(${100 - endOf(value)}% + 4px)` }
              }
            >
              {valueLabel}
            </span>
          </div>
        </div>
      ))}
    </fieldset>
  );
}

/**
 * Two decimals keep rounding noise out of the markup. `to` must not be less than `from`, or the
 * width would be negative.
 */
const between = (from: number, to: number) => ({
  x: from.toFixed(2),
  width: (to - from).toFixed(2),
});

/** The hatch is what the bar leaves of the ruler, not a track beneath it. */
function Band({ end, hatchId }: { end: number; hatchId: string }) {
  // A negative bar ends left of the centre, so the ends are put in order first. At zero both are
  // 50: the fill is left out and the hatch covers both halves.
  const [from, to] = [Math.min(CENTRE, end), Math.max(CENTRE, end)];
  const hatch = { 'data-mark': 'diverging-bars-hatch', height: BAND_H, fill: `url(#${hatchId})` };
  return (
    <Drawing
      data-mark="diverging-bars-band"
      width={100}
      height={BAND_H}
      preserveAspectRatio="none"
      className="w-full"
    >
      <defs>
        <pattern id={hatchId} width={4} height={4} patternUnits="userSpaceOnUse">
          <path d="M0,4 L4,0" stroke={INK.hatch} strokeWidth={1} />
        </pattern>
      </defs>
      <rect {...hatch} {...between(CENTRE - HALF, from)} />
      <rect {...hatch} {...between(to, CENTRE + HALF)} />
      {to > from && (
        <rect
          data-mark="diverging-bars-fill"
          {...between(from, to)}
          y={1}
          height={BAND_H - 2}
          fill={end > CENTRE ? INK.success : INK.warning}
        />
      )}
      <rect
        data-mark="diverging-bars-centre"
        x={CENTRE - 0.15}
        width={0.3}
        height={BAND_H}
        fill={INK.muted}
      />
    </Drawing>
  );
}
