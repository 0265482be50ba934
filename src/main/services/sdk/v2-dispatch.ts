import type { ServerRow } from '@shared/sdk/change-set';
import { TABLE_MUTATIONS } from '@shared/sdk/schema/tables';
import { resolveEndpoint } from '../server-address';
import { type MutationOperation, mutationsOf, type OutgoingChanges } from './mutations';
import { sendBatch } from './send-batch';
import { callServer, requestHeaders } from './server-call';
import { syncHttpError } from './sync-http-error';

/** The server's origin, from which version-2 addresses are formed. */
export const stripApiV1 = (base: string): string => base.replace(/\/api\/v1\/?$/, '');

/** What `pushChanges` returns when there is no server result to pass on. */
export const ACCEPTED = { success: true, data: null } as const;

export interface V2Dispatch {
  readonly table: string;
  readonly apiBaseUrl: string;
  readonly token: string;
  readonly silo: string;
  readonly changes: OutgoingChanges;
}

const METHODS = { create: 'POST', update: 'PUT', delete: 'DELETE' } as const;

/**
 * Sends every change to the table's own version-2 route, one after the other; what has no route
 * goes into one batch at the end. The first refusal stops the rest.
 */
export async function pushChangesV2(dispatch: V2Dispatch): Promise<typeof ACCEPTED> {
  const { table, apiBaseUrl, token, silo, changes } = dispatch;
  const routes = TABLE_MUTATIONS[table] ?? {};
  const headers = requestHeaders(token);

  async function send(leg: MutationOperation, id: unknown, row?: ServerRow): Promise<boolean> {
    const template = routes[leg];
    // Without an id the address would be that of the whole collection.
    if (!template || (leg !== 'create' && (typeof id !== 'string' || !id))) return false;
    const path = resolveEndpoint(
      { path: template },
      { ns: silo, id: encodeURIComponent(String(id)) },
    );
    const response = await callServer(stripApiV1(apiBaseUrl) + path, {
      method: METHODS[leg],
      headers,
      ...(row && { body: JSON.stringify(row) }),
    });
    const done = response.ok || (leg === 'delete' && response.status === 404);
    if (done) return true;
    throw await syncHttpError(
      response,
      `[${table} v2 ${leg}] `,
      `v2 mutation failed (status ${response.status})`,
    );
  }

  const unrouted = {
    inserts: [] as ServerRow[],
    updates: [] as ServerRow[],
    deletes: [] as string[],
  };
  for (const row of changes.inserts ?? []) {
    if (!(await send('create', row.id, row))) unrouted.inserts.push(row);
  }
  for (const row of changes.updates ?? []) {
    if (!(await send('update', row.id, row))) unrouted.updates.push(row);
  }
  for (const id of changes.deletes ?? []) {
    if (!(await send('delete', id))) unrouted.deletes.push(id);
  }
  const mutations = mutationsOf(table, unrouted);
  if (mutations.length > 0) {
    await sendBatch({
      apiBaseUrl,
      token,
      mutations,
      refusal: [`[${table} v2 /sync/batch] `, 'v2 mutation'],
    });
  }
  return ACCEPTED;
}
