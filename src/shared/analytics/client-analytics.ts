/** The figures of one client, as the main process computes them. Instants are ISO texts. */
import type { ContractState } from '../contracts/contract-life';
import type { AttentionRuleKey } from './attention';
import type { InsightsBelastungPayload } from './belastung';
import type { AnalyticsComparison } from './comparison';
import type { InsightsRiverezuPayload, RiverezuRatios } from './riverezu';

export type TrendDirection = AnalyticsComparison['direction'];
export type RiskLevel = 'low' | 'medium' | 'high' | 'critical';

export interface TimeSeriesPoint {
  readonly date: string;
  readonly value: number;
}

export interface InsightsPillarsPayload {
  readonly belastung: InsightsBelastungPayload;
  readonly riverezu: InsightsRiverezuPayload;
}

export interface EngagementMetrics {
  /** The consistency score; 0 without data. */
  readonly score: number;
  readonly hasData: boolean;
  readonly isNewAccount: boolean;
  /**
   * A low score says little: the client was off for most of the last 30 days, or is active without a
   * training plan, of which nobody can fall short.
   */
  readonly isExcused: boolean;
  readonly weightUsed: number;
  readonly trend: TrendDirection;
  /** Oldest first. `week` is UTC midnight of the Monday, so it is the same for every client. */
  readonly weeklyScores: readonly { readonly week: string; readonly score: number | null }[];
  readonly components: RiverezuRatios;
}

export interface PersonalRecord {
  /** As the catalogue calls it; readers of another language look the id up. */
  readonly exercise: string;
  readonly exerciseId: string | null;
  readonly weight: number;
  readonly reps: number;
  readonly date: string;
}

/** Over the completed sessions of the last 90 days. Comparisons are of 30 days with the 30 before. */
export interface WorkoutAnalytics {
  readonly summary: {
    readonly totalSessions: number;
    readonly totalSessions30d: number;
    readonly totalSessions90d: number;
    readonly avgSessionsPerWeek: AnalyticsComparison;
    /** The percentage of started sessions that were completed. */
    readonly adherenceRate: number;
    readonly lastWorkoutDate?: string;
    readonly daysSinceLastWorkout?: number;
  };
  readonly volume: {
    readonly totalVolume: number;
    readonly avgVolumePerSession: AnalyticsComparison;
    readonly volumeTrend: readonly TimeSeriesPoint[];
    readonly volumeByMuscleGroup: readonly {
      readonly group: string;
      readonly volume: number;
      readonly sessions: number;
    }[];
  };
  readonly intensity: {
    /** The mean weight of the working sets, in kilograms. */
    readonly avgIntensity: AnalyticsComparison;
    readonly intensityTrend: readonly TimeSeriesPoint[];
    readonly personalRecords: readonly PersonalRecord[];
    readonly recentPRs: readonly PersonalRecord[];
  };
  readonly patterns: {
    /** Minutes. */
    readonly avgSessionDuration: number;
    readonly preferredDays: readonly string[];
    readonly preferredTimes: readonly string[];
    readonly restDayPattern: number;
    readonly incompleteWorkouts: number;
  };
}

export const PROGRESS_CATEGORIES = [
  'bodyWeight',
  'bodyComposition',
  'measurements',
  'performance',
  'wellness',
] as const;
export type ProgressCategory = (typeof PROGRESS_CATEGORIES)[number];

export interface ProgressMetricTrend {
  readonly metricId: string;
  readonly metricKey: string;
  readonly metricName: string;
  readonly category: ProgressCategory | 'other';
  readonly dataPoints: number;
  /** The direction of the number, whatever is good for the metric. */
  readonly trend: TrendDirection;
  readonly currentValue: number;
  readonly startValue: number;
  readonly change: number;
  /** Without sign; 0 where `startValue` is 0, of which nothing is a percentage. */
  readonly changePercent: number;
  readonly lastUpdated: string;
  readonly history: readonly TimeSeriesPoint[];
}

export type CategoryStats = Readonly<Record<TrendDirection | 'metricsCount', number>>;

export interface ProgressAnalytics {
  readonly summary: {
    readonly metricsTracked: number;
    readonly totalEntries: number;
    readonly avgEntriesPerWeek: number;
    readonly longestStreak: number;
    readonly currentStreak: number;
    /** Of the last entry that no sensor made. */
    readonly lastEntryDate?: string;
    readonly daysSinceLastEntry?: number;
    /** No entry can be read, and the client doesn't share all: there may be some all the same. */
    readonly isWithheld: boolean;
  };
  readonly trends: readonly ProgressMetricTrend[];
  readonly categories: Readonly<Record<ProgressCategory, CategoryStats>>;
  readonly highlights: {
    readonly biggestImprovements: readonly ProgressMetricTrend[];
    readonly concerningDeclines: readonly ProgressMetricTrend[];
    readonly stagnant: readonly ProgressMetricTrend[];
  };
}

export interface NutritionAnalytics {
  readonly activePlans: number;
  readonly totalPlans: number;
  readonly planTypes: {
    readonly singleDay: number;
    readonly weekly: number;
    readonly custom: number;
  };
  /** Empty when no plan covered a day. */
  readonly adherence: {
    readonly rate?: number;
    readonly trackedDays?: number;
    readonly expectedDays?: number;
  };
  readonly daysWithActivePlan: number;
  /** Plans a month, since the first one began. */
  readonly planChangeFrequency: number;
}

export interface SupplementAnalytics {
  readonly activeSupplements: number;
  readonly totalPlans: number;
  readonly supplementsByCategory: readonly { readonly category: string; readonly count: number }[];
  /** Empty when no dose was scheduled. */
  readonly adherence: {
    readonly rate?: number;
    readonly completed?: number;
    readonly total?: number;
    readonly skipped?: number;
  };
}

