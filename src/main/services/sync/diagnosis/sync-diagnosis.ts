/** Starts the sync diagnosis and serves its readers. No failure of it reaches whoever reported. */
import type { UnknownRecord } from '@shared/core/guards';
import type { SyncDiagnosis } from '@shared/mirror/sync-diagnosis';
import { desktop } from '../../../platform/current';
import { mainSdkService } from '../../sdk/main-sdk-service';
import { setSyncDiagnosticSink } from '../../sdk/offline/observations';
import { flush } from './flush';
import { snapshotOf } from './snapshot';
import { sendSupportCase } from './support-case';
import { currentTrail, type Trail } from './trail';

const FLUSH_DELAY_MS = 5_000;

/**
 * False before the start and again after quitting, which turns reading and noting into no-ops.
 */
let allowed = false;
let flushTimer: NodeJS.Timeout | undefined;
let isFlushing = false;

export const emptyDiagnosis = (state: SyncDiagnosis['state']): SyncDiagnosis => ({
  state,
  reportState: 'none',
  snapshot: null,
  events: [],
});

/** Call once per process. It follows sign-ins and sign-outs by itself. */
export function startSyncDiagnostics(): void {
  // On unless the variable is exactly `0`; unset counts as on.
  allowed = process.env.QUORVANDEL_SYNC_DIAGNOSTICS !== '0';
  if (!allowed) return;
  setSyncDiagnosticSink(
    (observation, ...owner) => {
      if (isSignedIn(...owner)) recordObservation({ ...observation });
    },
    (direction, ...owner) => {
      if (!isSignedIn(...owner)) return;
      note(({ actor: { exchanges } }) => {
        // Either direction proves that the server was reached, so both fields get the same
        // instant.
        exchanges.api = new Date().toISOString();
        exchanges[direction] = exchanges.api;
      });
    },
  );
  const { app, windows } = desktop();
  const releaseFocus = windows.onFocusChange((window) => {
    if (window) schedule();
  });
  app.onQuit(() => {
    // Has to come before `allowed` turns false, or `note` would do nothing. It also schedules a
    // pass, which is why the timer is cleared after it.
    note((trail) => trail.persist());
    allowed = false;
    clearTimeout(flushTimer);
    releaseFocus();
  });
  // The first pass doesn't depend on a report or a focused window.
  schedule();
}

export const recordObservation = (observation: UnknownRecord): void =>
  note((trail) => trail.record(observation));

export function readSyncDiagnosis(): SyncDiagnosis {
  if (!allowed) return emptyDiagnosis('disabled');
  try {
    const trail = currentTrail();
    if (!trail) return emptyDiagnosis(mainSdkService.getUserId() ? 'unavailable' : 'signed_out');
    // Writes out what was just recorded, so that the events and the snapshot read below include
    // it.
    trail.persist();
    const events = trail.store.events();
    return { state: 'ready', snapshot: snapshotOf(trail), events, ...trail.supportCase };
  } catch {
    return emptyDiagnosis('unavailable');
  }
}

export async function sendSyncDiagnosis(): Promise<SyncDiagnosis> {
  const diagnosis = readSyncDiagnosis();
  // Without a snapshot there is nothing to send, and the diagnosis already says why.
  const trail = diagnosis.snapshot && currentTrail();
  if (!trail) return diagnosis;
  await sendSupportCase(trail, diagnosis);
  // Read again, as sending has changed the report state.
  return readSyncDiagnosis();
}

/** Work of an earlier account may end late. */
const isSignedIn = (userId: string | null, companyId: string | null): boolean =>
  (!userId || userId === mainSdkService.getUserId()) &&
  (!companyId || companyId === mainSdkService.getEffectiveTenantId());

/**
 * Finding the trail can fail as well as writing to it, so both are inside the `try`.
 */
function note(write: (trail: Trail) => void): void {
  try {
    const trail = allowed && currentTrail();
    if (!trail) return;
    write(trail);
    schedule();
  } catch {
    // A save has succeeded whether or not it could be noted.
  }
}

function schedule(): void {
  // A waiting timer is kept, not restarted: reports at 0, 2 and 4 seconds lead to one pass at 5.
  // It doesn't keep the process alive.
  flushTimer ??= setTimeout(async () => {
    // Cleared first, so that reports during the pass can schedule the next one.
    flushTimer = undefined;
    // Two passes at once could both read the same unsent events and upload them twice, so this one
    // waits another round.
    if (isFlushing) return schedule();
    isFlushing = true;
    try {
      const trail = currentTrail();
      if (trail) await flush(trail);
    } catch {
      // The next pass tries again.
    } finally {
      // Also after a failure, or no later pass would ever run.
      isFlushing = false;
    }
  }, FLUSH_DELAY_MS).unref();
}
