/*
 * Lists the sources that delivered a client's values, with the last day, the metrics and the known
 * gaps of each. Below them a button opens a table that grades the catalogue's devices metric by
 * metric. The list depends on the client's data, while the table is built from the fixed catalogue
 * and differs only in its labels, which come from the caller's labelFor.
 */
import { localDayKey } from '@shared/metrics/day-keys';
import { healthSourceDisplayName } from '@shared/metrics/source-names';
import { WEARABLE_SOURCE_CATALOG, type WearablePlatform } from '@shared/metrics/wearable-catalogue';
import type { WearableSourceSummary } from '@shared/metrics/wearable-sources';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { formatDate, NO_VALUE } from '@/lib/format';

/**
 * Typed over all platforms, so a new platform fails the type check until it has a name here.
 */
const PLATFORM_NAMES: Readonly<Record<WearablePlatform, string>> = {
  apple_health: 'Apple Health',
  health_connect: 'Health Connect',
};

const DEVICES = WEARABLE_SOURCE_CATALOG.sources;
/**
 * The table's rows: each metric that at least one device has an entry for, once, in the order
 * first met. One device with a and b and another with b and c give a, b, c.
 */
const ASSESSED_KEYS = [...new Set(DEVICES.flatMap(({ values }) => Object.keys(values)))];

type LabelFor = (metricKey: string) => string;

interface ClientHealthSourcesProps {
  sources: readonly WearableSourceSummary[];
  /** The client's. */
  timeZone: string;
  labelFor: LabelFor;
}

/** Where the values come from, so that what a device never delivers isn't mistaken for an error. */
export function ClientHealthSources({ sources, timeZone, labelFor }: ClientHealthSourcesProps) {
  const { t } = useTranslation();
  // Closed at first, and the table isn't rendered until it is opened.
  const [showsTable, setShowsTable] = useState(false);
  // Sources are keyed by platform and id together, so the same id arriving through two platforms
  // still makes two entries.
  return (
    <section className="flex flex-col items-start gap-2">
      <h3 className="font-semibold">{t('health.sources.title')}</h3>
      {sources.length === 0 && <EmptyNote>{t('health.sources.none')}</EmptyNote>}
      <ul className="flex flex-col gap-3 empty:hidden">
        {sources.map((each) => (
          <Source
            key={`${each.platform} ${each.sourceId}`}
            summary={each}
            // A day's total has no time of its own.
            lastDay={localDayKey(each.lastAt, timeZone)}
            labelFor={labelFor}
          />
        ))}
      </ul>
      <Button
        variant="ghost"
        size="sm"
        className="-ml-2"
        aria-expanded={showsTable}
        onClick={() => setShowsTable(!showsTable)}
      >
        <UIcon name={showsTable ? 'chevron-down' : 'chevron-right'} size={14} />
        {t('health.sources.deviceTable')}
      </Button>
      {showsTable && <DeviceTable labelFor={labelFor} />}
    </section>
  );
}

function Source({
  summary,
  lastDay,
  labelFor,
}: {
  summary: WearableSourceSummary;
  /**
   * A day in the client's zone, worked out by the parent. A reading at 23:30 UTC on 26 August
   * counts as 27 August for a client in Berlin.
   */
  lastDay: string;
  labelFor: LabelFor;
}) {
  const { t } = useTranslation();
  const { source, sourceName, sourceId, platform, metrics, gaps } = summary;
  // The catalogue's name comes first, then the name sent with the data, then one derived from the
  // id. If all three are missing, the markup falls back to a text for unnamed sources.
  const name = source?.name ?? sourceName ?? healthSourceDisplayName(sourceId);
  // A summary without a catalogue source still lists its metrics, with a line saying that the
  // device is unknown. Gaps are keyed by their hint, so two gaps of one source must not share the
  // same hint.
  return (
    <li className="flex flex-col gap-1 text-2xs text-foreground-muted">
      <p className="text-xs">
        <span className="font-medium text-foreground">{name ?? t('health.sources.unnamed')}</span> ·{' '}
        {PLATFORM_NAMES[platform]}
      </p>
      <p className="text-foreground-subtle">
        {t('health.sources.lastAt', { day: formatDate(lastDay) })}
      </p>
      <p>{metrics.map(({ metricKey }) => labelFor(metricKey)).join(' · ')}</p>
      {!source && <p className="text-foreground-subtle">{t('health.sources.unknown')}</p>}
      {gaps.map(({ metric_keys, hint }) => (
        <p key={hint}>
          <span className="font-medium">{metric_keys.map((key) => labelFor(key)).join(', ')}:</span>{' '}
          {t('health.sources.clientHint', { hint })}
        </p>
      ))}
    </li>
  );
}

/**
 * Each cell looks up the row's key in the device's values while destructuring. A device without a
 * grade for that metric shows the placeholder, so a gap in the catalogue stays visible as one.
 * Names are the column keys and must differ between devices.
 */
function DeviceTable({ labelFor }: { labelFor: LabelFor }) {
  const { t } = useTranslation();
  return (
    <table className="w-full text-left text-2xs [&_:is(td,th)]:py-1 [&_:is(td,th)]:pr-2">
      <thead className="border-hairline border-b text-foreground-subtle">
        <tr>
          <td />
          {DEVICES.map(({ name }) => (
            <th key={name} scope="col" className="font-medium">
              {name}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        {ASSESSED_KEYS.map((key) => (
          <tr key={key}>
            <th scope="row" className="font-medium">
              {labelFor(key)}
            </th>
            {DEVICES.map(({ name, values: { [key]: grade } }) => (
              <td key={name} className="text-foreground-muted">
                {grade ? t(`health.sources.grade.${grade}`) : NO_VALUE}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  );
}
