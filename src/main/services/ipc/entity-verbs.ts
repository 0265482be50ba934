/*
 * Maps the generic verbs to repository calls and page reads, each with a fallback text for errors
 * that carry no message. Arguments arrive as unknown values, so ids and fields are checked, and
 * page requests parsed, before the repository or a page reader gets them. Each run is async, so a
 * refused argument becomes a rejected promise like any later failure, and the caller handles both
 * in one place.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import { ContractsApiError } from '../sdk/contracts-api-error';
import { type EntityContext, readPage, readPageAdvanced } from './entity-pages';
import { invalidRequest } from './failure';
import { parsePageParams, parsePageQuery } from './page-request';

export type ServedVerb =
  'create' | 'get' | 'getPage' | 'getPageAdvanced' | 'update' | 'delete' | 'sync';

interface EntityVerb {
  /** The fallback for an error without a message. */
  readonly failure: (entity: string) => string;
  readonly run: (context: EntityContext, ...args: unknown[]) => Promise<unknown>;
}

const refuse = () => new ContractsApiError('Invalid request', 400, invalidRequest.code);

function rowId(value: unknown): string {
  // Numbers are accepted and turned into text, so 7 and '7' name the same row. Null, undefined and
  // objects are refused, not turned into ids such as 'null'.
  if (typeof value !== 'string' && typeof value !== 'number') throw refuse();
  return String(value);
}

function rowFields(value: unknown): UnknownRecord {
  if (!isRecord(value)) throw refuse();
  return value;
}

/** What the generic channels do; the caller wraps the outcome into the envelope. */
export const servedVerbs: Readonly<Record<ServedVerb, EntityVerb>> = {
  create: {
    failure: (entity) => `Failed to create ${entity}`,
    run: async ({ repo }, fields) => repo.create(rowFields(fields)),
  },
  get: {
    failure: (entity) => `Failed to get ${entity}`,
    run: async ({ repo }, id) => repo.getById(rowId(id)),
  },
  getPage: {
    failure: (entity) => `Failed to get ${entity} page`,
    run: async (context, params) => readPage(context, parsePageParams(params)),
  },
  getPageAdvanced: {
    failure: (entity) => `Failed to get ${entity} page (advanced)`,
    run: async (context, query) => readPageAdvanced(context, parsePageQuery(query)),
  },
  update: {
    failure: (entity) => `Failed to update ${entity}`,
    async run({ entity, repo }, id, changes, lost) {
      // The fourth argument is optional: left out, it stays undefined, but once given it must be a
      // record like the changes, or the update is refused before anything is written.
      const row = await repo.update(rowId(id), rowFields(changes), undefined, {
        lost: lost === undefined ? undefined : rowFields(lost),
      });
      // Without this throw, a missing row would reach the page as a success with no data.
      if (!row) throw new Error(`Cannot update ${entity}: item not found`);
      return row;
    },
  },
  delete: {
    failure: (entity) => `Failed to delete ${entity}`,
    run: async ({ repo }, id) => repo.delete(rowId(id)),
  },
  sync: {
    failure: (entity) => `Failed to sync ${entity}`,
    run: async ({ repo }) => repo.sync(),
  },
};
