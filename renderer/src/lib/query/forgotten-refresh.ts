import { dlog } from '../data-logger';
import type { QueryKey } from './keys';
import { SYNC_TABLES } from './query-invalidation';
import { isAmong, readsOf } from './table-reads';

/**
 * Of a profile these need only the time zone, which hardly ever changes; the rest of it changes
 * whenever its owner is online.
 */
const NEED_ONLY_THE_ZONE = [
  'clients/healthPanel',
  'clients/insightsPillars',
  'analytics/goal-progress',
  'analytics/survey-metrics',
];

/** The first is read again every half minute, and the others with what is being typed. */
const REFRESHED_OTHERWISE = ['audit/log', 'duplicates/exercises', 'duplicates/profiles'];

const reported = new Set<string>();

const isRefreshed = (key: QueryKey, name: string, table: string): boolean =>
  REFRESHED_OTHERWISE.includes(name) ||
  (table === 'profiles' && NEED_ONLY_THE_ZONE.includes(name)) ||
  isAmong(readsOf(table), key);

/** Tells developers, once, of a query that a change to one of its tables would leave as it is. */
export function reportForgottenRefresh(key: QueryKey, tablesRead: readonly string[] = []): void {
  const name = key.slice(0, 2).join('/');
  for (const table of tablesRead) {
    if (!SYNC_TABLES.includes(table) || isRefreshed(key, name, table)) continue;
    const line = `${name} reads ${table}, but table-reads.ts doesn't name it there`;
    if (!reported.has(line)) dlog.error('[Refresh]', line);
    reported.add(line);
  }
}
