import type { MetricEntriesArgs, MetricEntriesResult } from '@shared/activity/metric-entries';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { DAY_MS } from '@shared/days/civil-day';
import { isDailyMirrorKey } from '@shared/metrics/daily-mirror';
import { allKeysFor } from '@shared/metrics/keys';
import { compareNewestEntryFirst, NEWEST_ENTRY_FIRST } from '@shared/metrics/newest-entry';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';

const TABLE = 'metric_entries';
/** Rows of several keys have to be sorted, so the recent ones are tried before all of them. */
const RECENT_DAYS = [7, 90];

function newestRows(reader: MirrorReader, where: Where<typeof TABLE>, limit: number) {
  const query = { orderBy: NEWEST_ENTRY_FIRST, limit } as const;
  // A search by source rarely finds anything, and would only visit the same rows again.
  for (const days of where.source_type ? [] : RECENT_DAYS) {
    const measured_at = { gte: new Date(Date.now() - days * DAY_MS).toISOString() };
    const rows = reader.rows(TABLE, { ...query, where: { ...where, measured_at } });
    if (rows.length === limit) return rows;
  }
  return reader.rows(TABLE, { ...query, where });
}

/**
 * The entity channel has to parse every match as soon as any client has withdrawn a consent. The
 * reader applies consent in SQL, and parses only the rows up to the end of the page.
 */
export function metricEntriesPage(
  reader: MirrorReader,
  args: MetricEntriesArgs,
): MetricEntriesResult {
  const { clientUserId, metricKeys, exceptSourceTypes, offset = 0, limit } = args;
  const end = offset + limit;
  // Keys with cached days go through the daily view; apart, they don't slow down the others.
  const groups = groupBy([...new Set(metricKeys.flatMap(allKeysFor))], isDailyMirrorKey);
  const found = [...groups.values()].map((keys) => {
    const where: Where<typeof TABLE> = {
      user_id: clientUserId,
      metric_key: { in: keys },
      ...(exceptSourceTypes && { source_type: { not: null, notIn: exceptSourceTypes } }),
    };
    const rows = newestRows(reader, where, end);
    // A page of one is a probe for the newest match, and nobody needs the others counted.
    const isComplete = rows.length < end || limit === 1;
    return { rows, total: isComplete ? rows.length : reader.count(TABLE, { where }) };
  });
  return {
    items: found
      .flatMap(({ rows }) => rows)
      .sort((a, b) => compareNewestEntryFirst(a, b) || compareText(a.id, b.id))
      .slice(offset, end),
    total: sum(found.map(({ total }) => total)),
  };
}
