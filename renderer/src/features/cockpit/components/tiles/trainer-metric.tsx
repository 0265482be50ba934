/*
 * Draws one metric of one client as a button, with the metric's name above and either its reading
 * or the reason for a gap below. The query's data and error are first narrowed to a single `shown`
 * value, whose kind then picks the text and the tooltip. A click hands the metric key back to the
 * caller, whether or not there is a reading.
 */
import { useTranslation } from 'react-i18next';
import { useMetricTile } from '@/features/metrics/hooks/use-metric-detail';
import { useMetricFormat } from '@/features/metrics/hooks/use-metric-format';
import { formatPastDay } from '@/lib/format/dates';
import { tileReading } from '../../lib/tile-reading';

/**
 * Holds a text for each kind other than 'reading'. A new kind from `tileReading` needs an entry
 * here too, because the markup looks its text up by kind.
 */
const GAP_TEXTS = {
  loading: 'common.loading',
  failed: 'clients.trainerMetrics.failed',
  noData: 'clients.trainerMetrics.noData',
  notShared: 'health.consent.notShared',
  unknown: 'health.consent.unknown',
} as const;

interface TrainerMetricProps {
  clientId: string;
  metricKey: string;
  onOpen: (metricKey: string) => void;
}

export function TrainerMetric({ clientId, metricKey, onOpen }: TrainerMetricProps) {
  const { t, i18n } = useTranslation();
  const format = useMetricFormat();
  const name = format.name(metricKey);
  const { data, error } = useMetricTile(clientId, metricKey);
  // An error wins over data that is still cached, so a failed refetch shows the failure text and
  // not an old reading. With neither of them the tile counts as loading.
  const shown =
    data && !error
      ? tileReading(data, metricKey)
      : ({ kind: error ? 'failed' : 'loading' } as const);

  // Tests the type and not the truthiness, so that 0 is still formatted as an amount and false is
  // written as "No".
  const write = (value: number | boolean) =>
    typeof value === 'boolean'
      ? t(value ? 'clients.progress.form.yes' : 'clients.progress.form.no')
      : format.amount(metricKey, value, i18n.language);
  const { kind } = shown;
  return (
    <button
      type="button"
      title={kind === 'notShared' || kind === 'unknown' ? t(`health.consent.${kind}Body`) : name}
      onClick={() => onOpen(metricKey)}
      className="-mx-2 -my-1 rounded-control px-2 py-1 text-left hover:bg-surface-2"
    >
      <span className="block max-w-40 truncate text-2xs text-foreground-muted">{name}</span>
      <span className="mt-0.5 flex h-6 items-baseline gap-2 whitespace-nowrap text-2xs text-foreground-subtle leading-6">
        {shown.kind === 'reading' ? (
          <>
            <span className="figures font-semibold text-base text-foreground">
              {shown.isMean && 'Ø '}
              {write(shown.value)}
            </span>
            {formatPastDay(shown.day)}
          </>
        ) : (
          t(GAP_TEXTS[shown.kind])
        )}
      </span>
    </button>
  );
}
