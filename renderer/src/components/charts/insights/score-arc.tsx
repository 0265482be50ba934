import { isFiniteNumber } from '@shared/core/guards';
import { clamp } from '@shared/core/numbers';
import type { ReactNode } from 'react';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format';
import { polar } from '../drawing/coordinates';
import { Drawing } from '../drawing/drawing';
import { INK } from '../drawing/ink';

const SIZE = 64;
const THICKNESS = 5;
const RADIUS = (SIZE - THICKNESS) / 2;
/** Open at the bottom: a scale, not a share of a whole. */
const SWEEP = 300;

/** Clockwise from the left end of the gap. */
export function scoreArcPath(degrees: number): string {
  const at = (angle: number) =>
    polar(SIZE / 2, RADIUS, angle - SWEEP / 2)
      .map((coordinate) => coordinate.toFixed(2))
      .join(',');
  return `M${at(0)} A${RADIUS},${RADIUS} 0 ${degrees > 180 ? 1 : 0} 1 ${at(degrees)}`;
}

export interface ScoreArcProps {
  /** From 0 to 100. */
  score: number | null;
  label: string;
  /** Printed instead of the score, for a figure on another scale. */
  displayValue?: string;
  className?: string;
  children?: ReactNode;
}

/** One score as an open ring. Every score has the same colour: the arc grades nobody. */
export function ScoreArc({ score, label, displayValue, className, children }: ScoreArcProps) {
  const shown = isFiniteNumber(score) ? clamp(score, 0, 100) : null;
  return (
    <div className={cn('flex flex-col items-center text-center', className)}>
      <div className="relative">
        <Drawing
          width={SIZE}
          height={SIZE}
          fill="none"
          strokeWidth={THICKNESS}
          strokeLinecap="round"
        >
          <path data-mark="score-arc-track" d={scoreArcPath(SWEEP)} stroke={INK.track} />
          {shown !== null && (
            <path
              data-mark="score-arc-fill"
              d={scoreArcPath((shown / 100) * SWEEP)}
              stroke={INK.accent}
            />
          )}
        </Drawing>
        <span
          data-mark="score-arc-value"
          className="figures absolute inset-0 flex items-center justify-center font-semibold text-base"
        >
          {shown === null ? NO_VALUE : (displayValue ?? Math.round(shown))}
        </span>
      </div>
      <span data-mark="score-arc-label" className="font-medium">
        {label}
      </span>
      {children && <div className="mt-1 flex flex-col items-center gap-1">{children}</div>}
    </div>
  );
}
