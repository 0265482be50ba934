/*
 * Works out which features a client has by layering three sources, and lets staff change the
 * client's own layer. Reading and writing both answer with the combined result, not just with what
 * is stored for the client.
 */
import { jsonRecord } from '@shared/core/json-column';
import { json } from '../http/reply';
import { boolean } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** Which features a client sees unless their group or the trainer decides otherwise. */
const CLIENT_FEATURES = {
  exercise_library: true,
  workout: true,
  nutrition: true,
  meal_schedule: true,
  supplements: true,
  habits: true,
  cycle_tracking: true,
  analytics: true,
  steroid_plotter: true,
};

export const routes: RouteFamily = ({ database, documents, reach }) => {
  function featuresOf(id: unknown) {
    const [membership] = database.find(
      'client_group_memberships',
      ({ client_id }) => client_id === id,
    );
    const group = database.live('client_groups', membership?.group_id);
    const own = documents.read('features', String(id));
    // Later spreads win: defaults, then the group, then the client's own settings. If the group
    // turns nutrition off and the client's own entry is true, the result is true. A client without
    // a group just gets the other two layers.
    return { ...CLIENT_FEATURES, ...jsonRecord(group?.feature_settings), ...own };
  }

  return [
    route('GET /api/v2/staff/clients/:clientId/feature-settings', ({ params, caller }) => {
      const { id } = reach.row(caller, 'profiles', params.clientId);
      return json(featuresOf(id));
    }),
    route('PUT /api/v2/staff/clients/:clientId/feature-settings', ({ request, params, caller }) => {
      reach.assertLooksAfter(caller, params.clientId);
      const { id } = reach.row(caller, 'profiles', params.clientId);
      const changes = request.json();
      // Called for its check alone, on every key before anything is stored. The merge then leaves
      // features that the request doesn't name as they were.
      for (const feature of Object.keys(changes)) boolean(changes, feature);
      documents.merge('features', String(id), changes);
      return json(featuresOf(id));
    }),
  ];
};
