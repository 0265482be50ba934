/** The figures behind the portfolio's report pages, one kind at a time. */
import type { MuscleBalance } from './muscle-balance';
import type { MuscleLoad } from './muscle-load';

export interface PortfolioRollupRequest {
  readonly companyId: string;
  readonly kind: PortfolioRollupKind;
  /** An instant, or a day for its midnight in UTC. */
  readonly since: string;
  /** In place of `since`: this many times 24 hours, as far as is known after days without a connection. */
  readonly rangeDays?: number;
  /** The weakest correlation to list. */
  readonly minCoefficient?: number;
  readonly clientContractId?: string | null;
  readonly clientUserId?: string | null;
}

export interface RollupRecord {
  readonly clientId: string;
  readonly exerciseId: string;
  readonly equipmentVariantId: string | null;
  readonly maxWeightKg: number;
  readonly repsAtMax: number;
  readonly achievedAt: string;
}

export interface EngagementCounts {
  readonly clientId: string;
  readonly workouts: number;
  /** Sent by the client. */
  readonly messages: number;
  readonly surveyCompletions: number;
}

export interface StoredCorrelation {
  readonly userId: string;
  readonly metricAKey: string;
  readonly metricBKey: string;
  readonly coefficient: number;
  readonly sampleSize: number;
  readonly lastComputedAt: string;
}

export interface Cohort {
  /** `YYYY-MM` */
  readonly cohort: string;
  readonly started: number;
  readonly activeNow: number;
  readonly churned: number;
  readonly retentionPct: number;
}

export interface MessageCounts {
  readonly total: number;
  readonly fromStaff: number;
  readonly fromClients: number;
}

export interface PortfolioRollups {
  readonly 'muscle-load': { readonly load: MuscleLoad; readonly sessionCount: number };
  /** The heaviest first. */
  readonly 'personal-records': { readonly records: readonly RollupRecord[] };
  readonly 'engagement-counts': { readonly clients: readonly EngagementCounts[] };
  readonly 'training-volume': {
    readonly hasSummaryData: boolean;
    readonly summary: {
      readonly totalVolume: number;
      readonly totalSessions: number;
      readonly activeClients: number;
      readonly avgVolumePerClient: number;
      readonly avgVolumePerSession: number;
    };
    readonly trend: readonly { readonly at: string; readonly value: number }[];
    readonly clients: readonly {
      readonly clientId: string;
      readonly volume: number;
      readonly sessions: number;
    }[];
  };
  readonly 'muscle-balance': MuscleBalance & { readonly isEmpty: boolean };
  /** The strongest first. */
  readonly correlations: { readonly insights: readonly StoredCorrelation[] };
  /** Of the conversations in which one of the clients takes part. */
  readonly communication: {
    readonly summary: MessageCounts;
    /** Every day from the first message on, in this machine's calendar. */
    readonly trend: readonly (MessageCounts & { readonly day: string })[];
    /** Those with messages, the busiest first. */
    readonly conversations: readonly (MessageCounts & {
      readonly conversationId: string;
      readonly title: string | null;
      readonly clientIds: readonly string[];
    })[];
  };
  readonly cohort: { readonly cohorts: readonly Cohort[] };
}
export type PortfolioRollupKind = keyof PortfolioRollups;

export type PortfolioRollupResult<Kind extends PortfolioRollupKind = PortfolioRollupKind> = {
  readonly [K in Kind]: { readonly kind: K } & PortfolioRollups[K];
}[Kind];
