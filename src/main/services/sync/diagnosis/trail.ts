import { randomUUID } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import type { DiagnosticEvent, SyncDiagnosis } from '@shared/mirror/sync-diagnosis';
import { sdkOutboxDb } from '../../persistence/outbox-db';
import { sdkStorage } from '../../persistence/sdk-storage';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { recoverPendingMetadata } from './recover-pending';
import { MAX_COUNT, sanitizeObservation } from './sanitize-observation';
import { TrailStore } from './trail-store';

const MAX_BUFFERED = 100;

/** What is known of one account in one company. Unlike the trail, it survives a wiped mirror. */
class ActorState {
  omittedEvents = 0;
  /** The instants of the last exchanges with the server. */
  readonly exchanges: { api?: string; upload?: string; download?: string } = {};
  /** No automatic upload before this time. */
  nextAttempt = 0;
  lastCheck = 0;
  lastSnapshot = { signature: '', at: 0 };

  constructor(
    readonly scope: string,
    readonly userId: string,
  ) {}
}

/** What happened to one actor's writes in one mirror. */
export class Trail {
  supportCase: Pick<SyncDiagnosis, 'reportState' | 'report'> = { reportState: 'none' };
  readonly #buffer = new Map<string, DiagnosticEvent>();

  constructor(
    readonly actor: ActorState,
    readonly store: TrailStore,
  ) {}

  /** In memory only, since a save must not wait for a second write. */
  record(observation: UnknownRecord): void {
    const event = sanitizeObservation(observation, randomUUID(), new Date());
    if (!event) return;
    const { resource, object_id, revision, stage, reason, mutation_id } = event;
    const key = [resource, object_id, revision, stage, reason, mutation_id].join();
    const same = this.#buffer.get(key);
    if (same) {
      const attempts = Math.max(same.attempts, event.attempts);
      this.#buffer.set(key, { ...same, attempts, repeat_count: same.repeat_count + 1 });
    } else if (this.#buffer.size < MAX_BUFFERED) {
      this.#buffer.set(key, event);
    } else {
      this.#omit(1);
    }
  }

  persist(recovered: readonly DiagnosticEvent[] = []): void {
    const events = [...recovered, ...this.#buffer.values()];
    this.#buffer.clear();
    this.#omit(this.store.add(events));
  }

  /** Check after every wait: the account may have changed, or the mirror been wiped. */
  isCurrent(): boolean {
    return currentTrail() === this;
  }

  #omit(count: number): void {
    this.actor.omittedEvents = Math.min(this.actor.omittedEvents + count, MAX_COUNT);
  }
}

let trail: Trail | null = null;

/** Null while nobody is signed in, the store is closed, or the mirror is somebody else's. */
export function currentTrail(): Trail | null {
  const userId = mainSdkService.getAuthToken() && mainSdkService.getUserId();
  const scope = JSON.stringify([userId, mainSdkService.getEffectiveTenantId()]);
  if (trail?.actor.scope !== scope) trail = null;
  const db = sdkOutboxDb();
  if (!userId || !db) return null;
  if (trail?.store.isIntactIn(db)) return trail;
  if (!trail && sdkStorage.getMirrorOwner() !== userId) return null;
  trail = new Trail(trail?.actor ?? new ActorState(scope, userId), new TrailStore(db, scope));
  trail.persist(recoverPendingMetadata(scope));
  return trail;
}
