import type { EngagementCounts, RollupRecord } from '@shared/analytics/portfolio-rollup';
import { mean } from '@shared/core/numbers';

const ACTIVE_SCORE = 40;

export interface ClientEngagement extends EngagementCounts {
  readonly clientName: string;
  /** A whole number from 0 to 100; 0 without data. */
  readonly score: number;
  readonly hasData: boolean;
}

/** A client without data is neither active nor inactive, and does not lower the average. */
export function engagementSummary(clients: readonly ClientEngagement[]) {
  const scores = clients.filter(({ hasData }) => hasData).map(({ score }) => score);
  const active = scores.filter((score) => score >= ACTIVE_SCORE).length;
  return {
    active,
    inactive: scores.length - active,
    noData: clients.length - scores.length,
    avgScore: mean(scores) ?? 0,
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
