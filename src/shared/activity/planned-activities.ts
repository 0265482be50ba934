/** The runs, rides and swims that a contract's plans prescribe, and what fulfilled them. */
import type { ClientContractArgs } from './activity-feed';

export const ACTIVITY_CONSENT_CATEGORY = 'activity';

/** Entered by hand, imported from a device, or marked as done in a session. */
export type ActivityFulfilmentKind = 'manual' | 'imported' | 'ticked';

export interface ActivityFulfilment {
  readonly kind: ActivityFulfilmentKind;
  readonly sourceType: string | null;
  /** The recorded type, which may differ from the planned one. */
  readonly activityType: string | null;
  readonly occurredAt: string | null;
  readonly durationSeconds: number | null;
  readonly distanceMetres: number | null;
  readonly linkedToSession: boolean;
}

export interface PlannedActivityEntry {
  readonly entryId: string;
  readonly workoutId: string;
  readonly workoutName: string;
  /** Null for a workout with more days than one. */
  readonly day: string | null;
  readonly planId: string;
  readonly planName: string;
  readonly activityType: string | null;
  /** Rows of the prescription; 0 when it is unreadable. */
  readonly rowCount: number;
  readonly fulfilment: ActivityFulfilment | null;
}

export interface UnmatchedActivityRecording {
  readonly recordingId: string;
  readonly title: string | null;
  readonly activityType: string | null;
  readonly sourceType: string;
  readonly startedAt: string | null;
  readonly durationSeconds: number | null;
  readonly distanceMetres: number | null;
  readonly linkedToSession: boolean;
}

export interface PlannedActivitiesArgs extends ClientContractArgs {
  /** Ignored over the bridge, where the signed-in company counts. */
  readonly companyId?: string | null;
  readonly recordingWindowDays?: number;
}

export interface PlannedActivitiesResult {
  readonly entries: readonly PlannedActivityEntry[];
  /** Newest first. */
  readonly unmatchedRecordings: readonly UnmatchedActivityRecording[];
  /** Distinguishes "nothing recorded" from "not shared with the company". */
  readonly consent: 'granted' | 'withheld' | 'unknown';
}
