/*
 * Carries out the automatic uploads of a trail: a snapshot, then unsent events, then answers to
 * what the server has asked for. The pace is kept in `trail.actor`, which holds the last snapshot,
 * the last poll and the earliest next attempt, so a pass may run far more often than something is
 * due.
 */
import { asRecord, isUuid } from '@shared/core/guards';
import { ApiEndpoints } from '@shared/sdk/schema/endpoints';
import { send } from './send';
import { signatureOf, snapshotOf } from './snapshot';
import type { Trail } from './trail';

const CHANGED_SNAPSHOT_AFTER_MS = 60_000;
const SAME_SNAPSHOT_AFTER_MS = 600_000;
const POLL_INTERVAL_MS = 60_000;
const EVENTS_PER_UPLOAD = 60;
const REQUESTS_PER_POLL = 10;

/** One pass of automatic uploads. A pause, whoever set it, holds back all that follows. */
export async function flush(trail: Trail): Promise<void> {
  const startedAt = Date.now();
  for (const step of [uploadSnapshot, uploadEvents, answerRequests]) {
    // Checked again before each step, because the one before may have waited on the network while
    // the account changed or a failure set a pause.
    if (!trail.isCurrent() || Date.now() < trail.actor.nextAttempt) return;
    await step(trail, startedAt);
  }
}

async function uploadSnapshot(trail: Trail, startedAt: number): Promise<void> {
  // Comes before the early returns, since uploadEvents reads the store right after this step.
  trail.persist();
  const last = trail.actor.lastSnapshot;
  if (startedAt - last.at <= CHANGED_SNAPSHOT_AFTER_MS) return;
  const body = snapshotOf(trail);
  const signature = signatureOf(body);
  // Five minutes after the last snapshot a changed one is sent and an equal one is not. Past ten
  // minutes an equal one goes too.
  if (signature === last.signature && startedAt - last.at <= SAME_SNAPSHOT_AFTER_MS) return;
  const response = await send(trail, ApiEndpoints.diagnosticSnapshot, { body });
  // Noted on success alone, so a failed snapshot is still due in the next pass.
  if (response?.ok) trail.actor.lastSnapshot = { signature, at: startedAt };
}

async function uploadEvents(trail: Trail): Promise<void> {
  const { store } = trail;
  const events = store.events({ unsentOnly: true, limit: EVENTS_PER_UPLOAD });
  if (events.length === 0) return;
  const body = { schema_version: 1, installation_id: store.installation(), events };
  const response = await send(trail, ApiEndpoints.diagnosticEvents, { body });
  // Events stay unsent until the server accepts them. With 150 waiting, three successful passes of
  // 60, 60 and 30 are needed.
  if (response?.ok) store.markSent(events);
}

async function answerRequests(trail: Trail, startedAt: number): Promise<void> {
  if (startedAt - trail.actor.lastCheck < POLL_INTERVAL_MS) return;
  // Set before the request, so that a failed poll also waits its full minute.
  trail.actor.lastCheck = Date.now();
  const query = `?installation_id=${trail.store.installation()}`;
  const response = await send(trail, ApiEndpoints.diagnosticRequests, { query });
  const { requests } = asRecord(response?.body);
  if (!response?.ok || !Array.isArray(requests)) return;
  for (const request of requests.slice(0, REQUESTS_PER_POLL)) {
    const { kind, request_id, expires_at } = asRecord(request);
    const hasExpired = Date.parse(String(expires_at)) <= Date.now();
    if (kind !== 'snapshot' || !isUuid(request_id) || hasExpired) continue;
    // Each answer waits on the network, and the account may have changed since the last one.
    if (!trail.isCurrent()) return;
    const body = { ...snapshotOf(trail), request_id };
    await send(trail, ApiEndpoints.diagnosticSnapshot, { body, manual: true });
  }
}
