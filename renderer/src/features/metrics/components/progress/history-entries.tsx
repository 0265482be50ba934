/*
 * Draws a client's entries across several metrics as one paged list, with its loading, error and
 * empty states. The entries are fetched by the keys of the `metrics` map, matched back to their
 * metric through the canonical key, and flattened into the rows that `EntryRow` draws. Choosing to
 * delete a row stores it in `deleting`, and the dialog is open for as long as a row is stored
 * there.
 */
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { memo, useDeferredValue, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientProgressHistory } from '../../hooks/use-client-progress-history';
import { useMetricFormat } from '../../hooks/use-metric-format';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { DeleteEntryDialog, type DeleteTarget } from '../delete-entry-dialog';
import { EntryRow } from '../entry-row';

/** What the list shows without scrolling. These are drawn at once, the others after the paint. */
const VISIBLE_ROWS = 16;

/**
 * The memoised list compares these props by identity. `metrics` therefore has to be the same map
 * from one render to the next, or each render of the parent redraws the whole list.
 */
interface HistoryEntriesProps {
  clientId: string;
  /** By canonical key. */
  metrics: ReadonlyMap<string, ClientMetric>;
  /** The client doesn't share all of them. */
  isWithheld: boolean;
}

/** The entries of all metrics, newest first. The many small queries beside it don't redraw it. */
export const HistoryEntries = memo(function HistoryEntries({
  clientId,
  metrics,
  isWithheld,
}: HistoryEntriesProps) {
  const { t } = useTranslation();
  const { timezone } = useClientDay(clientId);
  const format = useMetricFormat();
  const history = useClientProgressHistory(clientId, [...metrics.keys()]);
  const [deleting, setDeleting] = useState<DeleteTarget | null>(null);

  // The deferred length lags one render behind when entries arrive. Going from 0 to 50 entries
  // draws 16 first and all 50 in the background render that follows; loading 50 more keeps the
  // first 50 drawn until the other 50 are ready.
  const drawn = Math.max(VISIBLE_ROWS, useDeferredValue(history.entries.length));
  const rows = history.entries.slice(0, drawn).flatMap((entry) => {
    // The raw key is kept for the day calculation below, while the lookup uses its canonical form,
    // because that is how the map is keyed.
    const key = entry.metric_key ?? '';
    const metric = metrics.get(canonicalMetricKey(key));
    const measuredAt = entry.measured_at ?? '';
    // An entry whose metric isn't in the map has no name or format to show, so the empty array
    // removes it from the rows.
    if (!metric) return [];
    // The day follows the metric's own rule and the client's time zone. A row starts a new day
    // where its day differs from that of the row before; the first row has none before it and so
    // starts one too.
    return {
      id: entry.id,
      measuredAt,
      metricName: metric.name,
      value: format.reading(metric.key, entry.value_number, entry.value_boolean),
      day: dayKeyFnFor(key, timezone)(measuredAt),
      sourceType: entry.source_type ?? '',
      sourceId: entry.source_id ?? null,
      notes: entry.notes ?? null,
    };
  });

  // The loading state belongs to the first load only. A later fetch leaves the rows in place and
  // marks the button as loading, and an error is shown above the rows without removing them.
  return (
    <section aria-label={t('clients.progress.entries')} className="min-w-0">
      <h3 className="flex h-8 items-center justify-between border-hairline border-b font-semibold">
        {t('clients.progress.entries')}
        <span className="figures font-normal text-2xs text-foreground-subtle">
          {history.total > 0 &&
            t('clients.progress.shown', { shown: history.entries.length, total: history.total })}
        </span>
      </h3>
      {history.error && (
        <ErrorState
          variant="compact"
          error={history.error}
          onRetry={() => void history.refetch()}
          retryDisabled={history.isFetching}
        />
      )}
      {!history.isLoaded && history.isFetching && <LoadingState />}
      {history.isLoaded && rows.length === 0 && (
        <EmptyState
          icon={isWithheld ? 'lock' : 'chart-line'}
          title={t(isWithheld ? 'health.consent.noneSharedBody' : 'clients.progress.noEntries')}
        />
      )}
      <div className="max-h-120 overflow-y-auto pr-1">
        <ul>
          {rows.map((row, index) => (
            <EntryRow
              key={row.id}
              entry={row}
              timeZone={timezone}
              startsDay={row.day !== rows[index - 1]?.day}
              name={row.metricName}
              value={row.value}
              onDelete={() => setDeleting(row)}
            />
          ))}
        </ul>
        {history.hasNextPage && (
          <Button variant="ghost" size="sm" loading={history.isFetching} onClick={history.loadMore}>
            {t('clients.progress.loadMore')}
          </Button>
        )}
      </div>
      {deleting && (
        <DeleteEntryDialog entry={deleting} timeZone={timezone} onClose={() => setDeleting(null)} />
      )}
    </section>
  );
});
