import type { SharingCategory } from '../sdk/health-consent';

/** A and B: sensor streams; C: one value a day; D: typed by people; E: computed by a service. */
export type MetricClass = 'A' | 'B' | 'C' | 'D' | 'E';

/** How the readings of a day become the day's one value. */
export type DailyAggregation = 'sum' | 'avg' | 'latest';

/**
 * The picture of a metric's trend page:
 * P0 plain line, P1 line with its weekly envelope, P2 dots on the personal band, P3 daily totals,
 * P4 nights by sleep stage, P5 value pairs, P6 dots on a fixed scale, P7 records, none: no page.
 */
export type MetricProfileId = 'P0' | 'P1' | 'P2' | 'P3' | 'P4' | 'P5' | 'P6' | 'P7' | 'none';

/** The fixed steps that a value is chosen from; without bounds nothing enumerates them. */
export interface MetricScale {
  readonly min: number | null;
  readonly max: number | null;
  /** Words of the steps from `min` on; null for a scale that shows numbers. */
  readonly wordsDe: readonly string[] | null;
  readonly wordsEn: readonly string[] | null;
}

interface MetricTraits {
  readonly metricClass: MetricClass;
  readonly daily: DailyAggregation;
  readonly profile: MetricProfileId;
  /** The health consent that covers the metric; null for one that isn't health data. */
  readonly consent: SharingCategory | null;
  /** Further spellings, separated by blanks; a spelling without a point is a bare key. */
  readonly aliases: string;
  readonly shortDe: string | null;
  /** Whether the detail page lists single entries even where its profile lists days. */
  readonly listsEntries: boolean;
  readonly axisMinSpan: number;
  readonly scale: MetricScale | null;
}

export interface MetricDefinition extends MetricTraits {
  /** Domain, a point and the bare key. */
  readonly key: string;
  readonly nameDe: string;
  readonly nameEn: string;
  /** Empty for a plain count. */
  readonly unit: string;
}

const USUAL: MetricTraits = {
  metricClass: 'D',
  daily: 'latest',
  profile: 'P0',
  consent: null,
  aliases: '',
  shortDe: null,
  listsEntries: false,
  axisMinSpan: 0,
  scale: null,
};

type MetricLine = readonly [
  nameDe: string,
  nameEn: string,
  unit: string,
  own?: Partial<MetricTraits>,
];

/** Metrics of one domain that have most of their traits in common. */
export const family = (
  domain: string,
  common: Partial<MetricTraits>,
  lines: Readonly<Record<string, MetricLine>>,
): readonly MetricDefinition[] =>
  Object.entries(lines).map(([key, [nameDe, nameEn, unit, own]]) => ({
    ...USUAL,
    ...common,
    ...own,
    key: `${domain}.${key}`,
    nameDe,
    nameEn,
    unit,
  }));
