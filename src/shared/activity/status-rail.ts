/** Where a client stands today, without any comparison. */
import type {
  NutritionAdherence,
  SupplementAdherence,
  TrainingAdherence,
} from '../analytics/adherence';
import type { WeekTrend } from './activity-feed';

export interface WindowAdherence {
  readonly training: TrainingAdherence;
  readonly nutrition: NutritionAdherence;
  readonly supplement: SupplementAdherence;
}

/**
 * Rows of four kinds share one list, so `id` has to be read together with `kind`.
 */
export interface CurrentPlanItem {
  readonly kind: 'phase' | 'workout' | 'nutrition' | 'supplement';
  readonly id: string;
  readonly name: string;
  /** The name of the running phase that the plan belongs to. */
  readonly phase: string | null;
  /** Null once it has begun. */
  readonly startDate: string | null;
  readonly endDate: string | null;
}

/**
 * Number and text can both be null, so a reader has to handle a metric without either. Unlike
 * `MetricComparisonCard`, it has no field for a yes/no value.
 */
export interface LatestMetric extends WeekTrend {
  readonly metric_key: string;
  readonly value_number: number | null;
  readonly value_text: string | null;
  readonly measured_at: string | null;
}

/**
 * A survey entry has no id of its own: `survey_id` and `scheduled_date` together tell two missed
 * days of one survey apart. That date is always set, whereas `due_date` and `deadline` may be
 * null.
 */
export interface OpenItems {
  readonly unansweredSurveys: readonly {
    readonly survey_id: string;
    readonly scheduled_date: string;
  }[];
  readonly overdueTasks: readonly {
    readonly id: string;
    readonly title: string;
    readonly due_date: string | null;
  }[];
  readonly overdueGoals: readonly {
    readonly id: string;
    readonly title: string;
    readonly deadline: string | null;
  }[];
}

export interface StatusRailResult {
  readonly today: string;
  /** Of the seven days that end today. */
  readonly weekAdherence: WindowAdherence & {
    /**
     * The bounds travel with the figures, so a reader need not work them out from `today`.
     */
    readonly window: { readonly start: string; readonly end: string };
  };
  readonly currentPlans: readonly CurrentPlanItem[];
  readonly latestMetrics: readonly LatestMetric[];
  readonly openItems: OpenItems;
}
