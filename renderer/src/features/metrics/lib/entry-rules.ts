/** Who may type or delete a metric's values, and how they are listed. */
import type { MetricDetailEntry, MetricDetailKeySeries } from '@shared/activity/metric-detail';
import { groupBy } from '@shared/core/group-by';
import { localClock } from '@shared/days/zoned-clock';
import { HUMAN_SOURCE_TYPES, hasMeasuredTime } from '@shared/metrics/active-sources';
import { metricIsSensorFed } from '@shared/metrics/catalogue';
import { DAILY_MIRROR_ROW_PREFIX } from '@shared/metrics/daily-mirror';
import { type MetricDisplayProfile, metricDisplayFor } from '@shared/metrics/display';
import { compareMetricInstantsDescending } from '@shared/metrics/metric-window';

/** The server refuses to delete a device's rows, and a computed value is nobody's entry. */
const UNDELETABLE_SOURCE_TYPES = ['apple_health', 'health_connect', 'device', 'formula'];

export const ENTRY_REVEAL_STEP = 10;

export type ValuesMode = 'entries' | 'dayValues';

export interface ManualEntryProbe {
  readonly metricKey: string;
  readonly entries: readonly { readonly sourceType: string }[];
}

/** A day's total from the server replaces its readings, and has no time of its own. */
export const isDayTotal = ({ id }: { readonly id: string }): boolean =>
  id.startsWith(DAILY_MIRROR_ROW_PREFIX);

/** When it was measured on the client's clock, if anybody knows. */
export const measuredClock = (
  entry: Pick<MetricDetailEntry, 'id' | 'measuredAt' | 'sourceType'>,
  timeZone: string,
): string | null | false =>
  hasMeasuredTime(entry.sourceType) &&
  !isDayTotal(entry) &&
  localClock(Date.parse(entry.measuredAt), timeZone);

const allByPeople = ({ entries }: ManualEntryProbe): boolean =>
  entries.every(({ sourceType }) => HUMAN_SOURCE_TYPES.includes(sourceType));

export const canLogManualEntry = (probe: ManualEntryProbe): boolean =>
  !metricIsSensorFed(probe.metricKey) && allByPeople(probe);

export const isUserDeletableEntry = (sourceType: string | null | undefined): boolean =>
  !UNDELETABLE_SOURCE_TYPES.includes(sourceType ?? '');

export function valuesModeFor(
  valuesList: MetricDisplayProfile['valuesList'],
  series?: ManualEntryProbe,
): ValuesMode {
  const display = series && metricDisplayFor(series.metricKey);
  if (display?.valuesList === 'entries' || valuesList === 'entries') return 'entries';
  if (valuesList === 'day_values') return 'dayValues';
  const isTyped = display ? display.handLogged : !series || allByPeople(series);
  return isTyped ? 'entries' : 'dayValues';
}

/** Newest first, by the day that the main process assigned in the client's zone. */
export function groupEntriesByDay(entries: readonly MetricDetailEntry[]) {
  const sorted = entries.toSorted(
    (a, b) =>
      b.day.localeCompare(a.day) || compareMetricInstantsDescending(a.measuredAt, b.measuredAt),
  );
  return [...groupBy(sorted, ({ day }) => day)].map(([day, ofDay]) => ({ day, entries: ofDay }));
}

/** Newest first, each with the source of that day's last entry. */
export function dayValueRows(series: Pick<MetricDetailKeySeries, 'daily' | 'entries'>) {
  const sources = new Map(
    groupEntriesByDay(series.entries).map(({ day, entries }) => [day, entries[0]?.sourceId]),
  );
  return series.daily
    .map(({ day, value }) => ({ day, value, source: sources.get(day) ?? null }))
    .sort((a, b) => b.day.localeCompare(a.day));
}
