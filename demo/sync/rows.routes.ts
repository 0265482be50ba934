/*
 * Builds a route for each table and operation whose path in `TABLE_MUTATIONS` begins with a slash,
 * and passes the request to the `writer` that batches use too. A refusal ends the request with an
 * HTTP status, where a batch would list it among its failures.
 */
import { TABLE_MUTATIONS } from '@shared/sdk/schema/tables';
import { Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { type Call, type RouteName, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { MutationRefusal } from './mutation';

const METHODS = { create: 'POST', update: 'PUT', delete: 'DELETE' } as const;
const OPERATIONS = ['create', 'update', 'delete'] as const;
type Operation = (typeof OPERATIONS)[number];

const STATUSES: Readonly<Record<string, number>> = {
  conflict_not_found: 404,
  permission_denied: 403,
  conflict_concurrent_update: 409,
};

/** Single writes under version 2 for the tables that have such routes: the row is the body. */
export const routes: RouteFamily = ({ writer }) => {
  const write = ({ caller }: Call, table: string, operation: Operation, payload: object): Row => {
    // No outcome is recalled or kept here, so a request sent twice reaches the writer twice.
    const outcome = writer.apply(caller, { id: '', table, operation, payload: { ...payload } });
    if ('refused' in outcome) throw new Refusal(422, outcome.refused.code, outcome.refused.message);
    return outcome.row;
  };
  return Object.entries(TABLE_MUTATIONS).flatMap(([table, paths]) =>
    OPERATIONS.flatMap((operation) => {
      const path = paths?.[operation];
      // Day overrides have rules of their own, in `training/day-overrides.routes.ts`.
      if (!path?.startsWith('/') || table === 'day_overrides') return [];
      const name = `${METHODS[operation]} /${path.slice(1)}` satisfies RouteName;
      return route(name, (call) => {
        const { id } = call.params;
        // The id from the path comes last and wins over one in the body; a path without an id
        // leaves the body's own in place.
        const payload = { ...call.request.json(), ...(id !== undefined && { id }) };
        const row = withStatus(() => write(call, table, operation, payload));
        return operation === 'delete' ? noContent : json(row);
      });
    }),
  );
};

/** Gives a refused mutation the status that a single write has. */
function withStatus<T>(work: () => T): T {
  try {
    return work();
  } catch (failure) {
    if (!(failure instanceof MutationRefusal)) throw failure;
    const { code, message, details } = failure;
    // A code that `STATUSES` does not list becomes 422: `permission_denied` gives 403,
    // `validation_error` gives 422.
    throw new Refusal(STATUSES[code] ?? 422, code, message, details);
  }
}
