/** A write that the server has refused for good. */
export interface SyncDeadLetterEvent {
  readonly table: string;
  readonly id: string;
  readonly operation: string;
  readonly code: string | null;
  readonly permissionReason: string | null;
  readonly message: string | null;
  /** Whose record it is, where that is known. */
  readonly clientId?: string | null | undefined;
  /** What the record is called, and whose it is. */
  readonly about?: string;
  readonly changedAt?: string;
  /** What its author had written, for them to copy: the mirror may no longer hold the row. */
  readonly text?: string;
}
