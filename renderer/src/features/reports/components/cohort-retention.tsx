/*
 * Draws how many clients each cohort keeps, as a percentage over time. CohortRetentionOverlay lays
 * the curves over one another with a legend, and RetentionCurve puts a single cohort on a card.
 * Both mute a small cohort and mark it as having too few clients, and neither draws the target
 * line when there are only small ones.
 */
import { useTranslation } from 'react-i18next';
import { MiniLineChart } from '@/components/charts';
import { Card } from '@/components/ui/card';
import { seriesColor, useChartColors } from '@/lib/chart-colors';
import { PERCENT_SCALE } from '@/lib/figures';
import { formatPercent } from '@/lib/format';
import type { CohortCurve } from '../lib/cohort-curves';

/**
 * In percent, like the points of the chart, whereas retentionRate is a fraction.
 */
const TARGET = 70;
const MUTED = 'var(--color-foreground-muted)';
const PREFIX = { keyPrefix: 'analytics.cohort' } as const;

export function CohortRetentionOverlay({ curves }: { curves: readonly CohortCurve[] }) {
  const { t } = useTranslation(undefined, PREFIX);
  const colors = useChartColors();
  // The index counts small cohorts too: if the second of three is small, the third still gets
  // colour index 2. The label is also the key in the legend, so the months must differ.
  const series = curves.map(({ month, points, isSmall }, index) => ({
    points,
    label: isSmall ? `${month} / ${t('tooFewClients')}` : month,
    color: isSmall ? MUTED : seriesColor(colors, index),
  }));
  // One cohort of sufficient size is enough for the target line. Otherwise false is spread, which
  // adds no props.
  return (
    <Card title={t('overlayTitle')}>
      <MiniLineChart
        label={t('overlayTitle')}
        series={series}
        height={160}
        scale={PERCENT_SCALE}
        fill={false}
        formatValue={formatPercent}
        showXLabels
        showYLabels
        {...(curves.some(({ isSmall }) => !isSmall) && {
          referenceLine: TARGET,
          referenceLabel: t('targetLabel', { target: TARGET }),
        })}
      />
      <ul className="mt-2 flex flex-wrap gap-x-4 gap-y-1 text-2xs text-foreground-muted">
        {series.map(({ label, color }) => (
          <li key={label} className="flex items-center gap-1.5">
            <span className="h-0.5 w-3" style={{ background: color }} />
            {label}
          </li>
        ))}
      </ul>
    </Card>
  );
}

export function RetentionCurve({
  curve: { month, size, points, isSmall, last },
}: {
  curve: CohortCurve;
}) {
  const { t } = useTranslation(undefined, PREFIX);
  const title = t('curveCohort', { month });
  // Without a last point only the starting size is shown. A retentionRate of 0.684 becomes 68.
  return (
    <Card title={title} note={isSmall ? t('tooFewClients') : undefined}>
      <MiniLineChart
        label={title}
        points={points}
        height={80}
        scale={PERCENT_SCALE}
        color={isSmall ? MUTED : 'var(--color-success-ink)'}
        formatValue={formatPercent}
        fill
        showXLabels
        showYLabels
        {...(!isSmall && { referenceLine: TARGET, referenceLabel: formatPercent(TARGET) })}
      />
      <p className="flex justify-between text-2xs text-foreground-muted">
        <span>{t('curveStart', { n: size })}</span>
        {last && (
          <span>
            {t('curveCurrent', {
              n: last.clientsRemaining,
              pct: Math.round(last.retentionRate * 100),
            })}
          </span>
        )}
      </p>
    </Card>
  );
}
