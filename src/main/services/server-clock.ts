import { readFileSync } from 'node:fs';
import { uptime } from 'node:os';
import { join } from 'node:path';
import { asRecord } from '@shared/core/guards';
import { finiteOrNull } from '@shared/core/numbers';
import { desktop } from '../platform/current';
import { writeFileAtomically } from './atomic-file';
import { isPage } from './foreign-page';

const SECOND_MS = 1000;
/** Smaller steps are the system's own corrections. */
const SET_BY_HAND_MS = 60_000;

const file = () => join(desktop().app.userData, 'server-clock.json');

/** What the last run learned: a start offline knows no better. */
function readOffset(): number {
  try {
    return finiteOrNull(asRecord(JSON.parse(readFileSync(file(), 'utf8'))).offsetMs) ?? 0;
  } catch {
    return 0;
  }
}

let offsetMs: number | undefined;
let savedOffsetMs = 0;

/** How far the server's clock is ahead of this machine's, which may be set to anything. */
function knownOffset(): number {
  if (offsetMs === undefined) {
    savedOffsetMs = readOffset();
    offsetMs = savedOffsetMs;
  }
  return offsetMs;
}

function setOffset(ms: number): void {
  offsetMs = ms;
  if (Math.abs(ms - savedOffsetMs) <= SET_BY_HAND_MS) return;
  savedOffsetMs = ms;
  try {
    writeFileAtomically(file(), JSON.stringify({ offsetMs }));
  } catch {
    // It holds for this run all the same.
  }
}

/** The machine's start, read off its clock, moves only when that is set. */
const startOfMachine = () => Date.now() - uptime() * SECOND_MS;
let machineStartedAt = startOfMachine();

/** The header has whole seconds, so it only says between which bounds the difference lies. */
export function noteServerTime(response: Response, askedAt: number): void {
  // A hotspot's own clock can be years off.
  if (isPage(response)) return;
  const time = Date.parse(response.headers.get('Date') ?? '');
  if (Number.isNaN(time)) return;
  const leastMs = time - Date.now();
  const known = knownOffset();
  if (known < leastMs || known > time + SECOND_MS - askedAt) setOffset(leastMs);
  machineStartedAt = startOfMachine();
}

/** The server's clock is known to a second and the time that a response takes. */
const ACCURACY_MS = 5 * SECOND_MS;

/** Tells of a stamp of the server whether it may be from now on. */
export function fromNowOn(): (stamp: string | null | undefined) => boolean {
  const earliest = serverNow() - ACCURACY_MS;
  return (stamp) => Date.parse(stamp ?? '') >= earliest;
}

/** What the server's clock showed when this machine's showed that, as far as is known by now. */
export const serverTimeAt = (machineTime: number): number =>
  serverNow() - (Date.now() - machineTime);

/** To stamp edits with, and to compare with the server's timestamps. Also known offline. */
export function serverNow(): number {
  const setAheadMs = startOfMachine() - machineStartedAt;
  if (Math.abs(setAheadMs) > SET_BY_HAND_MS) {
    setOffset(knownOffset() - setAheadMs);
    machineStartedAt += setAheadMs;
  }
  return Date.now() + knownOffset();
}
