import { isFiniteNumber } from '@shared/core/guards';
import { clamp, roundTo } from '@shared/core/numbers';
import { useMemo } from 'react';
import { cn } from '@/lib/cn';
import { pointRuns } from '@/lib/point-runs';

const DOT_RADIUS = 1.4;
/** Kept free above and below the line. */
const MARGIN = 1.5;

interface Scale {
  width: number;
  height: number;
  min?: number | undefined;
  max?: number | undefined;
}

const rounded = (value: number): number => roundTo(value, 2);

/** The points of a series, "x,y" each, split wherever a value is missing. */
function runsOf(
  values: readonly (number | null)[],
  { width, height, min, max }: Scale,
): string[][] {
  const known = values.filter(isFiniteNumber);
  const floor = min ?? Math.min(...known);
  const span = (max ?? Math.max(...known)) - floor;
  const room = Math.max(1, height - 2 * MARGIN);
  const spacing = values.length > 1 ? width / (values.length - 1) : 0;
  // A flat series runs through the middle: it's neither low nor high.
  const share = (value: number) => (span > 0 ? clamp((value - floor) / span, 0, 1) : 0.5);
  const y = (value: number) => MARGIN + room - share(value) * room;
  return pointRuns(values).map((run) =>
    run.map(({ i, value }) => `${rounded(i * spacing)},${rounded(y(value))}`),
  );
}

export interface SparklineProps {
  /** Null leaves a gap. */
  values: readonly (number | null)[];
  /** Fixed ends of the scale keep several lines comparable. */
  min?: number;
  max?: number;
  /** Pixels. */
  width?: number;
  height?: number;
  label?: string;
  /** Its text colour draws the line. */
  className?: string;
}

/** A tiny line beside the number it illustrates. */
export function Sparkline({
  values,
  min,
  max,
  width = 56,
  height = 16,
  label,
  className,
}: SparklineProps) {
  const runs = useMemo(
    () => runsOf(values, { width, height, min, max }),
    [values, width, height, min, max],
  );
  if (runs.length === 0) {
    return <span aria-hidden className={cn('inline-block', className)} style={{ width, height }} />;
  }
  return (
    <svg
      role="img"
      aria-label={label}
      aria-hidden={!label || undefined}
      width={width}
      height={height}
      viewBox={`0 0 ${width} ${height}`}
      preserveAspectRatio="none"
      className={cn('overflow-visible', className)}
      fill="none"
      stroke="currentColor"
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {runs.map((run) => {
        const isDot = run.length === 1;
        return (
          <polyline
            key={run[0]}
            // A line without length is a dot, which stays round when the drawing is stretched.
            points={(isDot ? [...run, ...run] : run).join(' ')}
            strokeWidth={isDot ? 2 * DOT_RADIUS : 1.2}
            vectorEffect="non-scaling-stroke"
          />
        );
      })}
    </svg>
  );
}
