/** The figures of the sleep page, from the series of its six keys. */
import type { MetricDetailEntry, MetricDetailKeySeries } from '@shared/activity/metric-detail';
import { compareText } from '@shared/core/compare-text';
import { groupBy } from '@shared/core/group-by';
import { sum } from '@shared/core/numbers';
import { MINUTE_MS } from '@shared/days/civil-day';
import { METRIC_BAND_RULE, type MetricBand } from '@shared/metrics/band';
import {
  aggregateValues,
  type ValuesByDay,
  valuesBetween,
  valuesByDay,
} from '@shared/metrics/day-values';
import { bareMetricKey } from '@shared/metrics/keys';
import { NIGHT_SUMMARY_SLEEP_KEY } from '@shared/metrics/night-keys';
import { createNightStages, isNightStageKey } from '@shared/metrics/night-stages';
import {
  type HypnogramSegment,
  SLEEP_STAGES,
  type SleepNight,
  type SleepPhaseRow,
  type SleepStage,
} from '@/components/charts';

type Keys = readonly Pick<MetricDetailKeySeries, 'metricKey' | 'daily' | 'entries'>[];

const stageKey = (stage: SleepStage) => `sleep_${stage}_min`;

export const stageOf = (key: string): SleepStage | null =>
  SLEEP_STAGES.find((stage) => stageKey(stage) === bareMetricKey(key)) ?? null;

const daysOf = (keys: Keys, bareKey: string): ValuesByDay =>
  valuesByDay(keys.find(({ metricKey }) => bareMetricKey(metricKey) === bareKey)?.daily);

const stageDays = (keys: Keys) =>
  SLEEP_STAGES.map((stage) => ({ stage, byDay: daysOf(keys, stageKey(stage)) }));

export const hasStages = ({ minutes }: Pick<SleepNight, 'minutes'>): boolean =>
  Object.values(minutes).some(Boolean);

/** One night per column, empty ones included. A week or a month is the mean of its nights. */
export function sleepNightsFrom(
  keys: Keys,
  columns: readonly { readonly x: string; readonly end: string }[],
): SleepNight[] {
  const stages = stageDays(keys);
  const inBed = daysOf(keys, 'sleep_in_bed_min');
  const total = daysOf(keys, NIGHT_SUMMARY_SLEEP_KEY);
  return columns.map(({ x, end }) => {
    const mean = (byDay: ValuesByDay) => aggregateValues(valuesBetween(byDay, x, end), 'mean');
    const minutes = Object.fromEntries(stages.map(({ stage, byDay }) => [stage, mean(byDay)]));
    const unstagedMinutes = hasStages({ minutes }) ? null : mean(total);
    return { x, minutes, inBed: mean(inBed), unstagedMinutes };
  });
}

export function sleepPhaseRowsFrom(input: {
  readonly keys: Keys;
  readonly night: string;
  readonly bandAt: (byDay: ValuesByDay, day: string) => MetricBand;
  readonly labelFor: (stage: SleepStage) => string;
  readonly counterFor: (missingNights: number) => string;
}): SleepPhaseRow[] {
  const { keys, night, bandAt, labelFor, counterFor } = input;
  const stages = stageDays(keys);
  const total = sum(stages.map(({ byDay }) => byDay.get(night) ?? 0));
  return stages.map(({ stage, byDay }) => {
    const value = byDay.get(night) ?? null;
    const { lower, upper, valuesUsed } = bandAt(byDay, night);
    return {
      stage,
      label: labelFor(stage),
      value,
      sharePct: value === null || total === 0 ? null : (value / total) * 100,
      lower,
      upper,
      ...(lower === null && { counterLabel: counterFor(METRIC_BAND_RULE.minValues - valuesUsed) }),
    };
  });
}

const minutesOf = (entries: readonly MetricDetailEntry[]) =>
  sum(entries.map(({ value }) => value ?? 0));

/** `night` is the day of waking. Of two apps, the one that recorded most of the night draws it. */
export function hypnogramSegmentsFor(
  entries: readonly MetricDetailEntry[],
  night: string,
): HypnogramSegment[] {
  const ofNight = entries.filter(({ metricKey, day }) => day === night && stageOf(metricKey));
  const [longest = []] = [...groupBy(ofNight, ({ sourceId }) => sourceId).values()].sort(
    (a, b) => minutesOf(b) - minutesOf(a),
  );
  return longest
    .flatMap(({ metricKey, measuredAt, value }) => {
      const [stage, fromMs] = [stageOf(metricKey), Date.parse(measuredAt)];
      if (!stage || !value || Number.isNaN(fromMs)) return [];
      return { stage, fromMs, toMs: fromMs + value * MINUTE_MS };
    })
    .sort((a, b) => a.fromMs - b.fromMs);
}

/** Entries are capped per key, so an older night may have lost some or all of its intervals. */
export const holdsWholeNight = (keys: Keys, night: string): boolean =>
  keys.every(({ metricKey, daily, entries }) => {
    const total = stageOf(metricKey) && daily.find(({ day }) => day === night)?.value;
    if (!total) return true;
    const ofNight = entries.filter(({ day }) => day === night);
    // The total is one app's, too, and may be rounded.
    return [...groupBy(ofNight, ({ sourceId }) => sourceId).values()].some(
      (ofApp) => minutesOf(ofApp) > total - 1,
    );
  });

/**
 * Takes the stages of each night from one device, as the health panel does. The server's days are
 * made for each stage alone: with two devices they would add up to more than the night.
 */
export function withNightsOfOneDevice(
  keys: readonly MetricDetailKeySeries[],
  timeZone: string,
): readonly MetricDetailKeySeries[] {
  const nightStages = createNightStages(timeZone);
  const read = keys.map((series) => {
    const stage = isNightStageKey(series.metricKey) ? nightStages(series.metricKey) : null;
    for (const entry of stage ? series.entries : [])
      stage?.add({ ...entry, timestamp: entry.measuredAt, civilDay: entry.day });
    return { series, stage };
  });
  const nights = new Set(
    read.flatMap(({ series, stage }) => (stage ? series.entries.map(({ day }) => day) : [])),
  );
  const held = new Set([...nights].filter((night) => holdsWholeNight(keys, night)));
  return read.map(({ series, stage }) => {
    if (!stage) return series;
    const daily = [
      ...series.daily.filter(({ day }) => !held.has(day)),
      ...stage.points().filter(({ day }) => held.has(day)),
    ];
    return { ...series, daily: daily.sort((a, b) => compareText(a.day, b.day)) };
  });
}
