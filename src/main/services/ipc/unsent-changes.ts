/*
 * Lists the changes that the unsent ledger holds and carries out the user's decision to resend or
 * discard one. Listing turns each entry into a summary with a readable label. Both decisions go
 * through `decided`, which finds the entry by its key, gets the offline repository of its table
 * and runs the given step. `guarded` wraps all three members with a failure handler for their
 * channel.
 */
import type { IpcResponse } from '@shared/bridge/ipc-response';
import type { UnsentActionResult, UnsentChangeSummary } from '@shared/bridge/members/sync';
import { textOrNull } from '@shared/core/guards';
import { requiresHealthPolicy } from '@shared/health/health-tables';
import { type MirrorRow, sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { waitingFields } from '../sdk/offline/pending-change';
import type { SdkOfflineRepository } from '../sdk/offline/repository';
import {
  isConflictEntry,
  isMissingTemplateEntry,
  type UnsentEntry,
  unsentLedger,
} from '../sdk/offline/unsent-ledger';
import { guarded, logged } from './guarded';
import { serveMembers } from './serve-members';

const nameOf = (row: MirrorRow | null): string | null =>
  textOrNull(row?.name) ?? textOrNull(row?.title);

/** The row's own name, which a change of its other fields doesn't carry. */
function labelOf({ table, row_id, change }: UnsentEntry): string | null {
  // The stored row of a table under the health policy isn't read for its name. Such an entry is
  // labelled from its change alone, or has no label.
  const row = requiresHealthPolicy(table) ? null : sdkStorage.getRawRowById(table, row_id);
  // The waiting change comes first, so a template renamed from "Legs" to "Push" is listed as
  // "Push" although the stored row may differ.
  return nameOf(waitingFields(change)) ?? nameOf(row);
}

/**
 * An empty reason message becomes null and absent conflict fields become an empty list, so the
 * page needs no further checks for either.
 */
const toSummary = (entry: UnsentEntry): UnsentChangeSummary => ({
  id: entry.id,
  table: entry.table,
  rowId: entry.row_id,
  operation: entry.operation,
  reasonCode: entry.reason_code,
  reasonMessage: entry.reason_message || null,
  firstFailedAt: entry.first_failed_at,
  parkedAt: entry.parked_at,
  attempts: entry.attempts,
  kind: isConflictEntry(entry) ? 'conflict' : 'unsent',
  conflictFields: entry.conflict_fields ?? [],
  permissionReason: entry.permission_reason ?? null,
  label: labelOf(entry),
});

type Decision = (repo: SdkOfflineRepository, entry: UnsentEntry) => Promise<UnsentActionResult>;

async function resend(repo: SdkOfflineRepository, entry: UnsentEntry): Promise<UnsentActionResult> {
  // Only an entry whose template is missing is saved as a copy; the others are resent under their
  // row id. The copy's id goes back to the page, and without one the action counts as not done.
  if (!isMissingTemplateEntry(entry)) return { done: await repo.resendUnsent(entry.row_id) };
  const copyId = await repo.saveMissingTemplateAsCopy(entry.row_id);
  return copyId ? { done: true, copyId } : { done: false };
}

/** An entry that is gone was decided elsewhere meanwhile, which is no failure. */
const decided =
  (decide: Decision) =>
  async (key = ''): Promise<IpcResponse<UnsentActionResult>> => {
    if (!key) return { success: false, error: 'Invalid id' };
    const entry = unsentLedger.getByKey(key);
    if (!entry) return { success: true, data: { done: false } };
    const repo = mainSdkService.getOfflineRepo(entry.table);
    return { success: true, data: await decide(repo, entry) };
  };

const failed = (channel: string) => logged(`[IPC] ${channel} failed:`, 'Unknown error');

/** Lets the user decide about changes that never reached the server. */
export function registerUnsentChangesIpc(): void {
  serveMembers({
    listUnsentChanges: guarded(failed('sync:unsent:list'), () => ({
      success: true,
      data: unsentLedger.list().map(toSummary),
    })),
    resendUnsentChange: guarded(failed('sync:unsent:resend'), decided(resend)),
    discardUnsentChange: guarded(
      failed('sync:unsent:discard'),
      decided(async (repo, entry) => ({ done: await repo.discardUnsent(entry.row_id) })),
    ),
  });
}
