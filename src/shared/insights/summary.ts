/** The server's nightly rollups of one client. They end today, whatever period is asked for. */
import type { CorrelationRow } from './correlations';

export interface AdherenceDay {
  readonly day: string;
  readonly target_calories: number | null;
  readonly actual_calories: number | null;
  readonly adherence_pct_calories: number | null;
  readonly target_protein_g: number | null;
  readonly actual_protein_g: number | null;
  readonly adherence_pct_protein: number | null;
}

export interface RecentPR {
  readonly id: string;
  readonly achieved_at: string;
  readonly exercise_id: string;
  readonly max_weight_kg: number | null;
  readonly reps_at_max: number | null;
  readonly estimated_one_rep_max: number | null;
}

/** Its weight is read off one machine's own scale, and compares only with that machine. */
export type RecentPRMachine = RecentPR;

export interface InsightsSummary {
  readonly adherence: {
    readonly days: readonly AdherenceDay[];
    readonly avg_pct_calories: number | null;
    readonly avg_pct_protein: number | null;
  } | null;
  readonly recent_prs: readonly RecentPR[];
  readonly recent_pr_machines: readonly RecentPRMachine[];
  readonly top_correlations: readonly CorrelationRow[];
  readonly correlations_withheld?: boolean;
}
