import type { EntityName } from '@shared/sdk/entity-channels';
import { type Id, key, type QueryKey } from './key';

/** A key of one's own below an entity: `under('tasks', 'listModel', scope, query)`. */
const under = (name: EntityName, ...parts: readonly unknown[]): QueryKey =>
  key('entity', name, ...parts);

export const entity = {
  all: (name: EntityName) => under(name),
  list: (name: EntityName, params?: unknown) => under(name, 'list', params),
  advancedList: (name: EntityName, query?: unknown) => under(name, 'list', 'advanced', query),
  detail: (name: EntityName, id: Id | number) => under(name, 'detail', id),
  boundedPage: (name: EntityName, userId: Id, companyId: Id, role: Id, request: unknown) =>
    under(name, 'page', userId, companyId, role, request),

  library: (name: EntityName, params: unknown, complete: boolean) =>
    under(name, 'library', params, complete),
  /** The ids must be sorted: the same set in another order is the same query. */
  libraryMetadata: (
    name: EntityName,
    actorId: Id,
    companyId: Id,
    sortedIds: readonly string[],
    kind: string,
  ) => under(name, 'libraryMetadata', actorId, companyId, sortedIds, kind),
  librarySelection: (name: EntityName, actorId: Id, companyId: Id, role: Id, id: Id) =>
    under(name, 'librarySelection', actorId, companyId, role, id),
};
