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

export const ALLOWED_ENTITIES: ReadonlySet<string> = new Set(
  entityChannels.filter((name) => !(WITHHELD as readonly string[]).includes(name)),
);

/** Written by the server or through channels of their own, never through the generic ones. */
export const READ_ONLY_ENTITIES: ReadonlySet<string> = new Set<EntityName>([
  'healthDataConsent',
  'chatMessages',
  'chatConversations',
  'chatConversationParticipants',
  'clientPersonalRecords',
  'clientWeeklySummaries',
  'clientMuscleVolume',
  'clientCorrelationInsights',
]);
