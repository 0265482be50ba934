import type { EngagementOverview } from '@shared/analytics/engagement-overview';
import type { RollupRecord } from '@shared/analytics/portfolio-rollup';
import { mean } from '@shared/core/numbers';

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
