/** The figures that the rail and the domain cards share. */
import type { AdherenceComparisonCard } from '@shared/activity/comparison-rail';
import type { ComparisonValue } from '@shared/analytics/comparison';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { adherenceTone, DeltaChip, PercentGauge, Sparkline } from '@/components/ui';
import type { DeltaChipProps } from '@/components/ui/delta';
import { cn } from '@/lib/cn';
import { NO_VALUE } from '@/lib/format';
import { formatNumber } from '@/lib/period-captions';

/**
 * What a caller may decide about the change chip. The value and the text for a missing baseline
 * stay out of it, so they are set in Delta alone.
 */
type DeltaLook = Pick<DeltaChipProps, 'better' | 'format' | 'className'>;

/** A change against the previous period; a missing baseline is stated. */
export function Delta({ value, ...look }: DeltaLook & { value: ComparisonValue }) {
  const { t } = useTranslation();
  return <DeltaChip value={value} emptyLabel={t('clients.cockpit.compare.noBaseline')} {...look} />;
}

/**
 * The value is optional because a row may carry its main figure in the label, as the first row of
 * NutritionCard does; the comparison is still required.
 */
interface StatRowProps extends DeltaLook {
  label: ReactNode;
  value?: string;
  comparison: ComparisonValue;
  subline?: string | null;
}

/**
 * The fixed minimum width comes after the spread, so it holds in every row and short and long
 * changes take up the same column.
 */
export function StatRow({ label, value, comparison, subline, ...look }: StatRowProps) {
  return (
    <div>
      <div className="flex min-h-6 items-baseline gap-3">
        <span className="flex-1 truncate text-foreground-muted">{label}</span>
        <span className="figures whitespace-nowrap font-medium">{value}</span>
        <Delta value={comparison} {...look} className="min-w-12 text-right" />
      </div>
      {subline && <Note>{subline}</Note>}
    </div>
  );
}

/** A stat row that shows its comparison's own current value. */
export function TotalRow({ format, ...row }: Omit<StatRowProps, 'value'>) {
  // One writer serves both the total and its change, so the two can't differ in notation. A format
  // from the caller replaces the plain number in the current language.
  const { language } = useTranslation().i18n;
  const write = format ?? ((value: number) => formatNumber(value, language));
  const { current } = row.comparison;
  // Only null means that there is no value: a total of 0 is written as a number.
  return <StatRow {...row} format={write} value={current === null ? NO_VALUE : write(current)} />;
}

export const Note = ({ children, className }: { children: ReactNode; className?: string }) => (
  <p className={cn('text-2xs text-foreground-subtle', className)}>{children}</p>
);

/**
 * A rate of 0 is shown as "0%", while null gives the placeholder. The tone is also asked for with
 * null, so adherenceTone has to accept it.
 */
export const Rate = ({ pct, className }: { pct: number | null; className?: string }) => (
  <span className={cn('figures', adherenceTone(pct), className)}>
    {pct === null ? NO_VALUE : `${pct}%`}
  </span>
);

/**
 * Translation keys by card domain, read by the gauge, the sparkline and noRateText. The lookup by
 * card.domain has no fallback, so a new domain needs an entry here.
 */
const GAUGE_TEXTS = {
  training: {
    label: 'clients.cockpit.training',
    detail: 'clients.domains.workout.trainingDaysOf',
    empty: 'clients.domains.workout.noPlannedDays',
  },
  nutrition: {
    label: 'clients.cockpit.diary',
    detail: 'clients.cockpit.daysOf',
    empty: 'clients.cockpit.nothingScheduled',
  },
  supplement: {
    label: 'clients.cockpit.supplements',
    detail: 'clients.cockpit.dosesOf',
    empty: 'clients.cockpit.nothingScheduled',
  },
} as const;

interface AdherenceProps {
  card: AdherenceComparisonCard;
  className?: string;
}

/** Why a card has no rate. */
export const noRateText = ({ domain, activeInWindow }: AdherenceComparisonCard) =>
  activeInWindow ? 'clients.cockpit.scheduledNotYetCountable' : GAUGE_TEXTS[domain].empty;

/** Without a rate there is nothing to compare, whatever the previous one was. */
export const AdherenceDelta = ({ card }: AdherenceProps) =>
  card.current.pct !== null && <Delta value={card.comparison} better="up" />;

/**
 * The children default to the change against the previous period. A caller that passes its own
 * replaces that, and must place AdherenceDelta itself if it still wants it, as AdherenceCard does.
 */
export function AdherenceGauge({
  card,
  children = <AdherenceDelta card={card} />,
  ...look
}: AdherenceProps & { size?: number; children?: ReactNode }) {
  const { t } = useTranslation();
  const { label, detail } = GAUGE_TEXTS[card.domain];
  // The percentage is passed on as it arrives; only the count in the detail text is capped. With
  // 13 done of 12 planned the text therefore says 12 of 12.
  const { pct, numerator, denominator } = card.current;
  return (
    <PercentGauge
      {...look}
      pct={pct}
      label={t(label)}
      // A workout on a free day counts as well, but nobody trains on 13 of 12 days.
      detail={t(detail, {
        done: Math.min(numerator, denominator),
        count: denominator,
      })}
      emptyDetail={t(noRateText(card))}
    >
      {children}
    </PercentGauge>
  );
}

/** "18 of 18 days" holds other sessions, too, which may stand in for days that were missed. */
export function UnplannedNote({ card }: AdherenceProps) {
  const { t } = useTranslation();
  const { numerator, denominator } = card.current;
  // Only an exact 0 is a missed entry. One that is null has nothing to judge and isn't counted.
  const missed = card.series.filter((rate) => rate === 0).length;
  // If the capped count and the missed entries add up to more than was planned, some sessions must
  // have been extra. With 18 of 18 and 2 missed, 18 + 2 = 20 is above 18, so the note appears;
  // with 16 of 18 and 2 missed, the sum is exactly 18 and it doesn't.
  const isMixed =
    card.domain === 'training' && Math.min(numerator, denominator) + missed > denominator;
  return isMixed && <Note>{t('clients.domains.workout.unplannedCount')}</Note>;
}

/**
 * The scale is pinned to 0 to 100, so that the lines of different cards can be compared by height.
 * The tone follows the current rate, not the last point of the series.
 */
export function AdherenceSparkline({
  card,
  className,
  ...size
}: AdherenceProps & { width: number; height: number }) {
  const { t } = useTranslation();
  return (
    <Sparkline
      {...size}
      values={card.series}
      min={0}
      max={100}
      label={t('clients.cockpit.compare.sparkline', { label: t(GAUGE_TEXTS[card.domain].label) })}
      className={cn(adherenceTone(card.current.pct), className)}
    />
  );
}
