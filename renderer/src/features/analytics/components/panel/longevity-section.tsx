/*
 * Shows health metrics linked to longevity, grouped by category, each as a tile with its latest
 * value, change, small chart and a chip for the client's usual range. Two reads feed it: one gives
 * the summaries, the other the ranges, and they are joined by metric key. Only the health read
 * decides whether the section can be drawn, so the tiles don't depend on the ranges.
 */
import type { MetricBandState } from '@shared/activity/metric-bands';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Badge, ErrorState } from '@/components/ui';
import { useMetricBands } from '@/features/metrics/hooks/use-metric-bands';
import { useMetricLabel } from '@/hooks/use-metric-label';
import { useRefetchOnReconnect } from '@/hooks/use-refetch-on-reconnect';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { cn } from '@/lib/cn';
import { formatHealthMetricValue } from '@/lib/format';
import { useLongevity } from '../../hooks/use-longevity';
import { signedPercent } from '../../lib/figures';
import { LONGEVITY_CATEGORIES, LONGEVITY_KEYS, type MetricSummary } from '../../lib/longevity';
import { Columns, Group, Muted, Stack } from '../parts';
import { SeriesLine } from '../series-line';

/**
 * Where the latest value is in the client's own usual range. Without a reading there is no chip.
 */
export function TileBandChip({ state }: { state: MetricBandState | undefined }) {
  const { t } = useTranslation();
  if (!state) return null;
  const { metricKey, withheld, consent, placement, daysUntilBand: count, band } = state;
  // Comes before the test for placement, so that a withheld metric says so instead of seeming to
  // wait for more readings. An unknown consent gets its own text, since it is not the same as a
  // refusal.
  if (withheld) {
    return (
      <Badge variant="muted">
        {t(
          consent === 'unknown'
            ? 'health.consent.unknown'
            : 'analytics.clientPanel.longevity.bandWithheld',
        )}
      </Badge>
    );
  }
  // No placement means that the range isn't ready. With 3 days to go the chip gives that count;
  // with 0 the expression is false and React draws nothing.
  if (!placement) {
    return (
      count > 0 && (
        <Badge variant="muted">
          {t('analytics.clientPanel.longevity.bandCalibrating', { count })}
        </Badge>
      )
    );
  }
  const format = (bound: number | null) => formatHealthMetricValue(metricKey, bound);
  const bounds = { lower: format(band.lower), upper: format(band.upper) };
  // The tooltip names both ends of the range, so it is left out when either is null; the chip
  // itself still shows. A bound of 0 is valid and passes this test.
  const hasBounds = band.lower !== null && band.upper !== null;
  return (
    <span
      title={hasBounds ? t('analytics.clientPanel.longevity.bandRange', bounds) : undefined}
      className="flex"
    >
      <Badge variant={placement === 'inside' ? 'default' : 'info'}>
        {t(`analytics.clientPanel.longevity.band.${placement}`)}
      </Badge>
    </span>
  );
}

/**
 * The band is undefined when the read of the ranges has no entry for the metric; the tile then
 * shows no chip.
 */
interface LongevityTileProps {
  label: string;
  summary: MetricSummary;
  band: MetricBandState | undefined;
}

function LongevityTile({ label, summary, band }: LongevityTileProps) {
  const unitSystem = useUnitSystem();
  const { key, current, percentChange, trend, timeSeries } = summary;
  // The colour follows the trend and not the sign of the change, because for some metrics a fall
  // is the improvement. A change of null is left out, while 0 is shown. The rows for chart and
  // chip have a fixed height, so tiles side by side stay aligned when one of them lacks a chip.
  return (
    <div className="flex min-w-0 flex-col items-start gap-0.5">
      <p title={label} className="max-w-full truncate text-2xs text-foreground-muted">
        {label}
      </p>
      <p className="figures whitespace-nowrap font-semibold">
        {formatHealthMetricValue(key, current, null, unitSystem)}
      </p>
      <p
        className={cn(
          'figures flex h-5 items-center gap-2 text-2xs text-foreground-muted',
          trend === 'improving' && 'text-success-ink',
          trend === 'declining' && 'text-danger-ink',
        )}
      >
        <SeriesLine values={timeSeries} width={60} height={18} emptyText="" className="" />
        {percentChange !== null && signedPercent(percentChange)}
      </p>
      <div className="flex h-5">
        <TileBandChip state={band} />
      </div>
    </div>
  );
}

export function LongevitySection({ clientId }: { clientId: string }) {
  const { t } = useTranslation();
  const metricLabel = useMetricLabel();
  const { health, summaries } = useLongevity(clientId);
  // One read covers all the longevity metrics, and each tile then looks up its own state by key.
  const bands = useMetricBands(clientId, LONGEVITY_KEYS);
  // Fetches the ranges again after a lost connection returns.
  useRefetchOnReconnect(bands.refetch);
  // An incomplete read doesn't hide the section: a compact notice with a retry stands above the
  // tiles that could be filled. Inside each category the summaries keep their order.
  return (
    <ReadView read={health}>
      {({ incomplete }) => (
        <Stack>
          <Muted>{t('analytics.clientPanel.longevity.basis')}</Muted>
          {incomplete && (
            <ErrorState
              variant="compact"
              message={t('health.incomplete')}
              onRetry={() => void health.refetch()}
            />
          )}
          <Columns>
            {LONGEVITY_CATEGORIES.map((category) => (
              <Group
                key={category}
                title={t(`analytics.clientPanel.longevity.category.${category}`)}
              >
                <div className="grid grid-cols-3 gap-3">
                  {summaries
                    .filter((summary) => summary.category === category)
                    .map((summary) => (
                      <LongevityTile
                        key={summary.key}
                        label={metricLabel({
                          key: `health.${summary.key}`,
                          fallback: summary.label,
                        })}
                        summary={summary}
                        band={bands.byKey.get(summary.key)}
                      />
                    ))}
                </div>
              </Group>
            ))}
          </Columns>
        </Stack>
      )}
    </ReadView>
  );
}
