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
