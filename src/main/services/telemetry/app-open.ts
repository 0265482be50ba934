/*
 * Queues an app_opened event unless one was recorded less than half an hour ago. A JSON file under
 * userData holds the installation id and the time of the last recorded opening. recordAppOpen
 * reads that file, writes the new time, queues the event and then flushes its kind; when nothing
 * was queued it puts the earlier time back, so the next start can try again.
 */
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { desktop } from '../../platform/current';
import { writeFileAtomically } from '../atomic-file';
import { enqueueEvent, flushEventOutbox } from './outbox/event-outbox';

const MIN_SPACING_MS = 30 * 60_000;

export const appOpenStatePath = (): string => join(desktop().app.userData, 'app-open.json');

/** A missing or unreadable file counts as empty. */
export function readAppOpenState(path: string): UnknownRecord {
  try {
    return asRecord(JSON.parse(readFileSync(path, 'utf8')));
  } catch {
    return {};
  }
}

export const appOpenedEvent = (occurredAt: string, installationId: string) => ({
  name: 'app_opened',
  occurred_at: occurredAt,
  installation_id: installationId,
  platform: desktop().app.platform,
});

/** Returns whether an opening was queued. */
export async function recordAppOpen(now = new Date()): Promise<boolean> {
  const path = appOpenStatePath();
  const state = readAppOpenState(path);
  const earlier = textOrNull(state.lastRecordedAt);
  // An unparsable time gives NaN, and a comparison with NaN is false, so the opening is recorded.
  if (now.getTime() - Date.parse(earlier ?? '') < MIN_SPACING_MS) return false;

  const installationId = textOrNull(state.installationId) ?? randomUUID();
  const save = (lastRecordedAt: string | null) =>
    writeFileAtomically(path, JSON.stringify({ ...state, installationId, lastRecordedAt }));
  // Saved before the enqueue is awaited, so that a second call meanwhile reads the new time and
  // returns false.
  save(now.toISOString());
  let queued = 0;
  try {
    queued = await enqueueEvent('app_opened', appOpenedEvent(now.toISOString(), installationId));
  } finally {
    // Also reached when enqueueEvent throws, as `queued` is then still 0. The installation id
    // stays in the file either way.
    if (queued === 0) save(earlier);
  }
  if (queued > 0) await flushEventOutbox('app_opened');
  return queued > 0;
}
