/** The recovery score, sleep and strain of one client, as the server computes them. */

/** One length for every reader, so that they share a request. Long enough for a 28-day band. */
export const ERHOLUNG_SERIES_DAYS = 90;

export const ERHOLUNG_REASON_NEEDS_WEARABLE = 'needs_wearable';
export const ERHOLUNG_REASON_NEEDS_NIGHTS = 'needs_nights';
export const ERHOLUNG_REFERENCE_GOAL = 'goal';
export const ERHOLUNG_STATE_ABOVE = 'above';
export const ERHOLUNG_STATE_BELOW = 'below';
export const ERHOLUNG_STATE_CALIBRATING = 'calibrating';

export const SLEEP_COMPONENT_CONSISTENCY = 'consistency';
export const SLEEP_COMPONENT_EFFICIENCY = 'efficiency';
export const SLEEP_REFERENCE_GOAL = 'goal';
export const SLEEP_STATE_CALIBRATING = 'calibrating';

/** One input of a day's score. While it is calibrating, its zeros mean "not known yet". */
export interface ErholungContributor {
  readonly key: string;
  readonly value: number;
  readonly reference: number;
  readonly reference_kind: string;
  /** The weights of a day add up to 1. */
  readonly weight: number;
  readonly contribution: number;
  readonly state: string;
  readonly values_used: number;
  readonly band_lower: number;
  readonly band_upper: number;
}

export interface ErholungDay {
  readonly day: string;
  readonly score: number | null;
  readonly reason: string;
  readonly nights: number;
  readonly nights_needed?: number;
  readonly contributors: readonly ErholungContributor[];
}

export interface InsightsSleepComponent {
  readonly component: string;
  readonly value: number;
  readonly unit: string;
  /** For consistency: the usual onset, in minutes after midnight. */
  readonly reference: number;
  readonly reference_kind: string;
  readonly band_lower: number;
  readonly band_upper: number;
  readonly state: string;
  readonly values_used: number;
  readonly values_needed: number;
}

export interface InsightsSleepDebt {
  readonly present: boolean;
  /** Shortfalls only: a long night doesn't make up for a short one. */
  readonly minutes: number;
  readonly nights: number;
  readonly nights_with_value: number;
  readonly reference_kind: string;
  readonly series:
    | readonly {
        readonly day: string;
        readonly asleep: number | null;
        readonly deficit: number | null;
      }[]
    | null;
}

export interface InsightsSleepBlock {
  readonly components: readonly InsightsSleepComponent[];
  readonly debt: InsightsSleepDebt;
  readonly consistency_nights: number;
}

/** The strain of a day or a workout (0 to 21), or the score of a night (0 to 100). */
export interface WearableEntry {
  readonly score?: number | null;
  readonly reason?: string;
  /** Absent on workouts. */
  readonly day?: string;
  readonly title?: string;
  readonly coverage?: number;
  readonly provisional?: boolean;
  readonly partial?: boolean;
  readonly estimated_in_bed?: boolean;
  readonly extrapolated?: boolean;
}

export interface WearableBlock {
  readonly withheld?: boolean;
  readonly today?: WearableEntry | null;
  readonly days?: readonly WearableEntry[] | null;
  readonly workouts?: readonly WearableEntry[] | null;
  readonly sleep?: WearableEntry | null;
}

export interface InsightsErholungPayload {
  readonly today: ErholungDay | null;
  /** Oldest first; empty when withheld. */
  readonly series: readonly ErholungDay[];
  readonly days: number;
  readonly min_nights: number;
  readonly formula_version: number;
  readonly hrv_key: string;
  readonly sleep_goal_minutes: number | null;
  readonly subject_timezone: string;
  readonly withheld: boolean;
  readonly missing_consent: readonly string[];
  readonly recovery_basis?: string;
  /** Needs only the sleep grant, so it may be there although the score is withheld. */
  readonly sleep?: InsightsSleepBlock | null;
  readonly wearable?: WearableBlock | null;
}
