/** How a client's scheduled supplement doses were taken over a period. */

interface DoseCounts {
  readonly scheduled: number;
  readonly taken: number;
  /** Null when nothing was scheduled. */
  readonly miss_rate_pct: number | null;
}

export interface DoseTimeBucket extends DoseCounts {
  /** A time of day, or `unscheduled` for doses without one. */
  readonly bucket: string;
  readonly missed: number;
}

export interface DoseTimingItem extends DoseCounts {
  readonly plan_item_id: string;
  readonly name: string;
}

export interface InsightsAdherencePayload {
  readonly supplements: {
    readonly total_scheduled: number;
    readonly total_taken: number;
    readonly buckets: readonly DoseTimeBucket[];
    readonly items: readonly DoseTimingItem[];
  };
}
