/*
 * Collects the newest raw readings of each key by walking back from now in windows of 31 days.
 * Each page goes into a shared map, which in turn decides which keys the next window still asks
 * for. The viewer is checked before every batch and again at the end, so a result is never
 * returned for somebody who has changed meanwhile.
 */
import { groupBy } from '@shared/core/group-by';
import { clamp } from '@shared/core/numbers';
import { slices } from '@shared/core/slices';
import { DAY_MS } from '@shared/days/civil-day';
import { compareNewestEntryFirst } from '@shared/metrics/newest-entry';
import { MAX_METRIC_HISTORY_DAYS } from './daily-mirror-service';
import { captureMetricReadContext } from './read-context';
import { type MetricEntry, type MetricWindowPage, metricWindowReader } from './window-reader';

const WINDOW_MS = 31 * DAY_MS;
const KEYS_PER_REQUEST = 16;
const ENTRIES_PER_KEY = 100;

export interface RecentMetricEntries {
  /** Key by key, each newest first. */
  readonly entries: readonly MetricEntry[];
  readonly withheld: readonly string[];
  /** A failure ended the walk early. */
  readonly truncated: boolean;
}

/** The newest raw readings of some bare keys, walking back until each has enough. */
export async function readRecentMetricEntries(
  subject: string,
  keys: readonly string[],
  days = 90,
): Promise<RecentMetricEntries> {
  const { assertCurrent } = captureMetricReadContext();
  const byKey = new Map<string, MetricEntry[]>();
  const withheld = new Set<string>();
  const isWanted = (key: string) =>
    !withheld.has(key) && (byKey.get(key)?.length ?? 0) < ENTRIES_PER_KEY;

  function gather(page: MetricWindowPage): void {
    // Refusals come first, so rows of a refused key are dropped even if they arrive on the same
    // page or a later one.
    for (const key of page.withheld) {
      withheld.add(key);
      byKey.delete(key);
    }
    const live = page.data.filter((row) => !row.deleted_at);
    for (const [key, rows] of groupBy(live, (row) => row.metric_key ?? '')) {
      if (withheld.has(key)) continue;
      const all = [...(byKey.get(key) ?? []), ...rows];
      // Sorted before the cut, so the hundred that stay are the newest whatever order the pages
      // came in.
      all.sort(compareNewestEntryFirst);
      byKey.set(key, all.slice(0, ENTRIES_PER_KEY));
    }
  }

  const now = Date.now();
  const first = now - clamp(days, 1, MAX_METRIC_HISTORY_DAYS) * DAY_MS;
  let truncated = false;
  try {
    // 90 days become windows of 31, 31 and 28 days, the last one cut off at the limit.
    for (let end = now; end > first; end -= WINDOW_MS) {
      const from = new Date(Math.max(first, end - WINDOW_MS)).toISOString();
      const window = { subject, from, to: new Date(end).toISOString() };
      // Filtered anew for each window, so full and refused keys drop out; once none is left, the
      // remaining windows send nothing.
      for (const batch of slices([...new Set(keys)].filter(isWanted), KEYS_PER_REQUEST)) {
        assertCurrent();
        for await (const page of metricWindowReader.pages({ ...window, keys: batch })) gather(page);
      }
    }
  } catch (error) {
    // If the viewer has changed, that error replaces the one caught, and no refusals are handed
    // over.
    assertCurrent();
    // A refusal must reach the caller even so, or it would go on showing what it holds of that key.
    if (withheld.size === 0) throw error;
    truncated = true;
  }
  assertCurrent();
  return { entries: [...byKey.values()].flat(), withheld: [...withheld], truncated };
}
