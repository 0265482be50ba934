/*
 * Turns what becomes of a queued change into observations for the sync diagnosis, one path for a
 * local save and one for a refused or failed request. Both return at once unless syncing is
 * observed. A save's reports are handed to the commit's `after`, while a failure is reported
 * immediately.
 */
import { idempotencyKeyFor } from './change/change-identity';
import type { PendingChange } from './change/pending-change';
import {
  diagnosticMutationID,
  diagnosticReason,
  diagnosticResource,
  isSyncObserved,
  observeSync,
  type SyncObservation,
} from './observations';
import type { AfterCommit, TableCore } from './table-core';

/** Reports a local save's effect on the outbox to the sync diagnosis. */
export function trailSave(
  core: TableCore,
  change: PendingChange,
  replaced: PendingChange | undefined,
  queued: PendingChange | null,
  after: AfterCommit,
): void {
  if (!isSyncObserved()) return;
  const { account, table } = core;
  // Read now and not in the callback, so that the reports carry whoever made the save.
  const userId = account.getUserId();
  const companyId = account.getEffectiveTenantId();
  const report = (
    stage: SyncObservation['stage'],
    reason: SyncObservation['reason'],
    { timestamp }: PendingChange,
    named?: PendingChange,
  ) =>
    observeSync(
      {
        resource: diagnosticResource(table),
        object_id: change.id,
        stage,
        reason,
        revision: timestamp,
        ...(named && { mutation_id: diagnosticMutationID(idempotencyKeyFor(named)) }),
      },
      userId,
      companyId,
    );
  // By the time this runs the repository may be disposed or another user signed in; the save is
  // then left out of the trail.
  after.once(`trail ${change.id}`, () => {
    if (core.isDisposed() || account.getUserId() !== userId) return;
    report('local_saved', 'none', change);
    // An edit that takes the place of a waiting one ends that one under its own mutation id and
    // revision.
    if (replaced) report('superseded', 'none', replaced, replaced);
    // With null nothing is left to send, so the change itself ends as cancelled.
    if (queued) report('queued', 'none', queued, queued);
    else report('superseded', 'cancelled', change, change);
  });
}

/** Tells the sync diagnosis that a change was refused for good, or that its request failed. */
export function trailFailure(
  { account, table }: TableCore,
  change: PendingChange,
  stage: 'rejected' | 'queued',
  { code, status }: { readonly code?: string; readonly status?: number },
): void {
  if (!isSyncObserved()) return;
  observeSync(
    {
      resource: diagnosticResource(table),
      object_id: change.id,
      stage,
      reason: diagnosticReason(code, status),
      revision: change.timestamp,
      mutation_id: diagnosticMutationID(idempotencyKeyFor(change)),
      attempts: change.retryCount,
      http_status: status,
    },
    account.getUserId(),
    account.getEffectiveTenantId(),
  );
}
