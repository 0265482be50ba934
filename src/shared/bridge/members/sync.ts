import type { Difference } from '../../core/document-differences';
import type { IpcResponse } from '../../core/ipc-response';
import type { SyncDiagnosis } from '../../mirror/sync-diagnosis';
import type { SyncPassOutcome, SyncStatus } from '../../mirror/sync-status';
import type { SyncChangeSet } from '../../sdk/change-set';
import type { SyncDeadLetterEvent } from '../dead-letter';
import type { EntityRow, EntityWrite } from '../entity-access';
import { bareRequest, event, own, request, topic } from '../member';
import type { PendingWorkCounts } from './session';
import type { StoredMutationRecord } from './unexposed';

/** A write that never reached the server and waits for the user's decision. */
export interface UnsentChangeSummary {
  readonly id: string;
  readonly table: string;
  readonly rowId: string;
  readonly operation: string;
  readonly reasonCode: string;
  readonly reasonMessage: string | null;
  readonly firstFailedAt: string;
  readonly parkedAt: string;
  /** When the user made the change: weeks before, if the computer was off or offline. */
  readonly changedAt: string;
  readonly attempts: number;
  readonly kind: 'conflict' | 'unsent';
  readonly conflictFields: readonly string[];
  readonly permissionReason: string | null;
  /** The row's own name, or its text. */
  readonly label: string | null;
  /** Whose record it is, unless it is the user's own or the company's. */
  readonly clientName: string | null;
  /** What an entry of a workout plan is known by. */
  readonly exerciseId: string | null;
  /** Which set of that exercise, if it is one of a session. */
  readonly setNumber: number | null;
  /** Of a lost conflict: what the user had written, and what stands instead. */
  readonly differences: readonly Difference[];
}

export interface UnsentActionResult {
  readonly done: boolean;
  /** The new row, when a template that the server no longer has was saved as a copy. */
  readonly copyId?: string;
}

/** The mirror, its synchronisation and the writes that wait for it. */
export const syncMembers = {
  /** Stores all of them, in their order, or none. Returns the rows as they are stored. */
  writeTogether: request<[writes: readonly EntityWrite[]], readonly EntityRow[]>('sync:write'),
  getSyncStatus: request<[], SyncStatus>('sync:getStatus'),
  /** Says only that there is another status to ask for. */
  onSyncStatusChanged: event('sync:status:changed'),
  startInitialSync: request('sync:startInitialSync'),
  forceReinitSync: request('sync:forceReinit'),
  rehydrateLocal: request<[], { readonly counts: Readonly<Record<string, number>> }>(
    'sync:rehydrateLocal',
  ),
  syncToServer: request('sync:toServer'),
  syncFromServer: request<[], { readonly message: string }>('sync:fromServer'),
  syncNow: request<[], SyncPassOutcome>('sync:now'),
  checkConnectivity: request<[], boolean>('sync:checkConnectivity'),
  debugSyncCounts: request<[], Readonly<Record<string, number>>>('sync:debugCounts'),
  onSyncChanges: topic<SyncChangeSet>('sync:changes:'),
  onSyncDeadLetter: event<SyncDeadLetterEvent>('sync:dead-letter'),
  /** The refusals since the last call, for the one window that the user works in. */
  takeDeadLetters: request<[], readonly SyncDeadLetterEvent[]>('sync:dead-letter:take'),

  listUnsentChanges: request<[], readonly UnsentChangeSummary[]>('sync:unsent:list'),
  resendUnsentChange: request<[id: string], UnsentActionResult>('sync:unsent:resend'),
  discardUnsentChange: request<[id: string], UnsentActionResult>('sync:unsent:discard'),
  onSyncUnsentChanged: event('sync:unsent:changed'),

  observeSyncDiagnosis: bareRequest<[observation: unknown], void>('sync:diagnosis:observe'),
  getSyncDiagnosis: bareRequest<[], SyncDiagnosis>('sync:diagnosis:get'),
  sendSyncDiagnosis: bareRequest<[], SyncDiagnosis>('sync:diagnosis:send'),

  /** The main process returns a bare list; pages get it in an envelope. */
  mutationQueueLoad:
    own<() => Promise<IpcResponse<readonly StoredMutationRecord[]>>>('mutation-queue:load'),
  getMutationQueueCount: request<[], PendingWorkCounts>('mutations:getQueueCount'),
};
