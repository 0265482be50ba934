/** The server's limit for one span. */
export const MAX_SPAN_SECONDS = 3600;

/** A stretch of time that a staff member spent in one area, for one client or for none. */
export interface StaffTimeEvent {
  readonly feature_area: string;
  readonly client_id: string | null;
  readonly started_at: string;
  readonly duration_seconds: number;
}
