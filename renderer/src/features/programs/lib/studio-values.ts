/*
 * Turns studio metrics into text and lays simulated results over a locally computed preview.
 * Metrics fall into two kinds, those written as a time and those written as a number with a unit,
 * and the formatters branch on that. The overlay first flattens the nested snapshot into a map by
 * week and entry, then rebuilds the preview from it without changing the original.
 */
import { asRecord, isFiniteNumber } from '@shared/core/guards';
import { jsonList } from '@shared/core/json-column';
import type {
  StudioIssue,
  StudioPreview,
  StudioPreviewEntry,
} from '@shared/programs/studio-preview';
import { PROGRAM_STUDIO_METRICS, type StudioMetric } from '@shared/programs/studio-source';
import { formatMinutesSeconds, parseMinutesSeconds } from '@shared/text/clock-text';
import { readPace, readRest } from '@shared/training/activity-units';
import { formatUpTo } from '@/lib/format';

export const isClockMetric = (metric: StudioMetric): boolean =>
  metric === 'pace' || metric.endsWith('_seconds');

/** What a bare number means depends on what is timed. */
export const clockReader = (metric: StudioMetric) => {
  if (metric === 'pace') return readPace;
  return metric === 'rest_seconds' ? readRest : parseMinutesSeconds;
};

/** A pace is stored per kilometre; swimmers read it per 100 m. */
export const clockScale = (metric: StudioMetric, swimming: boolean): number =>
  metric === 'pace' && swimming ? 10 : 1;

/** Of the metrics that aren't written as a time. */
export const STUDIO_UNITS: Partial<Record<StudioMetric, string>> = {
  weight_kg: 'kg',
  distance_m: 'm',
  power: 'W',
};

/**
 * A swimming pace of 3000 seconds per kilometre is divided by 10 and reads 5:00 /100 m.
 */
export function formatStudioValue(metric: StudioMetric, value: number, swimming: boolean): string {
  // A metric without a unit, such as reps, would end in a space, hence the trim.
  if (!isClockMetric(metric)) return `${formatUpTo(value, 2)} ${STUDIO_UNITS[metric] ?? ''}`.trim();
  const unit = metric !== 'pace' ? 'min' : swimming ? '/100 m' : '/km';
  return `${formatMinutesSeconds(value / clockScale(metric, swimming))} ${unit}`;
}

/**
 * Works from a unit rather than a metric, and a pace always reads per kilometre here. A unit that
 * isn't listed is left out, so only the number shows.
 */
export const formatStudioQuantity = (value: number, unit: string): string =>
  unit === 's' || unit === 's/km'
    ? formatStudioValue(unit === 's' ? 'duration_seconds' : 'pace', value, false)
    : `${formatUpTo(value, 2)}${['kg', 'm', 'W'].includes(unit) ? ` ${unit}` : ''}`;

export const studioIssueKey = (code: StudioIssue['code']) => `programStudio.issue.${code}` as const;

/** Lays the server's simulation over the local preview. */
export function studioSnapshotPreview(
  base: StudioPreview,
  snapshot: unknown,
  explanation: string,
): StudioPreview {
  // Goes down one level per name, gathering the lists of all parents, until only the entries are
  // left.
  const entries = ['phases', 'plans', 'workouts', 'entries'].reduce<readonly unknown[]>(
    (parents, list) => parents.flatMap((parent) => jsonList(asRecord(parent)[list])),
    [snapshot],
  );
  // Keyed by week index and entry id, since an entry recurs in several weeks. If a key comes
  // twice, the later one wins.
  const simulated = new Map<string, readonly unknown[]>();
  for (const entry of entries) {
    const { program_context, sets } = asRecord(asRecord(entry).prescription);
    const { week_index, source_entry_key } = asRecord(program_context);
    // A fractional or absent index belongs to no week. Empty sets are skipped, so the overlay can
    // rely on a first set.
    if (Number.isInteger(week_index) && jsonList(sets).length > 0)
      simulated.set(`${week_index}/${source_entry_key}`, jsonList(sets));
  }

  function overlay(entry: StudioPreviewEntry, weekIndex: number): StudioPreviewEntry {
    const sets = simulated.get(`${weekIndex}/${entry.id}`);
    if (!sets) return entry;
    const first = asRecord(sets[0]);
    // Only the first set is shown, and only its known metrics with finite numbers. These replace
    // the local values altogether, so a metric that the simulation lacks disappears.
    const values = PROGRAM_STUDIO_METRICS.flatMap((metric) => {
      const value = first[metric];
      return isFiniteNumber(value) ? [[metric, value] as const] : [];
    });
    const explanations = Object.fromEntries(values.map(([metric]) => [metric, explanation]));
    return {
      ...entry,
      sets: sets.length,
      provisional: true,
      values: Object.fromEntries(values),
      explanations,
    };
  }
  // The index counts from 0, as week_index does in the keys, unlike the week numbers of
  // exceptions, which count from 1.
  const weeks = base.weeks.map((week, index) => ({
    ...week,
    sessions: week.sessions.map((session) => ({
      ...session,
      entries: session.entries.map((entry) => overlay(entry, index)),
    })),
  }));
  return { ...base, weeks };
}
