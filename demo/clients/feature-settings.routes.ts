import { json } from '../http/reply';
import { boolean } from '../http/request';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/** Which features a client sees unless the trainer decides otherwise. */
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

export const routes: RouteFamily = ({ documents, reach }) => [
  route('GET /api/v2/staff/clients/:clientId/feature-settings', ({ params, caller }) => {
    const { id } = reach.row(caller, 'profiles', params.clientId);
    return json({ ...CLIENT_FEATURES, ...documents.read('features', String(id)) });
  }),
  route('PUT /api/v2/staff/clients/:clientId/feature-settings', ({ request, params, caller }) => {
    reach.assertLooksAfter(caller, params.clientId);
    const { id } = reach.row(caller, 'profiles', params.clientId);
    const changes = request.json();
    for (const feature of Object.keys(changes)) boolean(changes, feature);
    return json({ ...CLIENT_FEATURES, ...documents.merge('features', String(id), changes) });
  }),
];
