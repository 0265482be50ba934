/*
 * Shows a grid of buttons, one for each metric key in the view's data, with the latest value and a
 * small curve. A click only reports the key through `onOpenKey`; the tile of the metric now on the
 * page is marked by `aria-current`, which its styles also read.
 */
import { useTranslation } from 'react-i18next';
import { Sparkline } from '@/components/ui';
import { useMetricFormat } from '../../hooks/use-metric-format';
import type { MetricView } from '../../lib/metric-view';

/**
 * Counts recorded days, not calendar days: of 20 values the last 14 are drawn, of 5 all 5.
 */
const SPARK_VALUES = 14;

interface MeasurementTilesProps {
  view: MetricView;
  onOpenKey: (metricKey: string) => void;
}

/** Every circumference; a tile opens its own page. */
export function MeasurementTiles({ view, onOpenKey }: MeasurementTilesProps) {
  const { t } = useTranslation();
  const format = useMetricFormat();
  // The last element of `daily` is taken as the latest value. A key without values keeps its tile
  // with the format for null, and a curve needs at least two.
  return (
    <div className="grid grid-cols-2 gap-2 min-[700px]:grid-cols-3">
      {view.data.keys.map(({ metricKey, daily }) => (
        <button
          key={metricKey}
          type="button"
          title={t('clients.metricDetail.tiles.open')}
          aria-current={metricKey === view.subject.metricKey}
          onClick={() => onOpenKey(metricKey)}
          className="flex items-center justify-between gap-2 rounded-card border border-hairline px-3 py-1.5 text-left hover:bg-surface-2 aria-[current=true]:border-edge aria-[current=true]:bg-surface-2"
        >
          <span className="min-w-0">
            <span className="block truncate text-2xs text-foreground-muted">
              {format.name(metricKey)}
            </span>
            <span className="figures font-medium">
              {format.value(metricKey, daily.at(-1)?.value ?? null)}
            </span>
          </span>
          {daily.length > 1 && (
            <Sparkline
              values={daily.slice(-SPARK_VALUES).map(({ value }) => value)}
              width={90}
              height={18}
              className="shrink-0 text-foreground-muted"
            />
          )}
        </button>
      ))}
    </div>
  );
}
