/** The figures of a portfolio of clients. Rates and scores are whole percentages. */
import type { RiskLevel, TimeSeriesPoint } from './client-analytics';

export const LOW_ENGAGEMENT_SCORE = 25;
export const HIGH_ENGAGEMENT_SCORE = 80;

/** Both ends are included. */
export interface EngagementBand {
  readonly from: number;
  readonly to: number;
}

/** Highest first. */
export const engagementScoreBands = (): EngagementBand[] =>
  [80, 60, 40, 20, 0].map((from) => ({ from, to: from === 80 ? 100 : from + 19 }));

export interface ClientSummary {
  readonly id: string;
  readonly name: string;
  readonly email: string;
  /** Without data the score is 0. */
  readonly hasScore: boolean;
  readonly engagementScore: number;
  /** The last workout; null without one. */
  readonly lastActive: string | null;
  readonly daysSinceActive: number | null;
  readonly activePlans: Readonly<Record<'workout' | 'nutrition' | 'supplement', boolean>>;
  readonly metrics: {
    /** Null without a session that was begun. */
    readonly workoutAdherence: number | null;
    /** Null without a goal that can be measured. */
    readonly goalsProgress: number | null;
    readonly lastContact: string | null;
  };
  readonly risks: readonly RiskLevel[];
  readonly contractDaysRemaining?: number;
  readonly quickStats: {
    readonly workouts30d: number;
    readonly prs30d: number;
    readonly goalsCompleted: number;
  };
}

export interface PortfolioAlert {
  readonly type: 'health-sync-stale' | 'contract-ending' | 'low-engagement';
  readonly severity: RiskLevel;
  readonly key: 'healthSyncStale' | 'contractsEnding' | 'lowEngagement';
  readonly params: Readonly<Record<string, number>>;
  readonly clients: readonly string[];
  readonly count: number;
  readonly createdDate: string;
}

export interface Opportunity {
  readonly type: 'advanced-programming';
  readonly key: 'advancedProgramming';
  readonly params: { readonly count: number; readonly score: number; readonly prs: number };
  readonly clients: readonly string[];
  readonly priority: number;
}

export interface PortfolioMetrics {
  readonly lastUpdated: string;
  readonly overview: {
    readonly totalClients: number;
    readonly activeClients: number;
    readonly newClients30d: number;
    /** Who was a client in the last 30 days. The two rates are shares of these, and say nothing without any. */
    readonly clientsIn30d: number;
    /** Over the last 30 days. */
    readonly churnRate: number;
    readonly retentionRate: number;
    /** Those who have the score that is averaged. */
    readonly scoredClients: number;
    readonly avgEngagementScore: number;
    /** What it was four weeks ago, going by those who were clients then and are still. */
    readonly prevAvgEngagementScore?: number;
  };
  readonly trends: Readonly<
    Record<'engagementTrend' | 'adherenceTrend' | 'retentionRate', readonly TimeSeriesPoint[]>
  >;
  readonly clientSegments: {
    readonly bands: readonly {
      readonly band: EngagementBand;
      readonly count: number;
      readonly clients: readonly ClientSummary[];
    }[];
  };
  readonly performance: {
    readonly workouts: {
      readonly totalSessions: number;
      readonly totalSessions30d: number;
      /** Absent while nobody has begun a session. */
      readonly avgAdherenceRate?: number | undefined;
      readonly totalPRsLast30d: number;
    };
  };
  readonly communication: {
    /** Hours. */
    readonly avgResponseTime: number;
    readonly totalNotesLast30d: number;
    readonly clientsNotContacted7d: number;
    readonly clientsNotContacted14d: number;
  };
  readonly goals: {
    readonly totalGoals: number;
    readonly completionRate: number;
    readonly goalsAtRisk: number;
    readonly clientsWithoutGoals: number;
  };
  readonly alerts: readonly PortfolioAlert[];
  readonly opportunities: readonly Opportunity[];
}

export interface PortfolioExerciseSummary {
  readonly exerciseId: string;
  readonly name: string;
  readonly clientCount: number;
  readonly totalSessions: number;
  readonly est1RM?: number;
  /** Kilograms; 0 without a set that counts. */
  readonly bestWeight: number;
  readonly bestSetReps: number;
}
