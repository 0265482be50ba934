import { textOrNull } from '@shared/core/guards';
import { type Release, releaseAll } from '@shared/core/release';
import { MAX_SPAN_SECONDS, type StaffTimeEvent } from '@shared/usage/staff-time';
import { z } from 'zod';
import { desktop } from '../../platform/current';
import { broadcast } from '../broadcast';
import { enqueueEvents, flushEventOutboxForTrigger } from './outbox/event-outbox';
import { onWindowBlur } from './window-blur';

const span = z.object({
  feature_area: z.string(),
  client_id: z.unknown().optional().transform(textOrNull),
  started_at: z.string(),
  duration_seconds: z
    .number()
    .positive()
    .transform((seconds) => Math.min(Math.floor(seconds), MAX_SPAN_SECONDS)),
});

/** Skips invalid spans, and those under a second: the server would refuse its whole batch. */
export function toStaffTimePayloads(events: unknown): StaffTimeEvent[] {
  if (!Array.isArray(events)) return [];
  return events
    .flatMap((event) => span.safeParse(event).data ?? [])
    .filter(({ duration_seconds }) => duration_seconds > 0);
}

export async function enqueueScreenTime(events: unknown): Promise<number> {
  const queued = await enqueueEvents('staff_time', toStaffTimePayloads(events));
  // The span that a blur has ended arrives after that blur's flush.
  if (queued > 0 && !desktop().windows.focused()) flushEventOutboxForTrigger('window-blur');
  return queued;
}

/** Tells the windows when nobody is working, so that they stop their timers. */
export function startScreenTimeService(): Release {
  const { windows, power } = desktop();
  const idle = () => broadcast('onScreenTimeIdle', true);
  const back = () => broadcast('onScreenTimeIdle', false);
  return releaseAll([
    onWindowBlur(idle),
    windows.onFocusChange((window) => window && back()),
    ...(['suspend', 'lock', 'shutdown'] as const).map((event) => power.on(event, idle)),
    ...(['resume', 'unlock'] as const).map((event) => power.on(event, back)),
  ]);
}
