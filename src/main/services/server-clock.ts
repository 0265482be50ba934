import { uptime } from 'node:os';

const SECOND_MS = 1000;
/** Smaller steps are the system's own corrections. */
const SET_BY_HAND_MS = 60_000;

/** How far the server's clock is ahead of this machine's, which may be set to anything. */
let offsetMs = 0;

/** The machine's start, read off its clock, moves only when that is set. */
const startOfMachine = () => Date.now() - uptime() * SECOND_MS;
let machineStartedAt = startOfMachine();

/** The header has whole seconds, so it only says between which bounds the difference lies. */
export function noteServerTime({ headers }: Response, askedAt: number): void {
  const time = Date.parse(headers.get('Date') ?? '');
  if (Number.isNaN(time)) return;
  const leastMs = time - Date.now();
  if (offsetMs < leastMs || offsetMs > time + SECOND_MS - askedAt) offsetMs = leastMs;
  machineStartedAt = startOfMachine();
}

/** To stamp edits with, and to compare with the server's timestamps. Also known offline. */
export function serverNow(): number {
  const setAheadMs = startOfMachine() - machineStartedAt;
  if (Math.abs(setAheadMs) > SET_BY_HAND_MS) {
    offsetMs -= setAheadMs;
    machineStartedAt += setAheadMs;
  }
  return Date.now() + offsetMs;
}