export interface GoalAnalytics {
  readonly summary: {
    readonly totalGoals: number;
    readonly inProgress: number;
    readonly completed: number;
    readonly onHold: number;
    readonly completionRate: number;
  };
  readonly milestones: {
    readonly total: number;
    readonly completed: number;
    readonly upcoming: number;
    readonly overdue: number;
  };
  /** Of the goals in progress that have been measured. */
  readonly progress: {
    readonly goalsOnTrack: number;
    readonly goalsAtRisk: number;
    /** Null without a goal that can be measured. */
    readonly avgProgressPercent: number | null;
  };
  readonly timing: {
    /** Days. */
    readonly avgTimeToCompletion: number;
    /** Percent a week. */
    readonly avgProgressVelocity: number;
  };
  readonly categories: readonly {
    readonly category: string;
    readonly count: number;
    readonly completed: number;
    /** Percent; null while none of its goals is completed or measured. */
    readonly avgProgress: number | null;
  }[];
}

export interface CommunicationAnalytics {
  readonly notes: {
    readonly total: number;
    readonly last30Days: number;
    readonly avgNotesPerMonth: number;
    readonly lastNoteDate?: string;
    readonly daysSinceLastNote?: number;
  };
  readonly messages: {
    readonly total: number;
    readonly last30Days: number;
    readonly avgMessagesPerWeek: number;
    /** Hours from a client's message to the staff's reply; 0 without replies. */
    readonly avgResponseTime: number;
    readonly lastMessageDate?: string;
    readonly daysSinceLastMessage?: number;
    /** Without what the client wrote. */
    readonly daysSinceStaffMessage?: number;
  };
  /** The percentages of the other side's messages that were answered within a day; null without any. */
  readonly engagement: {
    readonly clientResponsiveness: number | null;
    readonly trainerResponseRate: number | null;
  };
}

export interface ContractAnalytics {
  readonly status: 'none' | 'pending' | 'active' | 'paused' | 'expired';
  /** What the screens call it; absent without a contract. */
  readonly state?: ContractState;
  readonly startDate: string | null;
  readonly endDate?: string;
  /** Negative after the end. */
  readonly daysRemaining?: number;
  readonly daysActive: number;
  /** Nobody has ended it, though its last day may have passed. */
  readonly isOpen: boolean;
  readonly autoRenew: boolean;
}

export interface RiskIndicator {
  readonly type: AttentionRuleKey;
  /** The same for all rows of a client: it tells how many rules fired. */
  readonly severity: Exclude<RiskLevel, 'low'>;
  /** English, like the next two, for readers that don't know the rule. */
  readonly title: string;
  readonly description: string;
  readonly indicators: readonly string[];
  readonly value: number;
  readonly threshold: number;
  readonly affectedMetrics: readonly string[];
  readonly detectedDate: string;
}

/** How far back the rows reach in which a client's figures are counted. */
export const CLIENT_ANALYTICS_DAYS = 90;

export interface Streak {
  readonly type: 'workout' | 'progress-tracking' | 'plan-adherence';
  readonly current: number;
  readonly longest: number;
  readonly isActive: boolean;
  readonly lastActiveDate?: string;
}

type Achieved<Type, Key, Params> = {
  readonly type: Type;
  /** Names the texts that the windows fill with `params`. */
  readonly key: Key;
  readonly params: Readonly<Params>;
  readonly date: string;
};

export type Achievement =
  | Achieved<
      'pr',
      'personalRecord',
      Pick<PersonalRecord, 'exercise' | 'exerciseId' | 'reps'> & { weightKg: number }
    >
  | Achieved<'goal-completed', 'goalCompleted', { goal: string }>
  | Achieved<'streak', 'streak', { streakType: Streak['type']; count: number }>
  | Achieved<'milestone', 'milestoneReached', { milestone: string }>
  | (Achieved<'improvement', 'metricImproved', { metricKey: string; percent: number }> & {
      /** Whether the value rose or fell towards the client's goal. */
      readonly variant: 'positive' | 'negative';
    });

export interface ClientAnalytics {
  readonly clientId: string;
  readonly clientName: string;
  readonly clientEmail?: string;
  readonly lastHealthSyncAt: string | null;
  readonly hasWorkoutPlan: boolean;
  readonly activePlanCount: number;
  readonly lastUpdated: string;
  readonly engagement: EngagementMetrics;
  readonly workout: WorkoutAnalytics;
  readonly nutrition: NutritionAnalytics;
  readonly supplements: SupplementAnalytics;
  readonly progress: ProgressAnalytics;
  readonly goals: GoalAnalytics;
  readonly communication: CommunicationAnalytics;
  readonly contract: ContractAnalytics;
  readonly risks: readonly RiskIndicator[];
  readonly riskLevel: RiskLevel;
  readonly streaks: readonly Streak[];
  /** Newest first. */
  readonly achievements: readonly Achievement[];
}

/** The little of it that a client's header and status show, without any series. */
export interface ClientHighlights extends Pick<ClientAnalytics, 'risks' | 'streaks'> {
  readonly engagement: Pick<EngagementMetrics, 'score' | 'hasData' | 'isNewAccount'>;
  readonly workout: Pick<WorkoutAnalytics, 'summary' | 'patterns'> & {
    readonly volume: Pick<WorkoutAnalytics['volume'], 'avgVolumePerSession'>;
  };
  readonly goals: Pick<GoalAnalytics, 'summary' | 'progress'>;
  readonly progress: Pick<ProgressAnalytics, 'summary'>;
  readonly communication: Pick<CommunicationAnalytics, 'notes' | 'messages'>;
}
