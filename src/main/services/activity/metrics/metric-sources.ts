import { sensorKeys } from '@shared/metrics/catalogue';
import { bareMetricKey } from '@shared/metrics/keys';
import { metricDailyMirrorService } from '../../metrics/daily-mirror-service';
import { readRecentMetricEntries } from '../../metrics/recent-entries';
import { type MetricWindow, metricWindowReader } from '../../metrics/window-reader';
import { sdkStorage } from '../../persistence/sdk-storage';
import { fetchStaffMetricDaily } from './staff-metric-daily';

/** Whether the pull leaves the key's sensor readings on the server. */
export const isOmittedKey = (key: string): boolean => sensorKeys.includes(bareMetricKey(key));

/** Where metric values come from besides the mirror's own rows. */
export const metricSources = {
  ensureDailyMirror: (clientId: string, days: number) =>
    metricDailyMirrorService.ensureRecent(clientId, days),
  /** The zone in which the cached days were cut. */
  dailyMirrorTimeZone: (clientId: string): string | undefined =>
    sdkStorage.getMetricDailyMirrorCoverage(clientId)[0]?.timezone,
  /** Whether the cached days reach this one. */
  hasDailyMirror: (clientId: string, day: string): boolean =>
    sdkStorage.getMetricDailyMirrorCoverage(clientId).some(({ to_day }) => to_day > day),
  fetchDaily: fetchStaffMetricDaily,
  fetchRawEntries: readRecentMetricEntries,
  fetchWindow: (window: MetricWindow) => metricWindowReader.pages(window),
};

export type MetricSources = typeof metricSources;
