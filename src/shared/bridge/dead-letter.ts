/** A write that the server has refused for good, or an assignment that a colleague has made as well. */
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
  /** Who has assigned it as well, or another nutrition plan in its place. */
  readonly colleague?: string;
  readonly changedAt?: string;
  /** What its author had written, for them to copy: the mirror may no longer hold the row. */
  readonly text?: string;
}
