import { sum } from '../core/numbers';
import { dailyAggFor, metricIsMeasured, metricIsSensorFed } from './catalogue';
import { dayKeyFnFor } from './day-keys';
import { compareNewestEntryFirst, type DatedEntry } from './newest-entry';

/** A reading, or a stored value that summarises several. */
export interface DailySample {
  readonly timestamp: string;
  /** When it was entered, which tells apart those of one time. */
  readonly createdAt?: string | null | undefined;
  /** The civil day, where the sample knows it already. */
  readonly civilDay?: string;
  readonly value: number | null;
  /** The app or device that wrote it. */
  readonly sourceId: string | null;
  readonly sourceType: string | null;
  /** Raw readings that the sample summarises. */
  readonly sampleCount?: number;
  /** Weight in a daily mean. */
  readonly meanWeight?: number;
  /** The last raw value that the sample summarises. */
  readonly latestValue?: number | null;
}

export interface DailyPoint {
  readonly day: string;
  readonly value: number;
  /** Observations of the day; 0 where only the server knows them. */
  readonly sampleCount: number;
}

/** Whether a day's value is a mean, and so perhaps none that was ever read. */
export const isMeanOfDay = (key: string, { sampleCount }: DailyPoint): boolean =>
  dailyAggFor(key) === 'avg' && sampleCount !== 1;

export type MetricSampleShape = 'rate' | 'increment';

/** Collects everything that was entered without naming a source. */
const MANUAL_SOURCE_GROUP = '\u0000manual';

/**
 * Whether each sample states the day's total so far, or what came on top. Wearable services send
 * the total with every update; phones and people add.
 */
const metricSampleShapeFor = (key: string, sourceType: string | null): MetricSampleShape =>
  sourceType === 'device' && metricIsSensorFed(key) ? 'rate' : 'increment';

/** One source's part in a day's total. What was added outranks a stated total. */
class SourceDayTotal {
  incrementSum = 0;
  sawIncrement = false;
  rateValue: number | null = null;
  rateAt = Number.NEGATIVE_INFINITY;

  addIncrement(value: number): void {
    this.incrementSum += value;
    this.sawIncrement = true;
  }

  /** Keeps the later total, and of two at one time the larger. */
  offerRate(value: number, at: number): void {
    const { rateValue, rateAt } = this;
    if (rateValue !== null && (at < rateAt || (at === rateAt && value <= rateValue))) return;
    this.rateValue = value;
    this.rateAt = at;
  }

  get subtotal(): number {
    return this.sawIncrement ? this.incrementSum : (this.rateValue ?? 0);
  }
}

/** Watch and phone count the same steps, so the larger counts; what people enter adds up. */
function multiSourceDaySum(key: string, subtotals: readonly number[]): number {
  return metricIsMeasured(key) ? Math.max(...subtotals) : sum(subtotals);
}

/** Staff type one value for a whole day, so that typing again corrects it. */
const isTypedForDay = ({ sourceType }: DailySample): boolean => sourceType === 'trainer';

/** How one day's readings become its value. */
interface DayValue {
  add(sample: DailySample, value: number): void;
  value(): number;
}

const countOf = (count: number | undefined): number =>
  count !== undefined && Number.isInteger(count) && count > 0 ? count : 1;

function daySum(key: string): DayValue {
  const typed = dayLatest();
  const totals = new Map<string, SourceDayTotal>();
  return {
    add(sample, value) {
      const { sourceId, sourceType, timestamp } = sample;
      if (isTypedForDay(sample)) return typed.add(sample, value);
      const source = sourceId ?? MANUAL_SOURCE_GROUP;
      const total = totals.get(source) ?? new SourceDayTotal();
      totals.set(source, total);
      if (metricSampleShapeFor(key, sourceType) === 'rate')
        total.offerRate(value, Date.parse(timestamp) || 0);
      else total.addIncrement(value);
    },
    value: () =>
      multiSourceDaySum(key, [
        typed.value(),
        ...[...totals.values()].map(({ subtotal }) => subtotal),
      ]),
  };
}

function dayLatest(): DayValue {
  let latest = 0;
  let newest: DatedEntry | null = null;
  return {
    add({ timestamp, createdAt, latestValue }, value) {
      const entry = { measured_at: timestamp, created_at: createdAt };
      if (newest && compareNewestEntryFirst(entry, newest) > 0) return;
      newest = entry;
      latest = Number.isFinite(latestValue) ? Number(latestValue) : value;
    },
    value: () => latest,
  };
}

function dayMean(): DayValue {
  const typed = dayLatest();
  let typedWeight = 0;
  let sum = 0;
  let weights = 0;
  return {
    add(sample, value) {
      if (isTypedForDay(sample)) {
        typed.add(sample, value);
        typedWeight = 1;
        return;
      }
      const weight = countOf(sample.meanWeight);
      sum += value * weight;
      weights += weight;
    },
    value: () => (sum + typed.value()) / (weights + typedWeight),
  };
}

const DAY_VALUES = { sum: daySum, avg: dayMean, latest: dayLatest } as const;

/** Folds the readings of one metric into one value per day of the client. */
export function createDailyHealthAccumulator(key: string, zone: string | null) {
  const dayOf = dayKeyFnFor(key, zone);
  const newDay = DAY_VALUES[dailyAggFor(key)];
  const days = new Map<
    string,
    { readonly folded: DayValue; sampleCount: number; isTyped: boolean }
  >();
  return {
    add(sample: DailySample | null | undefined): void {
      if (!sample?.timestamp || sample.value === null || !Number.isFinite(sample.value)) return;
      const day = sample.civilDay ?? dayOf(sample.timestamp);
      const entry = days.get(day) ?? { folded: newDay(key), sampleCount: 0, isTyped: false };
      days.set(day, entry);
      entry.folded.add(sample, sample.value);
      const corrects = entry.isTyped && isTypedForDay(sample);
      entry.isTyped ||= isTypedForDay(sample);
      entry.sampleCount += corrects ? 0 : countOf(sample.sampleCount);
    },
    points: (): DailyPoint[] =>
      [...days]
        .map(([day, { folded, sampleCount }]) => ({ day, value: folded.value(), sampleCount }))
        .sort((a, b) => (a.day < b.day ? -1 : 1)),
  };
}

export function aggregateDailyHealth(
  samples: Iterable<DailySample>,
  key: string,
  zone: string | null,
): DailyPoint[] {
  const accumulator = createDailyHealthAccumulator(key, zone);
  for (const sample of samples) accumulator.add(sample);
  return accumulator.points();
}
