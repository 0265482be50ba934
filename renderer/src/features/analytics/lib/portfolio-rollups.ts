import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import type { PortfolioRollups, RollupRecord } from '@shared/analytics/portfolio-rollup';
import { mean, sum } from '@shared/core/numbers';
import { addDays, eachDay, isoMonday } from '@shared/days/civil-day';

export const ACTIVE_SCORE = 40;

/** A client without data is neither active nor inactive, and does not lower the average. */
export function engagementSummary({ totalClients, scores }: EngagementOverview) {
  const active = scores.filter((score) => score >= ACTIVE_SCORE).length;
  return {
    active,
    inactive: scores.length - active,
    noData: totalClients - scores.length,
    avgScore: mean(scores),
  };
}

/**
 * The volume per week, up to the last that is over: the running one would look like a fall. A week
 * without any training has no row, and a line would skip it.
 */
export function finishedWeeks(trend: PortfolioRollups['training-volume']['trend'], today: string) {
  const [first] = trend;
  if (!first) return [];
  return eachDay(isoMonday(first.at), addDays(isoMonday(today), -1))
    .filter((_, index) => index % 7 === 0)
    .map((monday) => {
      const ofWeek = trend.filter(({ at }) => isoMonday(at) === monday);
      return { monday, volume: sum(ofWeek.map(({ value }) => value)) };
    });
}

export interface NamedRecord extends RollupRecord {
  readonly clientName: string;
}

/** The heaviest record per client, exercise and machine. `records` come heaviest first. */
export function splitRecords(records: readonly RollupRecord[], nameOf: (id: string) => string) {
  const best = new Map<string, NamedRecord>();
  for (const record of records) {
    const key = [record.clientId, record.exerciseId, record.equipmentVariantId].join('/');
    if (!best.has(key)) best.set(key, { ...record, clientName: nameOf(record.clientId) });
  }
  const all = [...best.values()];
  return {
    aggregateRecords: all.filter(({ equipmentVariantId }) => !equipmentVariantId),
    machineRecords: all.filter(({ equipmentVariantId }) => equipmentVariantId),
  };
}
