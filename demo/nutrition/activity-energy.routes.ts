/*
 * Reports the active energy a client's readings add up to on one day, and keeps basal figures by
 * source in a document per client. Both routes start with energyDay, which refuses withheld
 * readings and invalid days. The PUT therefore stores nothing unless the same checks as for the
 * GET have passed.
 */
import { sum } from '@shared/core/numbers';
import { isDayKey } from '@shared/days/civil-day';
import { dayKeyInZone, todayInZone } from '@shared/days/client-day';
import { z } from 'zod';
import { parsedBody } from '../http/parsed-body';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import { sharedReadings } from '../metrics/shared-readings';
import type { RouteFamily } from '../route-family';

const PATH = '/api/v2/staff/clients/:clientId/activity-energy';
const BASAL = 'basal-energy';

/**
 * A null figure is accepted, but leaving out kcal_per_day is not.
 */
const basalChange = z.object({
  source_id: z.string().min(1),
  kcal_per_day: z.number().min(500).max(5000).nullable(),
});

export const routes: RouteFamily = (parts) => {
  function energyDay({ request, params: { clientId = '' }, caller }: Call) {
    const { zone, withheld, rows } = sharedReadings(parts, caller, clientId, [
      'active_energy_kcal',
    ]);
    if (withheld.length > 0) throw forbidden('Health consent required');
    // The zone that comes with the readings decides both the default day and the day of each
    // reading. At two hours ahead of UTC, a reading at 23:30 UTC counts towards the next day.
    const day = request.query.get('day') ?? todayInZone(zone, parts.database.clock.now());
    if (!isDayKey(day)) throw badRequest('Invalid day');
    // No readings on the day give null further down, which keeps "nothing measured" apart from a
    // measured total of 0.
    const readings = rows
      .filter(({ measured_at }) => dayKeyInZone(String(measured_at), zone) === day)
      .map(({ value_number }) => Number(value_number));
    return {
      day,
      active_kcal: readings.length > 0 ? Math.round(sum(readings)) : null,
      basal_kcal_by_source: parts.documents.read(BASAL, clientId),
    };
  }

  return [
    route(`GET ${PATH}`, (call) => json(energyDay(call))),

    route(`PUT ${PATH}/basal`, (call) => {
      // This runs before the merge, so its basal figures are the old ones; the reply overwrites
      // them with the merged document.
      const figures = energyDay(call);
      const { source_id, kcal_per_day } = parsedBody(call.request, basalChange);
      const change = { [source_id]: kcal_per_day };
      const basal_kcal_by_source = parts.documents.merge(BASAL, call.params.clientId ?? '', change);
      return json({ ...figures, basal_kcal_by_source });
    }),
  ];
};
