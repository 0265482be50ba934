import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { canonicalMetricKey } from '@shared/metrics/keys';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { formatDate } from '@/lib/format';
import {
  type MetricEntry,
  useClientProgressLogPermissions,
  useLatestEntries,
} from '../../hooks/use-client-progress-history';
import type { ClientMetric } from '../../hooks/use-progress-metadata';
import { useReadingLabel } from '../../hooks/use-reading-label';
import { MetricDetailDialog } from '../metric-detail-dialog';
import { HistoryEntries } from './history-entries';
import { LogEntryForm } from './log-entry-form';

interface HistoryTabProps {
  clientId: string;
  metrics: readonly ClientMetric[];
}

const keyOf = ({ definition }: ClientMetric) => canonicalMetricKey(definition.metric_key ?? '');

/** Each metric's latest value, all entries, and the form for a new one. */
export function HistoryTab({ clientId, metrics }: HistoryTabProps) {
  const { t } = useTranslation();
  const { canCreate } = useTablePermission('metric_entries');
  // A metric without a key can't have entries.
  const keyed = metrics.filter(keyOf);
  const byKey = new Map(keyed.map((metric) => [keyOf(metric), metric]));
  const latest = useLatestEntries(clientId, [...byKey.keys()]);
  const permissions = useClientProgressLogPermissions(clientId, canCreate ? [...byKey.keys()] : []);
  const [openKey, setOpenKey] = useState<string | null>(null);
  const [logging, setLogging] = useState<ClientMetric>();
  if (keyed.length === 0)
    return <EmptyState icon="chart-line" title={t('clients.progress.noMetrics')} />;

  const loggable = keyed.filter((metric) => permissions.allowedKeys.has(keyOf(metric)));
  const listed = keyed.filter(
    (metric) => metric.setting?.is_enabled || latest.byKey.get(keyOf(metric)),
  );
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
      {logging ? (
        <LogEntryForm
          key={logging.definition.id}
          clientId={clientId}
          metrics={loggable}
          initialMetricId={logging.definition.id}
          onClose={() => setLogging(undefined)}
        />
      ) : (
        canCreate && (
          <Button
            variant="secondary"
            size="sm"
            className="self-start"
            disabled={loggable.length === 0}
            onClick={() => setLogging(loggable[0])}
          >
            <UIcon name="plus" size={14} />
            {t('clients.progress.logEntry')}
          </Button>
        )
      )}
      <div className="grid grid-cols-1 gap-6 @min-[860px]:grid-cols-[340px_minmax(0,1fr)]">
        <section aria-label={t('clients.progress.latest')}>
          <h3 className="flex h-8 items-center border-hairline border-b font-semibold">
            {t('clients.progress.latest')}
          </h3>
          {listed.length === 0 && !latest.isLoading && (
            <p className="pt-2 text-foreground-muted">{t('clients.progress.noneTracked')}</p>
          )}
          <ul>
            {listed.map((metric) => (
              <LatestRow
                key={metric.definition.id}
                clientId={clientId}
                metric={metric}
                entry={latest.byKey.get(keyOf(metric))}
                onOpen={() => setOpenKey(keyOf(metric))}
                onLog={loggable.includes(metric) ? () => setLogging(metric) : undefined}
              />
            ))}
          </ul>
        </section>
        <HistoryEntries clientId={clientId} metrics={byKey} />
      </div>
      <MetricDetailDialog
        clientId={clientId}
        metricKey={openKey}
        onClose={() => setOpenKey(null)}
        canLog={(key) => permissions.allowedKeys.has(key)}
        onLogEntry={(key) => {
          setOpenKey(null);
          setLogging(byKey.get(key));
        }}
      />
    </div>
  );
}

interface LatestRowProps {
  clientId: string;
  metric: ClientMetric;
  entry: MetricEntry | null | undefined;
  onOpen: () => void;
  onLog: (() => void) | undefined;
}

function LatestRow({ clientId, metric, entry, onOpen, onLog }: LatestRowProps) {
  const { t } = useTranslation();
  const { timezone } = useClientDay(clientId);
  const readingLabel = useReadingLabel();
  return (
    <li className="flex h-8 items-center gap-3">
      <button
        type="button"
        title={metric.name}
        onClick={onOpen}
        className="-mx-2 flex h-full min-w-0 flex-1 items-center gap-3 rounded-control px-2 text-left hover:bg-surface-2"
      >
        <span className="flex-1 truncate font-medium">{metric.name}</span>
        <span className="figures whitespace-nowrap">{readingLabel(metric.definition, entry)}</span>
        <span className="figures w-18 text-right text-2xs text-foreground-subtle">
          {entry?.measured_at &&
            formatDate(dayKeyFnFor(keyOf(metric), timezone)(entry.measured_at))}
        </span>
      </button>
      <span className="flex w-6">
        {onLog && (
          <GlyphButton
            icon="plus"
            label={t('clients.progress.logFor', { metric: metric.name })}
            onClick={onLog}
          />
        )}
      </span>
    </li>
  );
}
