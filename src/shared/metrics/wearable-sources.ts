/** Which apps wrote which of a client's values, and which of their documented gaps apply. */
import { DAY_MS } from '../days/civil-day';
import { instantMs } from '../days/client-day';
import type { RowFields } from '../sdk/table-row';
import {
  detectWearableSource,
  normaliseSourceId,
  platformForSourceType,
  WEARABLE_SOURCE_CATALOG,
  type WearableGap,
  type WearablePlatform,
  type WearableSource,
} from './wearable-catalogue';

/**
 * Counted back from `now` to a source's newest value of any metric; one that is exactly 30 days
 * old still keeps the source active.
 */
export const WEARABLE_SOURCE_ACTIVE_DAYS = 30;
/** A documented gap is shown only when none of its values arrived for this long. */
export const WEARABLE_GAP_QUIET_DAYS = 14;
export const WEARABLE_SOURCE_NAME_MAX = 80;

export type WearableSourceRow = RowFields<
  'metric_entries',
  'source_type' | 'source_id' | 'source_name' | 'metric_key' | 'measured_at' | 'deleted_at'
>;

export interface WearableSourceSummary {
  readonly sourceType: string;
  readonly sourceId: string;
  readonly platform: WearablePlatform;
  readonly source: WearableSource | null;
  readonly sourceName: string | null;
  /** Newest first. */
  readonly metrics: readonly {
    readonly metricKey: string;
    readonly lastAt: string;
    readonly count: number;
  }[];
  readonly gaps: readonly WearableGap[];
  readonly lastAt: string;
}

/**
 * A group in the map has at least one metric: `add` puts one in at once, and `removeMetricKeys`
 * deletes a group that it empties. `lastAtOf` needs that, because `Math.max()` of nothing is
 * -Infinity, and `toISOString` throws on such a date.
 */
interface Group {
  readonly platform: WearablePlatform;
  readonly sourceId: string;
  readonly metrics: Map<string, { readonly at: number; readonly count: number }>;
  name: { readonly text: string; readonly at: number } | null;
}

const lastAtOf = ({ metrics }: Group): number =>
  Math.max(...[...metrics.values()].map(({ at }) => at));

/**
 * `now` is given once, so both time limits are measured from the same instant. Rows may come in
 * any order: times are kept as maxima, and the name by the time of its row.
 */
export function createWearableSourceAccumulator(
  now: Date | number,
  catalogue = WEARABLE_SOURCE_CATALOG,
) {
  const groups = new Map<string, Group>();
  const removed = new Set<string>();
  // A key that never arrived has no time; the default of -Infinity makes its age infinite, so it
  // is outside either limit. A time after `now` gives a negative age and counts as within.
  const isWithin = (days: number, at = -Infinity) => Number(now) - at <= days * DAY_MS;

  function summaryOf(group: Group): WearableSourceSummary {
    const { platform, sourceId, metrics } = group;
    const source = detectWearableSource(platform, sourceId, catalogue);
    // A withheld value didn't arrive either, but not because of the device.
    const isMissing = (key: string) =>
      !removed.has(key) && !isWithin(WEARABLE_GAP_QUIET_DAYS, metrics.get(key)?.at);
    return {
      sourceType: platform,
      sourceId,
      platform,
      source,
      sourceName: group.name?.text ?? null,
      metrics: [...metrics]
        .sort(([keyA, a], [keyB, b]) => b.at - a.at || (keyA < keyB ? -1 : 1))
        .map(([metricKey, { at, count }]) => ({
          metricKey,
          lastAt: new Date(at).toISOString(),
          count,
        })),
      gaps: (source?.gaps ?? []).filter(
        (gap) => gap.platforms.includes(platform) && gap.metric_keys.every(isMissing),
      ),
      lastAt: new Date(lastAtOf(group)).toISOString(),
    };
  }

  return {
    add(row: WearableSourceRow): void {
      const platform = platformForSourceType(row.source_type);
      const [sourceId, key, at] = [
        normaliseSourceId(row.source_id),
        row.metric_key,
        instantMs(row.measured_at),
      ];
      if (row.deleted_at || !platform || !sourceId || !key || removed.has(key) || at === null)
        return;

      // No platform name has a space, so the first space ends it and two different pairs can't
      // share a key.
      const id = `${platform} ${sourceId}`;
      const group: Group = groups.get(id) ?? { platform, sourceId, metrics: new Map(), name: null };
      groups.set(id, group);
      // The first row of a key starts from its own time and a count of 0, so it ends as that time
      // and 1. A later row with an older time raises the count but leaves the time.
      const before = group.metrics.get(key) ?? { at, count: 0 };
      group.metrics.set(key, { at: Math.max(before.at, at), count: before.count + 1 });
      const text = row.source_name?.trim().slice(0, WEARABLE_SOURCE_NAME_MAX);
      // The name comes from the newest row that has one, whatever its metric; on equal times the
      // row added last wins.
      if (text && at >= (group.name?.at ?? at)) group.name = { text, at };
    },

    /** The sources that are still active, newest first. */
    summaries: (): WearableSourceSummary[] =>
      [...groups.values()]
        .filter((group) => isWithin(WEARABLE_SOURCE_ACTIVE_DAYS, lastAtOf(group)))
        .sort((a, b) => lastAtOf(b) - lastAtOf(a))
        .map(summaryOf),

    /**
     * Forgets everything that rows of these keys have contributed, and ignores them from now on.
     */
    removeMetricKeys(keys: Iterable<string>): void {
      for (const key of keys) {
        removed.add(key);
        for (const [id, group] of groups) {
          // The name doesn't record which key brought it, so it goes whenever the group held a
          // removed key. The next named row sets it again, however old.
          if (group.metrics.delete(key)) group.name = null;
          if (group.metrics.size === 0) groups.delete(id);
        }
      }
    },
  };
}
