/*
 * Turns one recorded session into a heart-rate curve, one `metric_entries` row for every 30
 * seconds from start to end inclusive.
 */
import { instantOf } from '../clock';
import type { Client, DataContext } from './demo-data';
import { between } from './seed';
import { WATCH } from './series';

const STEP_MS = 30_000;

interface Session {
  readonly id: string;
  readonly start: number;
  readonly minutes: number;
}

/** The watch's readings of a session: a warm-up, then a peak at the end of every set. */
export function addPulse(
  { seed, add }: DataContext,
  client: Client,
  session: Session,
  sets: number,
): void {
  const dice = seed.dice('pulse', client.name, session.minutes);
  // An hour gives 120 steps and therefore 121 readings.
  const steps = (session.minutes * 60_000) / STEP_MS;
  for (let step = 0; step <= steps; step += 1) {
    const done = step / steps;
    // Peaks where `done * sets` is whole; squaring narrows them. The peak at the very start is
    // muted by a `warmth` of 0.
    const effort = ((1 + Math.cos(2 * Math.PI * done * sets)) / 2) ** 2;
    const warmth = Math.min(1, done * 8);
    const measured_at = instantOf(session.start + step * STEP_MS);
    // The curve begins at 82 and tops out at 82 + 22 + 12 + 42 = 158, give or take 3.
    add(
      'metric_entries',
      {
        id: seed.id('pulse', session.id, step),
        user_id: client.id,
        session_id: session.id,
        metric_key: 'heart_rate',
        value_number:
          Math.round(82 + warmth * (22 + 12 * done + 42 * effort)) + between(dice, -3, 3),
        unit: 'bpm',
        source_type: 'health_connect',
        ...WATCH,
        measured_at,
      },
      measured_at,
    );
  }
}
