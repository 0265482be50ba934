/*
 * Lists sleep phases as rows with a swatch, a name, a track, the minutes and the share. The track
 * sets the night's value as a thin marker against the hatched usual range. While the range is
 * unknown, a text takes the place of the track. Rows share no scale, so positions can't be
 * compared from one row to the next.
 */
import { clamp } from '@shared/core/numbers';
import { cn } from '@/lib/cn';
import { formatPercent, NO_VALUE } from '@/lib/format';
import { INK } from '../drawing/ink';
import { SLEEP_STAGE_COLOR, type SleepStage } from './sleep-stages';

const HATCH = `repeating-linear-gradient(45deg, ${INK.hatch} 0 1px, transparent 1px 5px)`;

export interface SleepPhaseRow {
  readonly stage: SleepStage;
  readonly label: string;
  /** Minutes in the reference night. */
  readonly value: number | null;
  /**
   * In percent, not as a fraction: 16.7 is shown as 17%. Null leaves the cell empty.
   */
  readonly sharePct: number | null;
  /** The phase's usual range in minutes; null while there are too few nights. */
  readonly lower: number | null;
  readonly upper: number | null;
  /** Says how many nights are missing for a range. */
  readonly counterLabel?: string;
}

interface PhaseRowsProps {
  phases: readonly SleepPhaseRow[];
  highlightStage?: SleepStage | null;
  formatValue: (minutes: number) => string;
}

/**
 * The stage is the key of its row, so a stage may occur only once in the list. The highlight does
 * no more than outline the swatch.
 */
export function PhaseRows({ phases, highlightStage, formatValue }: PhaseRowsProps) {
  return (
    <ul data-mark="phase-rows" className="mt-3">
      {phases.map((phase) => (
        <li key={phase.stage} className="flex h-6 items-center gap-2">
          <span
            aria-hidden
            data-mark="phase-swatch"
            className={cn(
              'size-2 shrink-0 rounded-[2px]',
              phase.stage === highlightStage && 'outline outline-offset-1',
            )}
            style={{ background: SLEEP_STAGE_COLOR[phase.stage] }}
          />
          <span title={phase.label} className="w-24 shrink-0 truncate text-foreground-muted">
            {phase.label}
          </span>
          <PhaseTrack {...phase} />
          <span className="figures w-20 shrink-0 whitespace-nowrap text-right">
            {phase.value === null ? NO_VALUE : formatValue(phase.value)}
          </span>
          <span className="figures w-9 shrink-0 text-right text-4xs text-foreground-subtle">
            {phase.sharePct !== null && formatPercent(phase.sharePct)}
          </span>
        </li>
      ))}
    </ul>
  );
}

/** The usual range is hatched: a second solid bar would read as another value. */
function PhaseTrack({ value, lower, upper, counterLabel }: SleepPhaseRow) {
  // One missing bound is enough to drop the whole track, marker included. The value is still
  // readable as a number at the end of the row.
  if (lower === null || upper === null) {
    return (
      <span
        data-mark="phase-counter"
        title={counterLabel}
        className="min-w-0 flex-1 truncate text-4xs text-foreground-subtle"
      >
        {counterLabel}
      </span>
    );
  }
  // The track ends at the larger of the value and the upper bound. For a value of 50 and a range
  // from 15 to 40 that is 50: the hatch starts at 30%, is 50% wide, and the marker stands at 100%.
  // The 1 prevents a division by zero.
  const max = Math.max(upper, value ?? 0, 1);
  const percent = (minutes: number) => clamp((minutes / max) * 100, 0, 100);
  // A range whose bounds coincide still shows as a hatch 1% wide.
  return (
    <span
      data-mark="phase-track"
      className="relative h-2 flex-1 overflow-hidden rounded-[2px] bg-surface-2"
    >
      <span
        data-mark="phase-hatch"
        className="absolute inset-y-0"
        style={{
          left: `${percent(lower)}%`,
          width: `${Math.max(1, percent(upper) - percent(lower))}%`,
          backgroundImage: HATCH,
        }}
      />
      {value !== null && (
        <span
          data-mark="phase-marker"
          className="absolute inset-y-0 w-0.5 bg-foreground"
          // Centred, but whole at either end, where the track would cut it in half.
          style={{ left: `${percent(value)}%`, translate: `-${percent(value)}%` }}
        />
      )}
    </span>
  );
}
