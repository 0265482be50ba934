/** What a client's sensors delivered, as the health panel shows it. */
import type { SharingCategory } from '../sdk/health-consent';
import type { DailyPoint } from './daily-fold';
import type { WearableSourceSummary } from './wearable-sources';

export interface HealthPanelRequest {
  readonly clientId: string;
  /** At once and without the server, whose part is then missing. */
  readonly storedOnly?: boolean | undefined;
}

export interface HealthKeySeries {
  /** As the rows store it, without a domain. */
  readonly metricKey: string;
  readonly category: SharingCategory;
  /** The client's days, oldest first. */
  readonly daily: readonly DailyPoint[];
  readonly latest: DailyPoint;
  /** The names of up to three apps that wrote the values. */
  readonly sources: readonly string[];
  readonly unit: string | null;
}

export interface HealthPanelModel {
  readonly series: readonly HealthKeySeries[];
  /** By bare key, for the summary of last night. */
  readonly nightDaily: Readonly<Record<string, readonly DailyPoint[]>>;
  readonly nightLatest: { readonly measuredAt: string; readonly sourceId: string | null } | null;
  readonly sources: readonly WearableSourceSummary[];
  /** The bare keys that the client doesn't share with this viewer. */
  readonly withheld: readonly string[];
  /** The server couldn't be asked, so the readings that only it keeps are missing. */
  readonly incomplete: boolean;
}
