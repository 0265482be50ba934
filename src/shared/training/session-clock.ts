import { isRecord, isText } from '../core/guards';
import { jsonList } from '../core/json-column';

export interface SessionClock {
  readonly started_at?: string | null;
  readonly pause_periods?: unknown;
}

/** In milliseconds. An open pause never ends; an unreadable timestamp is NaN. */
interface Pause {
  readonly from: number;
  readonly to: number;
}

function readPauses(stored: unknown): Pause[] {
  return jsonList(stored)
    .filter(isRecord)
    .flatMap(({ paused_at, resumed_at = null }) => {
      if (!isText(paused_at) || !(resumed_at === null || isText(resumed_at))) return [];
      const to = resumed_at === null ? Infinity : Date.parse(resumed_at);
      return [{ from: Date.parse(paused_at), to }];
    });
}

export function isSessionPaused(clock: SessionClock): boolean {
  const last = readPauses(clock.pause_periods).at(-1);
  return last !== undefined && Number.isFinite(last.from) && last.to === Infinity;
}

/** Whole seconds without the pauses. Older rows hold overlapping pauses, which count once. */
export function sessionActiveSeconds(clock: SessionClock, endMs = Date.now()): number | null {
  const start = Date.parse(clock.started_at ?? '');
  if (!Number.isFinite(start) || !Number.isFinite(endMs)) return null;

  const pauses = readPauses(clock.pause_periods)
    .filter(({ from, to }) => to > from)
    .sort((a, b) => a.from - b.from);
  let pausedMs = 0;
  let countedUntil = start;
  for (const pause of pauses) {
    const from = Math.max(pause.from, countedUntil);
    const to = Math.min(pause.to, endMs);
    if (to <= from) continue;
    pausedMs += to - from;
    countedUntil = to;
  }
  return Math.max(0, Math.floor((endMs - start - pausedMs) / 1000));
}

const HOUR_MS = 3_600_000;
/** What is logged later was entered after the training. */
const LONGEST_SESSION_MS = 12 * HOUR_MS;
/** So long after a set, the client has gone home and forgotten to end the session. */
const LONGEST_BREAK_MS = 3 * HOUR_MS;

/** When the training of a session that nobody has ended was over: with its last set, if not now. */
export function sessionEndMs(
  { started_at }: SessionClock,
  loggedAt: readonly string[],
  nowMs = Date.now(),
): number {
  const start = Date.parse(started_at ?? '');
  if (!Number.isFinite(start)) return nowMs;
  const trained = loggedAt
    .map((instant) => Date.parse(instant))
    .filter((at) => at >= start && at - start <= LONGEST_SESSION_MS);
  const last = Math.max(start, ...trained);
  // A long run or ride is logged only when it is done.
  const patience = trained.length > 0 ? LONGEST_BREAK_MS : LONGEST_SESSION_MS;
  return nowMs - last > patience ? last : nowMs;
}
