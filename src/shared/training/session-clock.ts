import { isRecord, isText } from '../core/guards';
import { jsonList } from '../core/json-column';
import { HOUR_MS } from '../days/civil-day';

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

/** So long after a set, the client has gone home and forgotten to end the session. */
const LONGEST_BREAK_MS = 3 * HOUR_MS;
/** A long run or ride is logged only when it is done. */
const LONGEST_FIRST_SET_MS = 12 * HOUR_MS;

/**
 * When the training of a session that nobody has ended was over: before its first long break, if not
 * now. What was logged after that break was only entered then.
 */
export function sessionEndMs(
  { started_at }: SessionClock,
  loggedAt: readonly string[],
  nowMs = Date.now(),
): number {
  const start = Date.parse(started_at ?? '');
  if (!Number.isFinite(start)) return nowMs;
  const logged = loggedAt.map((instant) => Date.parse(instant)).filter((at) => at >= start);
  let end = start;
  let patience = LONGEST_FIRST_SET_MS;
  for (const at of [...logged.sort((a, b) => a - b), nowMs]) {
    if (at - end > patience) return end;
    end = at;
    patience = LONGEST_BREAK_MS;
  }
  return end;
}
