/** A client's goals, laid over the measurements of the metrics that they are linked to. */
import type { TimeSeriesPoint } from '../analytics/client-analytics';

export type GoalProgressFlagType =
  | 'on-track'
  | 'goal-exceeded'
  | 'off-pace'
  | 'no-recent-data'
  | 'no-linked-metrics'
  | 'manual-only';

export interface GoalProgressFlag {
  readonly type: GoalProgressFlagType;
  /** English, for a window that has no text for the type. */
  readonly message: string;
}

export interface GoalProgressBridge {
  readonly goalId: string;
  readonly title: string;
  readonly unit: string | null;
  readonly deadline: string | null;
  /** The client doesn't share the goal's values: it has no start, current value or progress. */
  readonly consentLocked: boolean;
  readonly startValue: number | null;
  readonly currentValue: number | null;
  readonly targetValue: number | null;
  /** At least 0, and above 100 past the target. */
  readonly progressPercent: number | null;
  /** Null without a deadline or with too few measurements. */
  readonly onPace: boolean | null;
  /** The linked metric that was measured; the first of the goal's that has values. */
  readonly metricKey: string | null;
  /** Its latest values, oldest first. */
  readonly recentValues: readonly TimeSeriesPoint[];
  readonly daysSinceLastEntry: number | null;
  readonly flags: readonly GoalProgressFlag[];
}

export interface GoalProgressBridgeResult {
  /** Newest goal first. */
  readonly bridges: readonly GoalProgressBridge[];
  readonly summary: Readonly<
    Record<
      'totalGoals' | 'linkedGoals' | 'onTrack' | 'offPace' | 'noRecentData' | 'manualOnly',
      number
    >
  >;
}
