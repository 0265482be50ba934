import { logger } from '@main/logger';
import { isRecord, parseJson } from '@shared/core/guards';
import { isDailyMirrorKey, isDailyMirrorSource } from '@shared/metrics/daily-mirror';
import type { StoredChange } from '../store/analytics-revisions';

/** A raw reading changed: the daily values of its day may be stale. */
export interface MetricDailyRawChange {
  readonly subjectId: string;
  readonly companyId: string | null;
  readonly measuredAt: string;
}

type Listener = (changes: readonly MetricDailyRawChange[]) => void;

let metricDailyRawChanged: Listener | null = null;

/** The daily metric mirror listens here while it runs. */
export function setMetricDailyRawListener(listener: Listener): () => void {
  metricDailyRawChanged = listener;
  return () => {
    if (metricDailyRawChanged === listener) metricDailyRawChanged = null;
  };
}

function noticeOf(text: string | undefined): MetricDailyRawChange | null {
  const row = text === undefined ? undefined : parseJson(text);
  if (!isRecord(row)) return null;
  const { user_id, company_id, measured_at, metric_key, source_type } = row;
  if (typeof user_id !== 'string' || typeof measured_at !== 'string') return null;
  if (!isDailyMirrorKey(metric_key) || !isDailyMirrorSource(source_type)) return null;
  return {
    subjectId: user_id,
    companyId: typeof company_id === 'string' ? company_id : null,
    measuredAt: measured_at,
  };
}

/**
 * Called after a write has committed. Both states of a row count: a value that moved to another day
 * changes the day it left as well.
 */
export function notifyMetricDailyRawChanges(table: string, changes: readonly StoredChange[]): void {
  if (table !== 'metric_entries' || !metricDailyRawChanged) return;
  const notices = new Map<string, MetricDailyRawChange>();
  for (const { before, after } of changes) {
    for (const notice of [noticeOf(before), noticeOf(after)]) {
      if (notice) notices.set(JSON.stringify(notice), notice);
    }
  }
  if (notices.size === 0) return;
  try {
    metricDailyRawChanged([...notices.values()]);
  } catch (error) {
    // The write has been committed, so its caller must not see a failure.
    logger.warn('[DailyMetrics] A change of raw readings could not be followed up:', error);
  }
}
