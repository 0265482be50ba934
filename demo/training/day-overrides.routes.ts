import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '@shared/contracts/day-overrides';
import { isUuid, type UnknownRecord } from '@shared/core/guards';
import { badRequest, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { text } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { DAY_OVERRIDES, dayOf, overrideOf, ownerOf } from './day-overrides';

/** When the user made a row's last edit, which may be long before it arrived. */
const EDITS = 'day-override-edits';

function oneOf(body: UnknownRecord, field: string, allowed: readonly string[]): string {
  const value = text(body, field);
  if (!allowed.includes(value)) throw badRequest(`Unknown ${field}`, { field });
  return value;
}

function editTimeOf({ request }: Call): number {
  const time = Date.parse(request.header('X-Client-Timestamp') ?? '');
  if (Number.isNaN(time)) throw badRequest('X-Client-Timestamp is missing');
  return time;
}

/** Exceptions to single days: one row for each client, day and feature, where the newest edit wins. */
export const routes: RouteFamily = (parts) => {
  const { database, documents, reach } = parts;

  const isNewerThan = (row: Row, time: number) => {
    const edit = documents.read(EDITS, String(row.id));
    const editedAt = edit.version === row.updated_at ? edit.time : Date.parse(row.updated_at);
    return Number(editedAt) > time;
  };

  const noteEdit = (row: Row, time: number) =>
    documents.replace(EDITS, String(row.id), { version: row.updated_at, time });

  const stale = ({ updated_at }: Row) => json({ stale: true, updated_at });

  return [
    route('POST /api/v2/:ns/day-overrides', (call) => {
      reach.assert(call.caller, 'create', DAY_OVERRIDES);
      const body = call.request.json();
      const { id, payload = null, note = null } = body;
      if (!isUuid(id)) throw badRequest('"id" must be a UUID', { field: 'id' });
      const feature = oneOf(body, 'feature', DAY_OVERRIDE_FEATURES);
      const mode = oneOf(body, 'mode', DAY_OVERRIDE_MODES);
      const override_date = dayOf(body);
      const owner = ownerOf(parts, call, body.client_contract_id);
      const time = editTimeOf(call);

      const named = database.get(DAY_OVERRIDES, id);
      if (named && named.user_id !== owner.user_id) throw notFound('Day override');
      const standing = overrideOf(parts, owner.user_id, feature, override_date) ?? named;
      if (standing && isNewerThan(standing, time)) return stale(standing);
      const written = database.write(DAY_OVERRIDES, {
        ...(standing ? { id: standing.id } : { id, created_by: call.caller.userId }),
        ...owner,
        feature,
        override_date,
        mode,
        payload,
        note,
        deleted_at: null,
      });
      noteEdit(written, time);
      return json({ id: written.id, updated_at: written.updated_at });
    }),

    route('DELETE /api/v2/:ns/day-overrides/:id', (call) => {
      reach.assert(call.caller, 'delete', DAY_OVERRIDES);
      const row = reach.row(call.caller, DAY_OVERRIDES, call.params.id);
      const time = editTimeOf(call);
      if (isNewerThan(row, time)) return stale(row);
      noteEdit(database.delete(DAY_OVERRIDES, String(row.id)) ?? row, time);
      return noContent;
    }),
  ];
};
