import type { EngagementCounts } from './portfolio-rollup';

export interface ClientEngagement extends EngagementCounts {
  /** A whole number from 0 to 100. */
  readonly score: number;
  /** Without one, the sessions don't count for the score. */
  readonly hasWorkoutPlan: boolean;
}

/** How the consistency scores of a company's clients are spread. */
export interface EngagementOverview {
  readonly totalClients: number;
  /** Of the clients who have data. */
  readonly scores: readonly number[];
  /** The clients with the lowest of the low scores, the lowest first. */
  readonly lowest: readonly ClientEngagement[];
}
