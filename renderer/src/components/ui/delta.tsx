import type { AnalyticsComparison, ComparisonValue } from '@shared/analytics/comparison';
import { deltaIsFlat } from '@shared/analytics/trend';
import { useTranslation } from 'react-i18next';
import { cn } from '@/lib/cn';
import { formatPercent, formatUpTo, NO_VALUE } from '@/lib/format';
import { UIcon } from './uicon';

const TONES = {
  good: 'text-success-ink',
  bad: 'text-danger-ink',
  neutral: 'text-foreground-muted',
} as const;

const ARROWS = {
  up: { name: 'arrow-up', label: '+' },
  down: { name: 'arrow-down', label: '−' },
  flat: { name: 'arrow-right' },
} as const;

const directionOf = (current: number, previous: number): keyof typeof ARROWS => {
  if (deltaIsFlat(current, previous)) return 'flat';
  return current > previous ? 'up' : 'down';
};

interface ChangeMarkProps {
  direction: keyof typeof ARROWS;
  tone: keyof typeof TONES;
  /** Null for a change from 0, which has no ratio. */
  percent: number | null;
}

function ChangeMark({ direction, tone, percent }: ChangeMarkProps) {
  const { t } = useTranslation();
  return (
    <span
      className={cn(
        'figures inline-flex items-center gap-0.5 whitespace-nowrap font-semibold text-2xs',
        TONES[tone],
      )}
    >
      <UIcon {...ARROWS[direction]} size={12} />
      {percent === null ? t('common.fromZero') : formatPercent(Math.abs(percent))}
    </span>
  );
}

/** The change of a figure where more is better; shown only when there is a previous value. */
export function DeltaIndicator({ current, previous }: { current: number; previous: number }) {
  const direction = directionOf(current, previous);
  const change = current - previous;
  return (
    <ChangeMark
      direction={direction}
      tone={({ up: 'good', down: 'bad', flat: 'neutral' } as const)[direction]}
      percent={change === 0 ? 0 : previous === 0 ? null : (change / Math.abs(previous)) * 100}
    />
  );
}

/**
 * The same mark for a comparison of the client analytics, which carries its own direction. A client who did
 * nothing before, or wasn't there yet, gives nothing to compare with.
 */
export function DeltaFromComparison({ value }: { value: AnalyticsComparison }) {
  const { current, previous, changePercent, direction } = value;
  if (previous === 0) return null;
  return (
    <ChangeMark
      direction={directionOf(current, previous)}
      tone={({ improving: 'good', declining: 'bad', stable: 'neutral' } as const)[direction]}
      percent={changePercent}
    />
  );
}

export interface DeltaChipProps {
  value: Pick<ComparisonValue, 'baseline' | 'delta'>;
  /** The direction in which a change is good; without one no change has a colour. */
  better?: 'up' | 'down' | 'none';
  /** Shown when there is nothing to compare with. */
  emptyLabel: string;
  /** Writes the size of the change; its sign is set before it. */
  format?: (delta: number) => string;
  className?: string;
}

/** A signed change against the period before. */
export function DeltaChip({
  value: { baseline, delta },
  better = 'none',
  emptyLabel,
  format = (size) => formatUpTo(size, 1),
  className,
}: DeltaChipProps) {
  const look = (tone: keyof typeof TONES) =>
    cn('figures whitespace-nowrap text-2xs', TONES[tone], className);
  if (baseline === 'none') return <span className={look('neutral')}>{emptyLabel}</span>;
  if (delta === null) return <span className={look('neutral')}>{NO_VALUE}</span>;

  const size = format(Math.abs(delta));
  // A change that is displayed as zero is neither a rise nor a fall.
  if (size === format(0)) return <span className={look('neutral')}>{size}</span>;
  const isGood = better === (delta > 0 ? 'up' : 'down');
  return (
    <span className={look(better === 'none' ? 'neutral' : isGood ? 'good' : 'bad')}>
      {delta > 0 ? '+' : '−'}
      {size}
    </span>
  );
}
