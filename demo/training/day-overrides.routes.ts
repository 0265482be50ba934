import { asRecord, isRecord, isText, isUuid, type UnknownRecord } from '@shared/core/guards';
import { dateOnly, isDayKey } from '@shared/days/civil-day';
import { DAY_OVERRIDE_FEATURES, DAY_OVERRIDE_MODES } from '@shared/training/day-overrides';
import { badRequest, notFound, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText, record, text } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { versionConflict } from './conflict';

const TABLE = 'day_overrides';
/** When the user made a row's last edit, which may be long before it arrived. */
const EDITS = 'day-override-edits';

function oneOf(body: UnknownRecord, field: string, allowed: readonly string[]): string {
  const value = text(body, field);
  if (!allowed.includes(value)) throw badRequest(`Unknown ${field}`, { field });
  return value;
}

function dayOf(body: UnknownRecord): string {
  if (!isDayKey(body.override_date)) throw badRequest('Invalid date', { field: 'override_date' });
  return body.override_date;
}

function editTimeOf({ request }: Call): number {
  const time = Date.parse(request.header('X-Client-Timestamp') ?? '');
  if (Number.isNaN(time)) throw badRequest('X-Client-Timestamp is missing');
  return time;
}

/** Exceptions to single days: one row for each client, day and feature, where the newest edit wins. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const ownerOf = ({ caller, params }: Call, contractId: unknown) => {
    if (params.ns && params.ns !== 'staff') return { user_id: caller.userId };
    if (!isText(contractId)) throw badRequest('A contract is needed');
    const { id, client_id, company_id } = reach.row(caller, 'client_contracts', contractId);
    return { user_id: client_id, company_id, client_contract_id: id };
  };

  const overrideOf = (userId: unknown, feature: string, day: string) =>
    database.find(
      TABLE,
      (row) =>
        row.user_id === userId && row.feature === feature && dateOnly(row.override_date) === day,
    )[0];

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
      reach.assert(call.caller, 'create', TABLE);
      const body = call.request.json();
      const { id, payload = null, note = null } = body;
      if (!isUuid(id)) throw badRequest('"id" must be a UUID', { field: 'id' });
      const feature = oneOf(body, 'feature', DAY_OVERRIDE_FEATURES);
      const mode = oneOf(body, 'mode', DAY_OVERRIDE_MODES);
      const override_date = dayOf(body);
      const owner = ownerOf(call, body.client_contract_id);
      const time = editTimeOf(call);

      const named = database.get(TABLE, id);
      if (named && named.user_id !== owner.user_id) throw notFound('Day override');
      const standing = overrideOf(owner.user_id, feature, override_date) ?? named;
      if (standing && isNewerThan(standing, time)) return stale(standing);
      const written = database.write(TABLE, {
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
      reach.assert(call.caller, 'delete', TABLE);
      const row = reach.row(call.caller, TABLE, call.params.id);
      const time = editTimeOf(call);
      if (isNewerThan(row, time)) return stale(row);
      noteEdit(database.delete(TABLE, String(row.id)) ?? row, time);
      return noContent;
    }),

    route('PUT /api/v2/staff/workouts/:workoutId/occurrence', (call) => {
      reach.assert(call.caller, 'edit', TABLE);
      const body = call.request.json();
      const workout = reach.row(call.caller, 'workouts', call.params.workoutId);
      const owner = ownerOf(call, nonEmptyText(body, 'client_contract_id'));
      if (database.live('workout_plans', workout.workout_plan_id)?.user_id !== owner.user_id) {
        throw notFound('Workout');
      }
      const prescriptions = record(body, 'exercise_prescriptions');
      for (const [id, prescription] of Object.entries(prescriptions)) {
        if (!isRecord(prescription)) throw badRequest('A prescription must be an object');
        if (database.live('workout_exercises', id)?.workout_id !== workout.id) {
          throw versionConflict('The workout');
        }
      }

      const override_date = dayOf(body);
      const standing = overrideOf(owner.user_id, 'workout', override_date);
      const isExpected =
        standing?.id === body.expected_override_id &&
        standing?.updated_at === body.expected_updated_at;
      if (!isExpected) throw versionConflict('The day');
      if (standing?.mode === 'skip') throw new Refusal(409, 'DAY_SKIPPED', 'The day is skipped');

      const payload = asRecord(standing?.payload);
      const workout_prescriptions = {
        ...asRecord(payload.workout_prescriptions),
        [String(workout.id)]: prescriptions,
      };
      const created = { mode: 'note', note: null, created_by: call.caller.userId };
      return json(
        database.write(TABLE, {
          ...(standing ? { id: standing.id } : created),
          ...owner,
          feature: 'workout',
          override_date,
          payload: { ...payload, workout_prescriptions },
        }),
      );
    }),
  ];
};
