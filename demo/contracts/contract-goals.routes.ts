/*
 * Attaches a goal to a contract and removes one again. Both routes check the right to the goals
 * table first and then look up the row within the caller's reach. The contract writer builds the
 * new goal, and the changed row is echoed for the client's mirrored tables.
 */
import { contractRequests } from '@shared/contracts/contract-types';
import { parsedBody } from '../http/parsed-body';
import { notFound } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { contractWriter } from './contract-writer';

/** The goals that a client pursues under one contract. */
export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;

  return [
    route('POST /api/v2/staff/contracts/:id/goals', ({ request, params, caller }) => {
      reach.assert(caller, 'create', 'client_goals');
      const contract = reach.row(caller, 'client_contracts', params.id);
      const goal = contractWriter(parts, caller).goal(
        contract,
        parsedBody(request, contractRequests.attachGoal),
      );
      return json({ ...goal, ...syncRows.of({ client_goals: [goal] }) }, 201);
    }),

    route('DELETE /api/v2/staff/contracts/:id/goals/:goalId', ({ params, caller }) => {
      reach.assert(caller, 'delete', 'client_goals');
      const goal = reach.row(caller, 'client_goals', params.goalId);
      // A goal of another contract stops at the comparison, before anything is deleted. That case
      // and a delete that finds no row both end in the same "not found".
      const removed =
        goal.contract_id === params.id && database.delete('client_goals', String(goal.id));
      if (!removed) throw notFound('Goal of this contract');
      return json(syncRows.of({ client_goals: [removed] }));
    }),
  ];
};
