/*
 * Shows the latest value of each listed metric beside the list of all entries, and leads from
 * there to the detail dialog or, through `onLog`, to the parent's logging form. A value can come
 * from three places: the latest entry, the day's total from the metric's own tile, or the daily
 * values that one bands request returns for several device metrics. The entries load first,
 * because both the permission checks and the choice of keys for the bands request wait for them.
 * `useLatestValue` then decides per row which source is shown.
 */
import { METRIC_BANDS_MAX_DAYS, type MetricBandState } from '@shared/activity/metric-bands';
import { dailyAggFor, metricIsMeasured, metricIsSensorFed } from '@shared/metrics/catalogue';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDate } from '@/lib/format';
import { type MetricEntry, useLatestEntries } from '../../hooks/use-client-progress-history';
import { useHealthConsent } from '../../hooks/use-health-consent';
import { useLoggableMetrics } from '../../hooks/use-loggable-metrics';
import { useMetricBands } from '../../hooks/use-metric-bands';
import { useMetricTile } from '../../hooks/use-metric-detail';
import { useMetricFormat } from '../../hooks/use-metric-format';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { isMetricWithheld } from '../../lib/metric-settings';
import { MetricDetailDialog } from '../metric-detail-dialog';
import { HistoryEntries } from './history-entries';

interface HistoryTabProps {
  clientId: string;
  metrics: readonly ClientMetric[];
  isLogging: boolean;
  onLog: (metric: ClientMetric) => void;
}

/** Each metric's latest value beside the entries of all. */
export function HistoryTab({ clientId, metrics, isLogging, onLog }: HistoryTabProps) {
  const { t } = useTranslation();
  // Metrics without a key are left out, and of two with the same key the later one stays. The map
  // is memoised because `HistoryEntries` is too: a new map on every render would make it redraw
  // each time.
  const byKey = useMemo(
    () => new Map(metrics.flatMap((metric) => (metric.key ? [[metric.key, metric]] : []))),
    [metrics],
  );
  const latest = useLatestEntries(clientId, [...byKey.keys()]);
  // A permission check visits all rows of its key, so the values don't queue up behind them.
  const checked = latest.isLoading ? [] : metrics;
  const { loggable, fromDevices, ...permissions } = useLoggableMetrics(clientId, checked);
  const { state: consent } = useHealthConsent(clientId);
  const withheld = metrics.filter(({ definition }) => isMetricWithheld(definition, consent));
  // The key of the metric in the detail dialog. Null means closed; the dialog component itself
  // stays mounted.
  const [openKey, setOpenKey] = useState<string | null>(null);
  const { reading } = useMetricFormat();
  // A metric that is switched off stays listed as long as it has an entry, so past values remain
  // reachable. One without a key is not listed, since no value could be looked up for it.
  const listed = metrics.filter(
    ({ key, setting }) => key && (setting?.is_enabled || latest.byKey.get(key)),
  );
  // What devices send may be only on the server, which is asked once for all.
  const elsewhere = listed
    .map(({ key }) => key)
    .filter((key) => metricIsMeasured(key) && !hasTotals(key, latest.byKey.get(key)));
  // The request is held back until the entries are in, because `hasTotals` depends on them. Before
  // that, steps would look like a metric without an entry and be asked for here, although their
  // own tile supplies the total once an entry is known.
  const measured = useMetricBands(clientId, elsewhere, !latest.isLoading, METRIC_BANDS_MAX_DAYS);
  // The map is tested and not `metrics`, so a client whose metrics all lack a key gets the empty
  // state as well.
  if (byKey.size === 0)
    return (
      <EmptyState
        icon="chart-line"
        title={t('clients.progress.noMetrics')}
        description={t('clients.progress.noMetricsHint')}
      />
    );

  const loggableAs = (key: string) => loggable.find((metric) => metric.key === key);
  // Not the first that is open: what is typed unseen every week would become another metric's value.
  const usual = metrics.find(({ key }) => key && !metricIsSensorFed(key));
  // One notice stands for both sources. A permission error takes precedence over an error of the
  // entries, and the retry asks for both again whichever of them failed.
  const failure = permissions.error ?? latest.error;
  return (
    <div className="flex flex-col gap-4">
      {failure && (
        <ErrorState
          variant="compact"
          error={failure}
          onRetry={() => void Promise.all([permissions.retry(), latest.refetch()])}
        />
      )}
      <Button
        // Beside the panel's views. Only hidden, so that the keyboard comes back to it.
        hidden={isLogging}
        variant="secondary"
        size="sm"
        className="absolute top-0 right-0"
        disabled={loggable.length === 0}
        onClick={() => usual && onLog(usual)}
      >
        <UIcon name="plus" size={14} />
        {t('clients.progress.logEntry')}
      </Button>
      <div className="grid grid-cols-1 gap-6 @min-[1000px]:grid-cols-[400px_minmax(0,1fr)]">
        <section aria-label={t('clients.progress.latest')}>
          <h3 className="flex h-8 items-center border-hairline border-b font-semibold">
            {t('clients.progress.latest')}
          </h3>
          {listed.length === 0 && !latest.isLoading && (
            <EmptyNote className="pt-2">{t('clients.progress.noneTracked')}</EmptyNote>
          )}
          <ul>
            {listed.map((metric) => (
              <LatestRow
                key={metric.definition.id}
                clientId={clientId}
                metric={metric}
                entry={latest.byKey.get(metric.key)}
                measured={measured.byKey.get(metric.key)}
                reading={reading}
                isWithheld={withheld.includes(metric)}
                onOpen={() => setOpenKey(metric.key)}
                onLog={loggable.includes(metric) ? () => onLog(metric) : undefined}
                isFromDevice={fromDevices.includes(metric)}
              />
            ))}
          </ul>
        </section>
        <HistoryEntries clientId={clientId} metrics={byKey} isWithheld={withheld.length > 0} />
      </div>
      <MetricDetailDialog
        clientId={clientId}
        metricKey={openKey}
        onClose={() => setOpenKey(null)}
        canLog={(key) => Boolean(loggableAs(key))}
        onLogEntry={(key) => {
          // Looked up again at the moment of the click, because permissions may have changed while
          // the dialog was open. The dialog closes in either case, but the form opens only if the
          // metric can still be logged.
          const metric = loggableAs(key);
          setOpenKey(null);
          if (metric) onLog(metric);
        }}
      />
    </div>
  );
}

