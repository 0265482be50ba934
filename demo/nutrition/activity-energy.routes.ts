import { sum } from '@shared/core/numbers';
import { isDayKey } from '@shared/days/civil-day';
import { dayKeyInZone, todayInZone } from '@shared/days/client-day';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import { sharedReadings } from '../metrics/shared-readings';
import type { RouteFamily } from '../route-family';

export const routes: RouteFamily = (parts) => [
  route('GET /api/v2/staff/clients/:clientId/activity-energy', ({ request, params, caller }) => {
    const { zone, withheld, rows } = sharedReadings(parts, caller, params.clientId, [
      'active_energy_kcal',
    ]);
    if (withheld.length > 0) throw forbidden('Health consent required');
    const day = request.query.get('day') ?? todayInZone(zone, parts.database.clock.now());
    if (!isDayKey(day)) throw badRequest('Invalid day');
    const readings = rows
      .filter(({ measured_at }) => dayKeyInZone(String(measured_at), zone) === day)
      .map(({ value_number }) => Number(value_number));
    return json({ day, active_kcal: readings.length > 0 ? Math.round(sum(readings)) : null });
  }),
];
