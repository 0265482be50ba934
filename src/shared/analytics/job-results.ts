/**
 * What the server's worker returns. It writes empty lists and maps as null, and results
 * cross the bridge unchecked, so nothing here throws.
 */
import { z } from 'zod';
import { asArray, asRecord, isFiniteNumber } from '../core/guards';
import { ifValid } from '../core/lenient';

export const MAX_ANALYSIS_METRICS = 20;

export const CORRELATION_INSIGHT_KEYS = [
  'generic',
  'surveyVolume',
  'sleepRpe',
  'restingHrLoad',
  'hrvVolume',
  'stepsCalories',
] as const;

const text = z.string().catch('');
const count = z.number().catch(0);
const coefficient = z.number().nullable().catch(null);

const numbersIn = (value: unknown): Readonly<Record<string, number>> =>
  Object.fromEntries(
    Object.entries(asRecord(value)).flatMap(([key, each]) =>
      isFiniteNumber(each) ? [[key, each]] : [],
    ),
  );
const numberMap = z.unknown().optional().transform(numbersIn);

const series = z.object({ metricKey: text, label: text, unit: text, buckets: numberMap });
export type MetricTimeSeries = z.infer<typeof series>;

const correlation = z.object({
  metricKeyA: text,
  metricKeyB: text,
  /** Older results name only the domains. */
  domainA: text,
  domainB: text,
  labelA: text,
  labelB: text,
  coefficient,
  strength: text,
  confidence: text,
  dataPoints: count,
  /** B follows A by so many days. */
  lagDays: count,
});
export type CorrelationResult = z.infer<typeof correlation>;

const metricRef = ifValid(z.object({ key: text, fallback: text }));

const insight = z.object({
  coefficient,
  strength: text,
  key: text,
  variant: ifValid(z.enum(['positive', 'negative'])),
  params: numberMap,
  metricRefs: z.object({ metric: metricRef, metricA: metricRef, metricB: metricRef }).catch({}),
  lagDays: count,
  /** Older results hold English prose instead of a key. */
  title: text,
  description: text,
});
export type CorrelationInsight = z.infer<typeof insight>;

const listOf = <Item>(item: z.ZodType<Item>, value: unknown): readonly Item[] =>
  asArray(value).flatMap((each) => item.safeParse(each).data ?? []);

export const readTrendResult = (result: unknown) => ({
  series: listOf(series, asRecord(result).series),
});

export const readCorrelationResult = (result: unknown) => ({
  correlations: listOf(correlation, asRecord(result).correlations),
  insights: listOf(insight, asRecord(result).insights),
});

/** A job that found nothing has not failed. Makes no claim about other types. */
export function isEmptyJobResult(jobType: string, result: unknown): boolean {
  if (jobType === 'trend') return readTrendResult(result).series.length === 0;
  if (jobType !== 'correlation') return false;
  const { correlations, insights } = readCorrelationResult(result);
  return correlations.length + insights.length === 0;
}
