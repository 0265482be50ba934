/*
 * Sets or clears the focus rank of one metric for a client. The client comes from the contract in
 * the path, and the rank is checked against all of that client's settings before the row is
 * written.
 */
import { contractRequests } from '@shared/contracts/contract-types';
import { parsedBody } from '../http/parsed-body';
import { Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';

/** Null takes a metric out of the ranking. */
function assertFreeRank(settings: readonly Row[], metricId: unknown, rank: number | null): void {
  if (rank === null) return;
  if (rank !== 1 && rank !== 2) {
    throw new Refusal(400, 'focus_rank_invalid', 'The focus rank is 1 or 2');
  }
  // The metric itself is left out, so sending its present rank again is accepted. If metric A
  // holds rank 1 and B asks for it, B is refused and told that A holds it; A has to give it up
  // first.
  const holder = settings.find((row) => row.focus_rank === rank && row.metric_id !== metricId);
  if (!holder) return;
  const details = { held_by_metric_id: holder.metric_id, focus_rank: rank };
  throw new Refusal(409, 'focus_limit_exceeded', 'Another metric holds this rank', details);
}

/** Which two metrics a client's coaching focuses on. */
export const routes: RouteFamily = ({ database, reach }) => [
  route('PUT /api/v2/staff/contracts/:id/metrics/:metricId', ({ request, params, caller }) => {
    reach.assert(caller, 'edit', 'client_metric_settings');
    const { client_id } = reach.row(caller, 'client_contracts', params.id);
    const { id: metric_id } = reach.row(caller, 'progress_metrics', params.metricId);
    const { focus_rank } = parsedBody(request, contractRequests.metricSetting);
    const settings = database.find('client_metric_settings', (row) => row.client_id === client_id);
    assertFreeRank(settings, metric_id, focus_rank);
    // An existing setting keeps its other columns, so switches for visibility and logging survive
    // a change of rank. The defaults apply only to a metric that has no setting yet.
    const setting = settings.find((row) => row.metric_id === metric_id) ?? {
      client_id,
      metric_id,
      company_id: reach.company(caller),
      is_enabled: true,
      client_can_view: true,
      client_can_log: true,
    };
    // The rank comes last so that it replaces the one in the stored row.
    return json(database.write('client_metric_settings', { ...setting, focus_rank }));
  }),
];
