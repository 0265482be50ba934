/*
 * Builds the cache keys for tasks, custom fields, surveys, chat and the AI features. Task, field
 * and survey rows lie under 'entity' and follow their mirrored tables; chat and AI keys have roots
 * of their own and are refreshed by prefix.
 */
import { entityKeys, type Id, key } from './key';

const taskRows = entityKeys('tasks');
const surveyRows = entityKeys('surveys');
const fieldDefinitions = entityKeys('customFieldDefinitions');

export const tasks = {
  ...taskRows,
  listModel: (scope: unknown, query: unknown) => key(...taskRows.all(), 'model', scope, query),
  // The task's id is ignored here and in the two below: comments('1') and comments('2') are one
  // entry, so what is cached mustn't be narrowed to one task.
  comments: (_taskId?: Id) => entityKeys('taskComments').all(),
  assignments: (_taskId?: Id) => entityKeys('taskAssignments').all(),
  dependencies: (_taskId?: Id) => entityKeys('taskDependencies').all(),
};

export const taskTemplates = entityKeys('taskTemplates');
export const taskGenerators = entityKeys('taskGenerators');
export const epics = entityKeys('epics');
export const smartLists = {
  ...entityKeys('smartLists'),
  // Replaces the spread-in list, which would end in null for the absent params; it has to follow
  // the spread to win.
  list: () => key('entity', 'smartLists', 'list'),
};

export const customFields = {
  all: fieldDefinitions.all,
  definitions: (_entityType?: string) => fieldDefinitions.all(),
  definitionDetail: fieldDefinitions.detail,
  values: (_entityId?: Id) => entityKeys('customFieldValues').all(),
};

export const surveys = {
  ...surveyRows,
  responses: (surveyId: Id) => key(...entityKeys('surveyResponses').all(), surveyId),
  completions: (surveyId: Id) => key(...entityKeys('surveyCompletions').all(), surveyId),
  /** What is computed from surveys; their own rows are under their entity. */
  derived: () => key('surveys'),
};

export const chat = {
  all: () => key('chat'),
  conversations: () => key('chat', 'conversations'),
  messageList: () => key('chat', 'messages'),
  // Prefix of the newest, pinned and stored message keys of this conversation, which differ only
  // in their fourth part.
  messages: (conversationId: string) => key('chat', 'messages', conversationId),
  newestMessages: (conversationId: string, limit: number) =>
    key('chat', 'messages', conversationId, limit),
  pinnedMessages: (conversationId: string) => key('chat', 'messages', conversationId, 'pinned'),
  storedMessage: (conversationId: string, id: string) =>
    key('chat', 'messages', conversationId, id),
  // Lies below conversations(), so refreshing the conversations includes it.
  tombstone: (conversationId: string) => key('chat', 'conversations', conversationId),
  readReceiptList: () => key('chat', 'readReceipts'),
  participantList: () => key('chat', 'participants'),
  // Without an id the key ends in null and so matches neither a single client's entry nor
  // firstClients().
  clients: (id?: string) => key('chat', 'clients', id),
  firstClients: () => key('chat', 'clients', 'first'),
  searchMessages: (query: string) => key('chat', 'search', query),
  readReceipts: (messageId: string) => key('chat', 'readReceipts', messageId),
  participants: (conversationId: string) => key('chat', 'participants', conversationId),
  mediaMetadata: (actorId: Id, mediaId: Id) => key('chat', 'mediaMetadata', actorId, mediaId),
};

export const ai = {
  state: (actorScope: string) => key('ai', actorScope, 'state'),
};

export const aiChat = {
  all: (actorScope: string) => key('aiChat', actorScope),
  status: (actorScope: string) => key('aiChat', actorScope, 'status'),
  account: (actorScope: string) => key('aiChat', actorScope, 'account'),
};
