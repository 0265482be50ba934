import { TABLE_MUTATIONS } from '@shared/sdk/generated/tables';
import { type Instant, parseInstant } from '../clock';
import { badRequest, Refusal } from '../http/refusal';
import { json, noContent, type Reply } from '../http/reply';
import { text } from '../http/request';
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
export const routes: RouteFamily = ({ database, writer }) => {
  const write = ({ caller }: Call, table: string, operation: Operation, payload: object): Row => {
    const outcome = writer.apply(caller, { id: '', table, operation, payload: { ...payload } });
    if ('refused' in outcome) throw new Refusal(422, outcome.refused.code, outcome.refused.message);
    return outcome.row;
  };
  const generic = Object.entries(TABLE_MUTATIONS).flatMap(([table, paths]) =>
    OPERATIONS.flatMap((operation) => {
      const path = paths?.[operation];
      if (!path?.startsWith('/') || table === 'day_overrides') return [];
      const name = `${METHODS[operation]} /${path.slice(1)}` satisfies RouteName;
      return route(name, (call) => {
        const { id } = call.params;
        const payload = { ...call.request.json(), ...(id !== undefined && { id }) };
        const row = withStatus(() => write(call, table, operation, payload));
        return operation === 'delete' ? noContent : json(row);
      });
    }),
  );

  const dayOverrides = [
    route('POST /api/v2/:ns/day-overrides', (call) => {
      const updated_at = editTime(call);
      const { client_timestamp: _, ...body } = call.request.json();
      const contract = database.live('client_contracts', body.client_contract_id);
      const slot = database.find(
        'day_overrides',
        (row) =>
          row.feature === text(body, 'feature') &&
          row.override_date === body.override_date &&
          row.client_contract_id === body.client_contract_id,
      )[0];
      const user_id = contract?.client_id ?? call.caller.userId;
      const payload = { ...body, id: slot?.id ?? body.id, user_id, updated_at };
      return unlessStale(() => {
        const row = write(call, 'day_overrides', 'create', payload);
        return json({ id: row.id, updated_at: row.updated_at });
      });
    }),
    route('DELETE /api/v2/:ns/day-overrides/:id', (call) => {
      const edited = editTime(call);
      const standing = database.live('day_overrides', call.params.id);
      if (standing && standing.updated_at > edited) return stale(standing.updated_at);
      withStatus(() => write(call, 'day_overrides', 'delete', { id: call.params.id }));
      return noContent;
    }),
  ];
  return [...generic, ...dayOverrides];
};

/** When the user made the edit, which may lie long before it arrives. */
function editTime({ request }: Call): Instant {
  const instant = parseInstant(request.header('X-Client-Timestamp'));
  if (!instant) throw badRequest('X-Client-Timestamp must be an instant');
  return instant;
}

/** A newer edit stands: the older one is answered, and not applied. */
const stale = (updated_at: unknown): Reply => json({ stale: true, updated_at });

function unlessStale(work: () => Reply): Reply {
  try {
    return withStatus(work);
  } catch (failure) {
    if (!(failure instanceof Refusal) || failure.status !== 409) throw failure;
    return stale(failure.details.server_updated_at);
  }
}

/** Gives a refused mutation the status that a single write has. */
function withStatus<T>(work: () => T): T {
  try {
    return work();
  } catch (failure) {
    if (!(failure instanceof MutationRefusal)) throw failure;
    const { code, message, details } = failure;
    throw new Refusal(STATUSES[code] ?? 422, code, message, details);
  }
}
