import { isRecord } from '@shared/core/guards';
import type { ConsentEpochs } from '@shared/sdk/health-consent';
import type { MirrorRow } from '../../../persistence/sdk-storage';

export type ChangeOperation = 'insert' | 'update' | 'delete';

/** The server's result for a change, or the lack of a response. */
export interface Verdict {
  readonly code: string;
  readonly message: string;
  readonly permission_reason?: string;
  /** Stamp of the version that won against this change. */
  readonly server_updated_at?: string;
}

/**
 * What the server still has to learn about one row. There is at most one for each row: two
 * mutations of a row would compete, because the server stamps the first with its own time and
 * then takes the second for the older one.
 */
export interface PendingChange {
  readonly id: string;
  readonly table: string;
  readonly operation: ChangeOperation;
  /** The whole row of an insert, the changed fields of an update; a delete never sends them. */
  readonly data?: MirrorRow;
  /**
   * The stamp of the version on which it is based, and what the edited fields were in it. The server
   * accepts the edit only while it still has this version.
   */
  readonly base?: MirrorRow;
  /** The same fields in a newer version of others, which the edit still has to be merged with. */
  readonly theirs?: MirrorRow;
  /** Of a removal: up to when its user knew what others had stored of the row's parts. */
  readonly knownUntil?: string;
  /** Of a removal: when others have changed the row, or a part of it, since. */
  readonly overtaken?: string;
  /** What the row is called and whose it is, for a refusal that comes when it is no longer here. */
  readonly about?: string;
  /** When the user made the latest edit that is folded in here. */
  readonly timestamp: string;
  readonly retryCount: number;
  /** Tells it from what another computer did to the row at the same time. */
  readonly origin?: string;
  /** The rows that it has switched off, latest first: should the server not take it, one is on again. */
  readonly switchedOff?: readonly string[];
  /** Increases with every fold; a response settles only the revision that was sent. */
  readonly revision?: number;
  readonly fkWaitCount?: number;
  /**
   * Increases when a rejection was definite, since the server would replay it under the same key.
   */
  readonly idempotencyRenewCount?: number;
  /** The server may hold the row already. */
  readonly insertAttempted?: boolean;
  /** An insert of a row that the server had already: refusing it takes nothing away. */
  readonly renewsRow?: boolean;
  readonly deleteAfterInsert?: boolean;
  /** Edits made after that insert had left; only a restore of the row still needs them. */
  readonly withdrawn?: MirrorRow;
  /** This delete undoes an insert that may have arrived. */
  readonly compensatingInsertDelete?: boolean;
  readonly lastError?: Verdict;
  readonly firstFailedAt?: string;
  readonly keepOnTerminalReject?: boolean;
  readonly healthConsentEpochs?: ConsentEpochs;
  readonly healthActorId?: string;
  /** This exact revision has been sent to the server, and no response has come back yet. */
  readonly sent?: boolean;
  /**
   * A revision that was sent but got no response, when there are newer edits. They stay separate
   * until it is settled, because its response carries the timestamp that they must exceed.
   */
  readonly earlier?: PendingChange;
  /** Stamp of the newest server version that pulls have kept out of the mirror for this change. */
  readonly heldBack?: string;
}

/** Whether the user has deleted the row, whatever still has to be sent before. */
export const isDeletedHere = (change: PendingChange | undefined): boolean =>
  change?.operation === 'delete' || change?.deleteAfterInsert === true;

export const revisionOf = (change: PendingChange): number => change.revision ?? 0;

/** Every field that waits to be sent, with its newest value. */
export const waitingFields = (change: PendingChange | undefined): MirrorRow =>
  change ? { ...waitingFields(change.earlier), ...change.data } : {};

/** Whether the row is to be on in place of others once all of this is sent. */
export const isSwitchedOn = (change: PendingChange): boolean =>
  change.switchedOff !== undefined &&
  !isDeletedHere(change) &&
  waitingFields(change).is_active === true;

/** What these fields held before the first edit that still waits. */
export const waitingBase = (change: PendingChange | undefined): MirrorRow =>
  change ? { ...change.base, ...waitingBase(change.earlier) } : {};

/** Whether the change takes the row away: from everybody, or a published one from its client. */
export const isRemoval = (change: PendingChange): boolean =>
  isDeletedHere(change) ||
  (change.operation === 'update' && waitingFields(change).published_at === null);

/** Reads one stored change; texts of an older release may lack optional fields. */
export const isPendingChange = (value: unknown): value is PendingChange =>
  isRecord(value) &&
  typeof value.id === 'string' &&
  value.id !== '' &&
  (value.operation === 'insert' || value.operation === 'update' || value.operation === 'delete');
