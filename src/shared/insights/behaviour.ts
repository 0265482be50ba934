/** How a measure differs between days with a behaviour and days without it. */

export interface BehaviourPair {
  readonly variable_key: string;
  readonly variable_family: string;
  /** The client's own name for it, or empty. */
  readonly variable_label: string;
  readonly target_key: string;
  readonly target_unit: string;
  readonly lag: string;
  /** Both sides have enough days, and are comparable. */
  readonly sufficient: boolean;
  readonly mean_with: number | null;
  readonly mean_without: number | null;
  readonly difference: number | null;
  readonly n_with: number;
  readonly n_without: number;
  readonly missing_with: number;
  readonly missing_without: number;
  readonly is_new: boolean;
  readonly pairing_note: string;
}

export interface BehaviourTarget {
  readonly key: string;
  readonly unit: string;
  readonly lag: string;
  readonly withheld: boolean;
  readonly missing_consent: readonly string[];
}

export interface InsightsBehaviourPayload {
  readonly pairs: readonly BehaviourPair[];
  readonly targets: readonly BehaviourTarget[];
  readonly missing_consent: readonly string[];
  readonly sufficient_count: number;
}
