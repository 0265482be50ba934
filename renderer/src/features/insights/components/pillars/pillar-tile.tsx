/*
 * Renders one pillar from a ready-made state, so the callers decide what is shown and this
 * component only lays it out. A withheld state becomes a shield with two texts, a value becomes an
 * arc with a badge, and the remaining states become an empty arc with an explanation.
 */
import { isFiniteNumber } from '@shared/core/guards';
import type { ReactNode } from 'react';
import { ScoreArc } from '@/components/charts';
import { Badge, EM_DASH, UIcon } from '@/components/ui';
import type { PillarId, PillarTileState } from '@/features/metrics/lib/pillar-tile-state';
import { cn } from '@/lib/cn';
import { n0 } from '../../lib/pack-format';

export interface PillarTileProps {
  pillar: PillarId;
  label: string;
  /**
   * The kind selects the branch and with it the fields that may be read. The band is printed only
   * if both bounds are finite numbers, and a display text replaces the arc's own figure only if it
   * isn't empty; otherwise the prop is left out altogether.
   */
  state: PillarTileState;
  /** The pillar's own explanation. A withheld tile has no figure to explain. */
  info?: ReactNode;
  /**
   * Applies to the two band bounds only, not to the score in the arc.
   */
  formatBound?: (bound: number) => string;
  className?: string;
}

/**
 * One pillar. It has no texts of its own and has one colour: it places a figure and grades nobody.
 */
export function PillarTile({
  pillar,
  label,
  state,
  info,
  formatBound = n0,
  className,
}: PillarTileProps) {
  return (
    <div data-pillar={pillar} className={cn('flex justify-center', className)}>
      {state.kind === 'withheld' ? (
        <div className="flex min-h-36 w-36 flex-col items-center justify-center gap-1 text-center">
          <UIcon name="shield" size={20} className="text-foreground-subtle" />
          <p className="font-medium">{state.title}</p>
          <p className="text-2xs text-foreground-muted">{state.description}</p>
        </div>
      ) : state.kind === 'value' ? (
        <ScoreArc
          score={state.score}
          label={label}
          {...(state.display && { displayValue: state.display })}
        >
          <Badge>{state.bandChip}</Badge>
          {isFiniteNumber(state.bandLower) && isFiniteNumber(state.bandUpper) && (
            <p className="figures text-2xs text-foreground-subtle">
              {`${formatBound(state.bandLower)}${EM_DASH}${formatBound(state.bandUpper)}`}
            </p>
          )}
          {info}
        </ScoreArc>
      ) : (
        <ScoreArc score={null} label={label}>
          <p className="max-w-60 text-2xs text-foreground-muted">{state.text}</p>
          {info}
        </ScoreArc>
      )}
    </div>
  );
}
