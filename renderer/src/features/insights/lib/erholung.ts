/** The recovery tile's rules, for the pillar row and the recovery tab alike. */
import {
  ERHOLUNG_REASON_NEEDS_NIGHTS,
  ERHOLUNG_REASON_NEEDS_WEARABLE,
  type ErholungDay,
  type InsightsErholungPayload,
} from '@shared/insights/recovery';
import {
  METRIC_BAND_RULE,
  type MetricBand,
  metricBandAt,
  metricBandPlacement,
} from '@shared/metrics/band';
import type { PillarPlacement, PillarTileState } from '@/features/metrics/lib/pillar-tile-state';
import type { Translate } from './translate';

/** An unscored day stays null, which the band leaves out. A zero would drag the band down. */
export const scoresByDay = (series: readonly ErholungDay[]) =>
  new Map(series.map(({ day, score }) => [day, score]));

export const erholungScoreBand = (series: readonly ErholungDay[], day: string | null): MetricBand =>
  metricBandAt(scoresByDay(series), day ?? '');

/** The rule of the trend's markers, so that the chip and the chart always agree. */
export const erholungPlacement = metricBandPlacement;

export const erholungWithoutHrv = (pack: InsightsErholungPayload): boolean =>
  pack.recovery_basis === 'rhr_and_sleep';

export function erholungTileState(
  { today, min_nights }: InsightsErholungPayload,
  band: MetricBand,
  placement: PillarPlacement,
  t: Translate,
): PillarTileState {
  if (today?.reason === ERHOLUNG_REASON_NEEDS_WEARABLE)
    return { kind: 'needsWearable', text: t('erholung.needsWearable') };
  if (today?.reason === ERHOLUNG_REASON_NEEDS_NIGHTS)
    return {
      kind: 'counter',
      text: t('erholung.needsNights', { count: today.nights_needed ?? min_nights }),
    };
  return {
    kind: 'value',
    score: today?.score ?? null,
    bandChip: placement
      ? t(`erholung.band.${placement}`)
      : t('erholung.bandFrom', { count: METRIC_BAND_RULE.minValues }),
    bandLower: band.lower,
    bandUpper: band.upper,
  };
}