/**
 * What adds up over a day is its total there, as on every other screen: watch and phone each have an
 * entry for the same steps, and a glass of water is only a part.
 */
const hasTotals = (key: string, entry: MetricEntry | null | undefined) =>
  Boolean(entry) && dailyAggFor(key) === 'sum';

/**
 * Picks what a row shows and the day it belongs to. Undefined means the value isn't known yet,
 * null that there is no entry and nothing from the server to replace it.
 */
function useLatestValue({ clientId, metric: { key }, entry, measured }: LatestRowProps) {
  const { timezone } = useClientDay(clientId);
  const addsUp = hasTotals(key, entry);
  // The hook runs for each row, as hooks must, and the last argument decides whether it asks for
  // anything. Only metrics that add up over a day and have an entry need a request of their own.
  const { data, isLoading } = useMetricTile(clientId, key, addsUp);
  // The entry is held back while the total loads. Otherwise the count of a single device would
  // appear first and then jump to the day's total.
  if (addsUp && isLoading) return undefined;
  const day = dayKeyFnFor(key, timezone)(entry?.measured_at ?? '');
  // Taking the last element relies on the daily list running from the oldest day to the newest.
  const latest = addsUp ? data?.keys[0]?.daily.at(-1) : measured;
  // A total replaces the entry outright. Any other daily value has to be from a later day: with an
  // entry from 2026-08-24 the server's value for 2026-08-25 is shown, but with an entry from
  // 2026-08-25 the entry stays, because it is a real reading and not the day's summary. If the
  // total couldn't be fetched or has no days, the entry is the fallback.
  return latest && (addsUp || latest.day > day)
    ? { day: latest.day, value_number: latest.value, value_boolean: null }
    : entry && { ...entry, day };
}

interface LatestRowProps {
  clientId: string;
  metric: ClientMetric;
  /**
   * Null and undefined are not interchangeable. `LatestRow` says that a metric isn't shared only
   * on null, so a value that is still loading isn't mistaken for a withheld one.
   */
  entry: MetricEntry | null | undefined;
  measured: MetricBandState | undefined;
  reading: ReturnType<typeof useMetricFormat>['reading'];
  isWithheld: boolean;
  onOpen: () => void;
  /**
   * Undefined where the metric can't be logged; the row then has no plus button.
   */
  onLog: (() => void) | undefined;
  isFromDevice: boolean;
}

function LatestRow(props: LatestRowProps) {
  const { metric, reading, isWithheld, onOpen, onLog, isFromDevice } = props;
  const { t } = useTranslation();
  const entry = useLatestValue(props);
  // Used both as the icon's label and as its tooltip, so the reason is there with and without a
  // pointer.
  const closed = t('clients.progress.closedByDevice', { metric: metric.name });
  return (
    <li className="flex h-8 items-center gap-3">
      <button
        type="button"
        title={metric.name}
        onClick={onOpen}
        className="-mx-2 flex h-full min-w-0 flex-1 items-center gap-3 rounded-control px-2 text-left hover:bg-surface-2"
      >
        <span className="flex-1 truncate font-medium">{metric.name}</span>
        <span className="figures whitespace-nowrap">
          {entry === null && isWithheld
            ? t('health.consent.notShared')
            : reading(metric.key, entry?.value_number, entry?.value_boolean)}
        </span>
        <span className="figures w-18 text-right text-2xs text-foreground-subtle">
          {entry && formatDate(entry.day, '')}
        </span>
      </button>
      <span className="flex w-6 items-center justify-center">
        {onLog && (
          <GlyphButton
            icon="plus"
            label={t('clients.progress.logFor', { metric: metric.name })}
            onClick={onLog}
          />
        )}
        {isFromDevice && (
          <UIcon
            name="watch"
            size={14}
            className="text-foreground-subtle"
            label={closed}
            title={closed}
          />
        )}
      </span>
    </li>
  );
}
