/** How a period went, beside the period before it. */
import type { ComparisonValue, MetricPeriodComparison } from '../analytics/comparison';
import type { ComparisonWindow } from '../analytics/comparison-window';
import type { NutritionTargetSummary } from '../analytics/nutrition-target-summary';
import type { ComparisonPeriod } from '../days/timeframe';
import type { MetricDayValue } from '../metrics/series';
import type { ClientContractArgs, WeekTrend } from './activity-feed';

export interface ComparisonRailArgs extends ClientContractArgs {
  /** The last seven days unless given. */
  readonly period?: ComparisonPeriod;
}

/** One value per day of the current window. */
export type DaySeries = readonly (number | null)[];

export interface AdherenceFigures {
  readonly pct: number | null;
  readonly numerator: number;
  readonly denominator: number;
}

export interface AdherenceComparisonCard {
  readonly domain: 'training' | 'nutrition' | 'supplement';
  readonly current: AdherenceFigures;
  readonly previous: AdherenceFigures | null;
  readonly comparison: ComparisonValue;
  readonly series: DaySeries;
  /** Also true while only the running day asks for something. */
  readonly activeInWindow: boolean;
}

export interface WorkoutWindowReadout extends ClientContractArgs {
  readonly completed: number;
  readonly skipped: number;
  readonly abandoned: number;
  readonly inProgress: number;
  readonly notStarted: number;
  /** The last two completed sessions. */
  readonly recentSessions: readonly {
    readonly id: string;
    readonly name: string | null;
    readonly day: string;
    readonly durationMinutes: number | null;
    /** Only a watch recorded it, so it has no page. */
    readonly isRecording: boolean;
  }[];
}

export interface TrainingComparisonCard {
  readonly sessions: ComparisonValue;
  readonly volumeKg: ComparisonValue;
  readonly prCount: ComparisonValue;
  /** Completed sessions per day. */
  readonly series: readonly number[];
  readonly readout: WorkoutWindowReadout | null;
}

export interface NutritionComparisonCard {
  readonly current: NutritionTargetSummary;
  readonly previous: NutritionTargetSummary | null;
  readonly targetBasis: NutritionTargetSummary['targetBasis'];
  readonly avgActual: ComparisonValue;
  readonly avgVsTargetPct: ComparisonValue;
  readonly hitDays: ComparisonValue;
  readonly hitRatePct: ComparisonValue;
  /** Logged kilocalories. */
  readonly series: DaySeries;
  /** By which some plan raises its targets. */
  readonly activeEnergy: readonly MetricDayValue[];
}

export interface MetricComparisonCard {
  readonly metric_key: string;
  readonly unit: string | null;
  readonly latestValue: number | null;
  readonly latestText: string | null;
  /** Of a yes/no metric, which has no mean. */
  readonly latestBoolean: boolean | null;
  readonly measuredAt: string | null;
  readonly comparison: MetricPeriodComparison;
  readonly trend: WeekTrend;
  readonly series: DaySeries;
}

export interface PhaseOption {
  readonly id: string;
  readonly name: string;
  readonly start_date: string;
  readonly end_date: string | null;
}

export interface ComparisonRailResult {
  readonly today: string;
  readonly window: ComparisonWindow;
  /** Newest first. */
  readonly phases: readonly PhaseOption[];
  /** Training, nutrition and supplements, in this order. */
  readonly adherence: readonly AdherenceComparisonCard[];
  readonly training: TrainingComparisonCard;
  readonly nutrition: NutritionComparisonCard;
  /** The most recently measured first. */
  readonly metrics: readonly MetricComparisonCard[];
}
