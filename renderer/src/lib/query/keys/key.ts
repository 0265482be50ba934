import type { EntityName } from '@shared/sdk/entity-channels';

export type QueryKey = readonly unknown[];

/** Ids are often still unknown when a key is built; such a query doesn't run. */
export type Id = string | null | undefined;

/** An absent part is written as null: only then does a refresh find it by its prefix. */
export const key = (...parts: readonly unknown[]): QueryKey => parts.map((part) => part ?? null);

/** Keys of rows that the mirror holds: every change of their table reaches them. */
export const entityKeys = (name: EntityName) => ({
  all: () => key('entity', name),
  list: (params?: unknown) => key('entity', name, 'list', params),
  detail: (id: Id) => key('entity', name, 'detail', id),
});
