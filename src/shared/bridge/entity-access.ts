import type { IpcResponse } from '../core/ipc-response';
import type { PagedResult, PageParams, PageQuery } from '../mirror/page-query';
import { type EntityName, entityChannels } from '../sdk/entity-channels';

export type EntityRow = Readonly<Record<string, unknown>>;
export type EntityId = string | number;

/** What a page can do with the rows of one entity. */
export interface EntityAccessor<Row = EntityRow> {
  create(data: Partial<Row>): Promise<IpcResponse<Row>>;
  get(id: EntityId): Promise<IpcResponse<Row | null>>;
  getPage(params?: PageParams): Promise<IpcResponse<PagedResult<Row>>>;
  getPageAdvanced(query?: PageQuery): Promise<IpcResponse<PagedResult<Row>>>;
  /** `lost`: documents as the user wanted them, where an edit of somebody else stands instead. */
  update(
    id: EntityId,
    updates: Partial<Row>,
    lost?: Partial<Row>,
  ): Promise<IpcResponse<Row | null>>;
  delete(id: EntityId): Promise<IpcResponse<boolean>>;
}

export type EntityVerb = keyof EntityAccessor;

/** One of several writes that are stored together. */
export interface EntityWrite {
  readonly entity: string;
  readonly operation: 'create' | 'update' | 'delete';
  readonly id: string;
  /** Of a new row all, of an old one those that change. */
  readonly fields: EntityRow;
}

/** The operations offered to pages, and which of them write. */
export const entityVerbs = {
  create: 'write',
  get: 'read',
  getPage: 'read',
  getPageAdvanced: 'read',
  update: 'write',
  delete: 'write',
} satisfies Readonly<Record<EntityVerb, 'read' | 'write'>>;

/** Served in the main process for its own use. */
const WITHHELD: readonly EntityName[] = [
  'chatMessageReactions',
  'chatMessageReadReceipts',
  'chatTypingIndicators',
  'companyExerciseLibrary',
  'companyRecipes',
  'paymentMethods',
  'paymentTransactions',
  'personalRecipes',
];

const ALLOWED_ENTITIES: ReadonlySet<string> = new Set(
  entityChannels.filter((name) => !(WITHHELD as readonly string[]).includes(name)),
);

/** Written by the server or through channels of their own, never through the generic ones. */
const READ_ONLY_ENTITIES: ReadonlySet<string> = new Set<EntityName>([
  'healthDataConsent',
  'chatMessages',
  'chatConversations',
  'chatConversationParticipants',
  'clientPersonalRecords',
  'clientWeeklySummaries',
  'clientMuscleVolume',
  'clientCorrelationInsights',
]);

/** Why a page may not do this, or null when it may. */
export function refusal(entity: string, access: 'read' | 'write'): string | null {
  if (!ALLOWED_ENTITIES.has(entity)) return `Entity "${entity}" is not in the allowlist`;
  if (access === 'write' && READ_ONLY_ENTITIES.has(entity)) {
    return `Entity "${entity}" is read-only through the generic entity bridge`;
  }
  return null;
}
