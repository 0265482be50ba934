/** The latest value of many metrics, each against the client's own usual range. */

import type { MetricBand, MetricMarker } from '../metrics/band';
import type { MetricBandKey } from '../metrics/band-keys';
import type { MetricConsentDecision } from '../metrics/consent';
import type { SharingCategory } from '../sdk/health-consent';
import type { MetricViewer } from './metric-detail';

export const METRIC_BANDS_DEFAULT_DAYS = 28;
export const METRIC_BANDS_MAX_DAYS = 90;

export interface MetricBandsArgs extends MetricViewer {
  readonly clientUserId: string;
  readonly metricKeys: readonly string[];
  readonly days?: number;
}

export interface MetricBandState extends MetricBandKey {
  /** The latest whole day with a value; empty when there is none or the key is withheld. */
  readonly day: string;
  readonly value: number | null;
  readonly band: MetricBand;
  readonly marker: MetricMarker;
  readonly daysUntilBand: number;
  readonly placement: 'above' | 'inside' | 'below' | null;
  readonly consent: MetricConsentDecision['verdict'];
  readonly withheld: boolean;
  readonly consentCategory: SharingCategory | null;
}

export interface MetricBandsResult {
  readonly clientUserId: string;
  readonly timeZone: string;
  readonly today: string;
  /** In request order, one per canonical key. */
  readonly keys: readonly MetricBandState[];
}
