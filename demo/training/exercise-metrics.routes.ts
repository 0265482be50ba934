import { randomUUID } from 'node:crypto';
import { parseInstant } from '../clock';
import { Collection } from '../company/collection';
import { forbidden, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { nonEmptyText, record, textList } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { clientFeed } from '../sync/client-feed';

/** Which metrics are logged for an exercise: by everybody, or by one client. */
export const routes: RouteFamily = (parts) => {
  const { database, documents, reach, access } = parts;
  const overrides = new Collection(documents, 'exercise-metric-overrides');

  return [
    route('PATCH /api/v2/:ns/exercises/:id/metrics', ({ request, params, caller }) => {
      const exercise = reach.row(caller, 'exercises', params.id);
      if (!access.writer(caller, 'exercises')(exercise)) throw forbidden('A catalogue exercise');
      const { j_metrics_schema = null, updated_at: seen } = request.json();
      if (parseInstant(seen) !== exercise.updated_at) {
        throw new Refusal(412, 'PRECONDITION_FAILED', 'The exercise was changed elsewhere');
      }
      const { updated_at } = database.write('exercises', { id: exercise.id, j_metrics_schema });
      return json({ updated_at });
    }),

    route('POST /api/v2/staff/exercise-metric-overrides', ({ request, caller }) => {
      const body = request.json();
      const company = reach.company(caller);
      const contractId = nonEmptyText(body, 'client_contract_id');
      const { client_id: user_id } = reach.row(caller, 'client_contracts', contractId);
      const { id: exercise_id } = reach.row(caller, 'exercises', nonEmptyText(body, 'exercise_id'));
      const metrics = textList(record(body, 'j_metrics_schema'), 'metrics');
      const before = overrides
        .all(company)
        .find((row) => row.user_id === user_id && row.exercise_id === exercise_id);
      return json(
        overrides.put(company, {
          id: before?.id ?? randomUUID(),
          user_id,
          exercise_id,
          j_metrics_schema: { metrics },
          updated_at: database.clock.stamp(),
          deleted_at: null,
        }),
      );
    }),

    route('GET /api/v2/staff/sync/exercise-metric-overrides', (call) => {
      const rows = overrides
        .all(reach.company(call.caller))
        .map((row) => ({ ...row, updated_at: String(row.updated_at) }));
      return clientFeed(parts, call, rows);
    }),
  ];
};
