export const SESSION_HR_CONSENT_CATEGORY = 'vitals';

export interface HeartRateReading {
  readonly atMs: number;
  readonly bpm: number;
  /** The session that the reading was tagged with, if any. */
  readonly sessionId?: string;
}

export interface SessionHrInput {
  readonly t0Ms: number;
  readonly t1Ms: number;
  readonly readings: readonly HeartRateReading[];
  /** Absent when it is unknown whether the viewer may see the pulse. */
  readonly entitled?: boolean;
  readonly sessionId: string;
}

export interface SessionHrTrack {
  readonly availability: 'present' | 'withheld' | 'no-window' | 'none' | 'unknown';
  /** `exact`: every reading is tagged with the session. `windowed`: matched by time alone. */
  readonly attribution: 'exact' | 'windowed' | 'mixed' | null;
  readonly exactCount: number;
  /** Oldest first. */
  readonly readings: readonly HeartRateReading[];
  readonly minBpm: number | null;
  readonly maxBpm: number | null;
}

export interface SessionHeartRateResult extends SessionHrTrack {
  readonly truncated: boolean;
  /** The series is the server's reduced view, not every reading. */
  readonly reduced: boolean;
  readonly detailState: 'available' | 'withheld' | 'not_recorded' | 'unavailable';
  readonly summary?: Readonly<Record<'avg_hr' | 'min_hr' | 'max_hr', number | null>>;
}

export interface SessionHeartRateIpcArgs {
  readonly clientUserId: string;
  readonly sessionId: string;
  readonly fromMs: number;
  readonly toMs: number;
  /** The identity that the page believes it has. */
  readonly viewerUserId?: string | null;
  readonly companyId?: string | null;
}

export interface SessionHeartRatePoint {
  readonly measuredAt: string;
  readonly bpm: number;
}

const EMPTY_TRACK = {
  attribution: null,
  exactCount: 0,
  readings: [],
  minBpm: null,
  maxBpm: null,
} as const;

export function classifySessionHr(input: SessionHrInput): SessionHrTrack {
  const { t0Ms, t1Ms, entitled, sessionId } = input;
  if (entitled === false) return { ...EMPTY_TRACK, availability: 'withheld' };
  if (!Number.isFinite(t1Ms - t0Ms) || t1Ms <= t0Ms) {
    return { ...EMPTY_TRACK, availability: 'no-window' };
  }
  const readings = input.readings
    .filter(({ atMs, bpm }) => atMs >= t0Ms && atMs <= t1Ms && Number.isFinite(bpm) && bpm > 0)
    .filter((reading) => !reading.sessionId || reading.sessionId === sessionId)
    .sort((a, b) => a.atMs - b.atMs);
  if (readings.length === 0) return { ...EMPTY_TRACK, availability: entitled ? 'none' : 'unknown' };

  const exactCount = readings.filter((reading) => reading.sessionId).length;
  const whenTagged = exactCount === readings.length ? 'exact' : 'mixed';
  const rates = readings.map(({ bpm }) => bpm);
  return {
    availability: 'present',
    attribution: exactCount === 0 ? 'windowed' : whenTagged,
    exactCount,
    readings,
    minBpm: Math.min(...rates),
    maxBpm: Math.max(...rates),
  };
}
