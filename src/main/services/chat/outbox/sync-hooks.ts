import type { TableName } from '@shared/sdk/schema/tables';

/** What the outbox needs of the sync engine, which is a higher layer. */
interface ChatSyncHooks {
  /** Fetches the rows that have changed. */
  pull?: (table: TableName) => Promise<unknown>;
  /** Fetches all rows again. */
  resync?: (table: TableName) => Promise<unknown>;
}

export const chatSyncHooks: ChatSyncHooks = {};
