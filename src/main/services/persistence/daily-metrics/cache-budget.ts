import type { DailyMirrorScope } from '@shared/metrics/daily-mirror';
import type { StoreDatabase } from '../store/connection';
import { ACCESS, COVERAGE, OF_SUBJECT, ROWS } from './cache-schema';
import { exists, run } from './statements';

export interface CacheBudget {
  readonly rows: number;
  readonly bytes: number;
}

/** What all accounts, companies and clients may keep on this device together. */
export const DAILY_CACHE_BUDGET: CacheBudget = { rows: 60_000, bytes: 48 * 1024 * 1024 };

/** An index holds the sizes: reading every row would take ten times as long. */
const EXCEEDS = `
  SELECT 1 FROM (SELECT count(*) AS number, total(octet_length(data)) AS size FROM ${ROWS})
    WHERE number > ? OR size > ?`;

const LEAST_RECENTLY_USED = `
  SELECT owned.actor, owned.company, owned.subject
    FROM (SELECT DISTINCT actor, company, subject FROM ${ROWS}) AS owned
    LEFT JOIN ${ACCESS} AS used USING (actor, company, subject)
    WHERE (owned.actor, owned.company, owned.subject) <> (?, ?, ?)
    ORDER BY coalesce(used.touched, 0), owned.actor, owned.company, owned.subject LIMIT 1`;

/**
 * Evicts the least recently used clients until everything fits; returns how many were evicted. The
 * client that was requested stays, and so do refusals.
 */
export function evictBeyond(
  db: StoreDatabase,
  limits: CacheBudget,
  { actorId, companyId }: DailyMirrorScope,
  subject: string,
): number {
  const oldest = db.prepare<string[], [string, string, string]>(LEAST_RECENTLY_USED).raw();
  let evicted = 0;
  while (exists(db, EXCEEDS, limits.rows, limits.bytes)) {
    const owner = oldest.get(actorId, companyId, subject);
    if (!owner) throw new Error('Requested metric view exceeds device cache budget');
    for (const table of [ROWS, COVERAGE, ACCESS]) {
      run(db, `DELETE FROM ${table} WHERE ${OF_SUBJECT}`, ...owner);
    }
    evicted += 1;
  }
  return evicted;
}
