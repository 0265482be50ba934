/** The days or weeks into which a period is cut, each with its figures. */
import type { ComparisonWindow } from '../analytics/comparison-window';
import type { PeriodGranularity, SubPeriod } from '../days/sub-periods';
import type { ComparisonRailArgs } from './comparison-rail';

const MAX_DAY_GROUPS = 14;

export const granularityForLength = (days: number): PeriodGranularity =>
  days <= MAX_DAY_GROUPS ? 'day' : 'week';

export interface ActivityPeriodGroupsArgs extends Omit<ComparisonRailArgs, 'clientContractId'> {
  readonly granularity?: PeriodGranularity;
}

/** Null means that a figure has no basis: leave it out instead of printing 0. */
export interface FeedPeriodGroup extends Omit<SubPeriod, 'completeWeek'> {
  readonly sessionsCompleted: number;
  /** Without the running day, like every figure that has an `IncludingToday` twin. */
  readonly sessionsPlanned: number | null;
  readonly sessionsPlannedIncludingToday: number | null;
  readonly volumeKg: number;
  readonly prCount: number;
  readonly avgKcal: number | null;
  readonly avgTargetKcal: number | null;
  readonly kcalWithinBand: boolean | null;
  readonly kcalHitDays: number | null;
  readonly kcalBasisDays: number;
  readonly supplementTaken: number;
  readonly supplementScheduled: number;
  readonly supplementTakenIncludingToday: number;
  readonly supplementScheduledIncludingToday: number;
  readonly supplementPct: number | null;
  /** `weekly_rollup`: `avgKcal` is the server's. */
  readonly source: 'local' | 'weekly_rollup';
}

export interface ActivityPeriodGroupsResult {
  readonly today: string;
  readonly window: ComparisonWindow;
  readonly granularity: PeriodGranularity;
  /** Newest first. */
  readonly groups: readonly FeedPeriodGroup[];
}
