/*
 * Shows the client's measured values, with small trend lines above a table of mean, change and
 * days with data. The comparison cards come in through props and are merged once with their
 * captions and formatters, and both the trend lines and the table read these merged rows. Choosing
 * a metric's name hands its key back to the parent, which decides what opens.
 */
import type { MetricComparisonCard } from '@shared/activity/comparison-rail';
import { useTranslation } from 'react-i18next';
import { Sparkline } from '@/components/ui';
import { useMetricCaptions } from '../../hooks/use-metric-captions';
import { Delta } from '../figures';
import { NoMetrics } from '../no-metrics';
import { DomainCard, type DomainFrameProps, DomainTable } from './domain-card';

interface MetricsDomainCardProps extends DomainFrameProps {
  clientId: string;
  /**
   * An empty list drops the trend lines and leaves the table to show its empty notice.
   */
  metrics: readonly MetricComparisonCard[];
  /**
   * Receives the `metric_key` of the chosen row, not its translated name.
   */
  onOpenMetric: (metricKey: string) => void;
}

export function MetricsDomainCard(props: MetricsDomainCardProps) {
  const { clientId, metrics, onOpenMetric, ...frame } = props;
  const { t } = useTranslation();
  const metricOf = useMetricCaptions();
  // The caption is spread last, so its fields win over fields of the same name on the card. The
  // columns below take `name` and `format` from these merged rows.
  const rows = metrics.map((card) => ({ ...card, ...metricOf(card.metric_key, card.unit) }));
  // The `after:absolute after:inset-0` of the button stretches its click area to the nearest
  // positioned ancestor. `rowClassName` makes the row that ancestor; without `relative` there, the
  // area would spread beyond its row. The samples column sets days with data against the length of
  // the series, so 5 days in a series of 7 read "5 / 7".
  return (
    <DomainCard
      {...frame}
      icon="chart-line"
      title={t('clients.domains.metrics.title')}
      links={['progress', 'health']}
      visual={
        rows.length > 0 && (
          <div className="grid grid-cols-3 gap-x-6 gap-y-2 text-2xs text-foreground-muted">
            {rows.map(({ metric_key, name, series }) => (
              <div key={metric_key} className="flex flex-col justify-end">
                <p className="line-clamp-2">{name}</p>
                <Sparkline values={series} height={20} label={name} className="w-full" />
              </div>
            ))}
          </div>
        )
      }
    >
      <DomainTable
        rows={rows}
        rowKey={({ metric_key }) => metric_key}
        rowClassName={() => 'relative'}
        empty={<NoMetrics clientId={clientId} />}
        columns={({ text, figure }) => [
          text('metric', t('common.metric'), ({ metric_key, name }) => (
            <button
              type="button"
              onClick={() => onOpenMetric(metric_key)}
              className="text-left after:absolute after:inset-0 hover:underline"
            >
              {name}
            </button>
          )),
          figure('mean', t('clients.domains.metrics.meanCol'), ({ format, comparison }) =>
            format(comparison.value.current, 1, ''),
          ),
          figure('change', t('clients.domains.metrics.changeCol'), ({ format, comparison }) => (
            <Delta value={comparison.value} format={(delta) => format(delta, 2)} />
          )),
          {
            ...figure(
              'samples',
              t('clients.domains.metrics.samplesCol'),
              ({ comparison, series }) => `${comparison.daysWithData} / ${series.length}`,
            ),
            title: t('clients.domains.metrics.samplesColTitle'),
          },
        ]}
      />
    </DomainCard>
  );
}
