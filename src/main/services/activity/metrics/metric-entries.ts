import type { MetricEntriesArgs, MetricEntriesResult } from '@shared/activity/metric-entries';
import { allKeysFor } from '@shared/metrics/keys';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';
import type { Where } from '../../persistence/reader/query';

/**
 * The entity channel has to parse every match as soon as any client has withdrawn a consent. The
 * reader applies consent in SQL, and parses only the rows up to the end of the page.
 */
export function metricEntriesPage(
  reader: MirrorReader,
  args: MetricEntriesArgs,
): MetricEntriesResult {
  const { clientUserId, metricKeys, exceptSourceTypes, offset = 0, limit } = args;
  const where: Where<'metric_entries'> = {
    user_id: clientUserId,
    metric_key: { in: [...new Set(metricKeys.flatMap(allKeysFor))] },
    ...(exceptSourceTypes && { source_type: { not: null, notIn: exceptSourceTypes } }),
  };
  const rows = reader.rows('metric_entries', {
    where,
    orderBy: { measured_at: 'desc' },
    limit: offset + limit,
  });
  // A page of one is a probe for the newest match, and nobody needs the others counted.
  const isComplete = rows.length < offset + limit || limit === 1;
  return {
    items: rows.slice(offset),
    total: isComplete ? rows.length : reader.count('metric_entries', { where }),
  };
}
