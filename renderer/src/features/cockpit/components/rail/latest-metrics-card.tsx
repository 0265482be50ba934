/*
 * Lists the body metrics of the rail as rows that open the progress panel. With a comparison, each
 * row has the current value, its change, a trend icon and a sparkline, and sparse data is pointed
 * out. Without one, it falls back to the latest values alone. Both lists take their names and
 * formats from the same hook, and if the chosen list is empty, NoMetrics explains why.
 */
import type { ComparisonRailResult } from '@shared/activity/comparison-rail';
import type { LatestMetric } from '@shared/activity/status-rail';
import { useTranslation } from 'react-i18next';
import { Sparkline, UIcon } from '@/components/ui';
import { useMetricCaptions } from '../../hooks/use-metric-captions';
import { isSparselySampled } from '../../lib/comparison-texts';
import { Delta, Note } from '../figures';
import { NoMetrics } from '../no-metrics';
import { RailButton, RailCard } from './rail-card';

/**
 * The flat icon also stands in for a missing trend. The two differ by the title, which is set only
 * when there is a trend.
 */
const TREND_ICONS = { up: 'arrow-up', down: 'arrow-down', flat: 'minus' } as const;

interface LatestMetricsCardProps {
  clientId: string;
  /** Shown only when there is no comparison at all. */
  latest: readonly LatestMetric[];
  /**
   * Undefined, not an empty list of metrics, is what switches to the latest values.
   */
  comparison: ComparisonRailResult | undefined;
  onOpen: () => void;
}

/** Body metrics have no better direction, so nothing here is toned. */
export function LatestMetricsCard({
  clientId,
  latest,
  comparison,
  onOpen,
}: LatestMetricsCardProps) {
  const { t } = useTranslation();
  const metricOf = useMetricCaptions();
  // Without a comparison both are undefined and count as equal. That has no effect, since the
  // trend words are used only in the comparison rows.
  const { end, today } = comparison?.window ?? {};
  // A window that ends today describes a trend that still runs; one that ends earlier gets the
  // wording for the past.
  const trendWords = end === today ? 'trend' : 'pastTrend';
  // The presence of the comparison decides, not its length. If it has no metrics, the card shows
  // the reason for that, even if there are latest values.
  const rows = comparison
    ? comparison.metrics.map((card) => {
        const { name, format } = metricOf(card.metric_key, card.unit);
        const { value, daysWithData } = card.comparison;
        const { trend } = card.trend;
        // A boolean answer of false is a real "no", so the test has to be against null. Only
        // without a boolean does the text answer count. The result goes to the formatter next to
        // the current number.
        const answer =
          card.latestBoolean === null
            ? card.latestText
            : t(card.latestBoolean ? 'common.yes' : 'common.no');
        return (
          <RailButton key={card.metric_key} panel="progress" onClick={onOpen}>
            <span className="min-w-0 flex-1">
              <span className="flex items-center gap-2">
                <span title={name} className="line-clamp-2 flex-1 text-foreground-muted">
                  {name}
                </span>
                <span className="figures max-w-28 truncate font-medium">
                  {format(value.current, 1, answer)}
                </span>
                <Delta value={value} format={(delta) => format(delta, 2)} />
                <UIcon
                  name={TREND_ICONS[trend ?? 'flat']}
                  size={12}
                  title={trend ? t(`clients.cockpit.${trendWords}.${trend}`) : undefined}
                  className="text-foreground-subtle"
                />
              </span>
              {isSparselySampled(card, comparison.window.prevLength) && (
                <span className="block text-2xs text-foreground-subtle">
                  {t('clients.cockpit.compare.daysWithData', {
                    days: daysWithData,
                    total: card.series.length,
                  })}
                </span>
              )}
              <Sparkline
                values={card.series}
                width={200}
                height={14}
                label={name}
                className="my-1 block w-full text-foreground-muted"
              />
            </span>
          </RailButton>
        );
      })
    : latest.map(({ metric_key, value_number, value_text }) => {
        // These entries are read without a unit, so the caption is looked up by the key alone.
        const { name, format } = metricOf(metric_key);
        return (
          <RailButton key={metric_key} panel="progress" onClick={onOpen}>
            <span className="line-clamp-2 flex-1 text-foreground-muted">{name}</span>
            <span className="figures font-medium">{format(value_number, 1, value_text)}</span>
          </RailButton>
        );
      });
  return (
    <RailCard icon="chart-line" title={t('clients.cockpit.metricsTitle')}>
      {rows.length > 0 ? (
        rows
      ) : (
        <Note>
          <NoMetrics clientId={clientId} />
        </Note>
      )}
    </RailCard>
  );
}
