/** Training load in arbitrary units (AU), from logged sessions and from cardio recordings. */

import { asRecord } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { finiteOrNull, sum } from '../core/numbers';
import { instantMs } from '../days/client-day';
import type { RowFields } from '../sdk/table-row';
import { withoutRepeats } from '../training/recorded-twice';
import { isSessionCompleted } from '../training/session-status';

export type LoadSession = RowFields<
  'workout_sessions',
  | 'status'
  | 'started_at'
  | 'completed_at'
  | 'duration_minutes'
  | 'overall_rpe'
  | 'total_volume_kg'
  | 'deleted_at'
>;
export type LoadRecording = RowFields<
  'external_workouts',
  'started_at' | 'duration_s' | 'activity_type' | 'hr_summary' | 'matched_session_id' | 'deleted_at'
>;

export interface LoadEntry {
  /** Milliseconds since the epoch. */
  readonly startedAt: number;
  readonly au: number;
  readonly kind: 'strength' | 'cardio';
}

/** Seconds by heart-rate zone, 1 to 5. */
export type ZoneSeconds = ReadonlyMap<number, number>;

export interface UnifiedLoad {
  /** Oldest first. */
  readonly entries: readonly LoadEntry[];
  readonly cardioWithZones: number;
  readonly cardioWithoutZones: number;
}

const DEFAULT_RPE = 5;

/** The effort assumed for a recording without heart-rate zones; the first match wins. */
const ESTIMATED_RPE = [
  [/interval|hiit|boxing/i, 8],
  [/running|rowing|swimming/i, 6],
  [/hiking/i, 4],
  [/walking|yoga|pilates|stretching/i, 3],
] as const;

export function hrZoneKeyToZone(key: string): number | null {
  const [, zone] = /^z?([1-5])$/i.exec(key) ?? [];
  return zone ? Number(zone) : null;
}

export function parseZoneSeconds(hrSummary: unknown): ZoneSeconds | null {
  const zones = new Map<number, number>();
  for (const [key, value] of Object.entries(asRecord(jsonRecord(hrSummary).zone_seconds))) {
    const [zone, seconds] = [hrZoneKeyToZone(key), finiteOrNull(value)];
    if (zone !== null && seconds !== null) zones.set(zone, (zones.get(zone) ?? 0) + seconds);
  }
  return zones.size ? zones : null;
}

/** Edwards' method: the minutes in each zone times the zone's number. */
const zoneLoad = (zones: ZoneSeconds | null | undefined): number =>
  sum([...(zones ?? [])].map(([zone, seconds]) => (zone * Math.max(0, seconds)) / 60));

export function cardioLoadEntry(recording: {
  readonly startedAt: number;
  readonly durationS: number;
  readonly activityType?: string | null;
  readonly zoneSeconds?: ZoneSeconds | null;
}): LoadEntry {
  const { startedAt, durationS, activityType, zoneSeconds } = recording;
  const [, rpe = DEFAULT_RPE] = ESTIMATED_RPE.find(([type]) => type.test(activityType ?? '')) ?? [];
  return { startedAt, au: zoneLoad(zoneSeconds) || (rpe * durationS) / 60, kind: 'cardio' };
}

/** Foster's method: the session's reported effort times its minutes. */
function strengthEntry(session: LoadSession): LoadEntry[] {
  const startedAt = instantMs(session.started_at);
  const minutes = finiteOrNull(session.duration_minutes) ?? 0;
  // A cancelled appointment keeps the time at which it was to end.
  const isDone = session.completed_at && isSessionCompleted(session);
  if (session.deleted_at || !isDone || startedAt === null || minutes <= 0) return [];
  const rpe = finiteOrNull(session.overall_rpe) ?? DEFAULT_RPE;
  return [{ startedAt, au: rpe * minutes, kind: 'strength' }];
}

function unclaimedRecording(row: LoadRecording) {
  const startedAt = instantMs(row.started_at);
  const durationS = finiteOrNull(row.duration_s) ?? 0;
  // The session that a recording is matched to holds its load already.
  if (row.matched_session_id || startedAt === null || durationS <= 0) return [];
  const zoneSeconds = parseZoneSeconds(row.hr_summary);
  return [{ startedAt, durationS, activityType: row.activity_type, zoneSeconds }];
}

export function buildUnifiedLoad(
  sessions: readonly LoadSession[],
  recordings: readonly LoadRecording[],
): UnifiedLoad {
  const cardio = withoutRepeats(recordings).flatMap(unclaimedRecording);
  const cardioWithZones = cardio.filter(({ zoneSeconds }) => zoneLoad(zoneSeconds) > 0).length;
  const entries = [...sessions.flatMap(strengthEntry), ...cardio.map(cardioLoadEntry)];
  return {
    entries: entries.sort((a, b) => a.startedAt - b.startedAt),
    cardioWithZones,
    cardioWithoutZones: cardio.length - cardioWithZones,
  };
}
