import { addDays, eachDay } from '../days/civil-day';
import { metricBandAt, metricBandPlacement, metricDaysUntilBand } from './band';
import { aggregateValues, type ValuesByDay, valuesBetween, valuesByDay } from './day-values';
import { bareMetricKey } from './keys';
import { NIGHT_HRV_KEYS, NIGHT_RESTING_HR_KEYS, NIGHT_SUMMARY_SLEEP_KEY } from './night-keys';
import type { MetricDisplayPage } from './pages';
import type { MetricDayValue } from './series';

const NIGHTS_SHOWN = 7;

/** Day values by bare key, sleep by the day of waking. A withheld key is absent. */
export type NightDaily = Readonly<Record<string, readonly MetricDayValue[] | undefined>>;

export interface NightSegments {
  readonly day: string;
  /** One per stage; a single one with the total for a night without stages; none without data. */
  readonly segments: readonly { readonly key: string; readonly minutes: number }[];
  readonly stacked: boolean;
}

export interface NightSleep {
  /** The seven nights that end on the anchor, oldest first. */
  readonly nights: readonly NightSegments[];
  readonly hasLastNight: boolean;
  readonly lastNightMinutes: number | null;
  /** Over the nights that have a total, last night included. */
  readonly averageMinutes: number | null;
  readonly deltaMinutes: number | null;
}

export interface NightValue {
  readonly metricKey: string;
  /** The anchor day's own value: an older one never replaces it. */
  readonly value: number | null;
  readonly placement: 'above' | 'inside' | 'below' | null;
  readonly daysUntilBand: number;
}

export interface NightTileModel {
  readonly hasAnything: boolean;
  readonly hasSleep: boolean;
  readonly sleep: NightSleep;
  readonly restingHr: NightValue | null;
  readonly hrv: NightValue | null;
}

interface KeyValues {
  readonly key: string;
  readonly byDay: ValuesByDay;
}

function nightOn(day: string, total: KeyValues, stages: readonly KeyValues[]): NightSegments {
  const segments = stages.map(({ key, byDay }) => ({ key, minutes: byDay.get(day) ?? 0 }));
  if (segments.some(({ minutes }) => minutes > 0)) return { day, segments, stacked: true };
  const minutes = total.byDay.get(day);
  return {
    day,
    segments: minutes === undefined ? [] : [{ key: total.key, minutes }],
    stacked: false,
  };
}

function sleepOf(total: KeyValues, stages: readonly KeyValues[], anchor: string): NightSleep {
  const first = addDays(anchor, 1 - NIGHTS_SHOWN);
  const last = total.byDay.get(anchor) ?? null;
  const average = aggregateValues(valuesBetween(total.byDay, first, anchor), 'mean');
  return {
    nights: eachDay(first, anchor).map((day) => nightOn(day, total, stages)),
    hasLastNight: last !== null,
    lastNightMinutes: last,
    averageMinutes: average,
    deltaMinutes: last === null || average === null ? null : last - average,
  };
}

/** After a change of watch the preferred key may hold only old days, so last night's key wins. */
function nightValueOf(candidates: readonly KeyValues[], anchor: string): NightValue | null {
  const chosen =
    candidates.find(({ byDay }) => byDay.has(anchor)) ??
    candidates.find(({ byDay }) => byDay.size > 0);
  if (!chosen) return null;
  const value = chosen.byDay.get(anchor) ?? null;
  const band = metricBandAt(chosen.byDay, anchor);
  return {
    metricKey: chosen.key,
    value,
    placement: metricBandPlacement(value, band),
    daysUntilBand: metricDaysUntilBand(band),
  };
}

/** Every figure of the tile about last night. `anchor` is the client's today. */
export function buildNightTileModel(input: {
  readonly byKey: NightDaily;
  readonly page: MetricDisplayPage;
  readonly anchor: string;
}): NightTileModel {
  const { byKey, page, anchor } = input;
  const read = (key: string): KeyValues => ({ key, byDay: valuesByDay(byKey[key]) });
  const stages = page.stageKeys.map(bareMetricKey).map(read);
  const sleep = sleepOf(read(NIGHT_SUMMARY_SLEEP_KEY), stages, anchor);
  const restingHr = nightValueOf(NIGHT_RESTING_HR_KEYS.map(read), anchor);
  const hrv = nightValueOf(NIGHT_HRV_KEYS.map(read), anchor);
  const hasSleep = sleep.nights.some(({ segments }) => segments.length > 0);
  const hasNightValue = [restingHr, hrv].some((night) => typeof night?.value === 'number');
  return { hasAnything: hasSleep || hasNightValue, hasSleep, sleep, restingHr, hrv };
}
