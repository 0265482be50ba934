/*
 * Works out contract figures from the stored rows at each request and writes nothing. Both renewal
 * routes start from endedContracts with the same query, so the JSON totals and the CSV rows
 * describe the same contracts. The goal figures of a single contract and of a client's chain share
 * goalCounts. Contracts are narrowed to what the caller may read before they are counted.
 */
import { mean } from '@shared/core/numbers';
import { dateOnly, dayCount } from '@shared/days/civil-day';
import { csv } from '../http/csv';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { endedContracts, gapDays } from './renewals';

/**
 * Sets the order of the CSV columns, and each name must match a property of the rows built for
 * that route. The renewals test reads the id and the end date by position, so moving a column
 * breaks it.
 */
const RENEWAL_COLUMNS = [
  'parent_contract_id',
  'client_id',
  'client_name',
  'parent_title',
  'end_date',
  'parent_status',
  'child_contract_id',
  'child_start_date',
  'gap_days',
];

/** What the server works out about contracts. */
export const routes: RouteFamily = (parts) => {
  const { database, reach, access } = parts;

  // Goals in another status count towards the total only, so active and completed need not add up
  // to it.
  function goalCounts(contract: Row) {
    const goals = database.find('client_goals', (goal) => goal.contract_id === contract.id);
    const count = (status: string) => goals.filter((goal) => goal.status === status).length;
    return { total: goals.length, active: count('active'), completed: count('completed') };
  }

  return [
    route('GET /api/v2/staff/contracts/:id/goal-completion', ({ params, caller }) => {
      reach.assert(caller, 'view', 'client_goals');
      const { total, active, completed } = goalCounts(
        reach.row(caller, 'client_contracts', params.id),
      );
      // The rate is a fraction, so 1 of 4 goals gives 0.25. Without goals it is null, which keeps
      // "nothing to complete" apart from "nothing completed".
      return json({
        total_goals: total,
        active_goals: active,
        completed_goals: completed,
        completion_rate: total ? completed / total : null,
      });
    }),

    route('GET /api/v1/analytics/staff/contracts/renewals', ({ request, caller }) => {
      const ended = endedContracts(parts, caller, request.query);
      const renewed = ended.filter(({ renewal }) => renewal);
      // An unknown gap becomes an empty list that flatMap drops, so it does not pull the average
      // down: gaps of 3, null and 5 days average 4. The rate is 0 when no contract ended, which
      // avoids dividing by zero.
      return json({
        ended_count: ended.length,
        renewed_count: renewed.length,
        renewal_rate: ended.length ? renewed.length / ended.length : 0,
        avg_renewal_gap_days: mean(
          renewed.flatMap(({ ended, renewal }) => gapDays(ended, renewal) ?? []),
        ),
      });
    }),

    route('GET /api/v1/analytics/staff/contracts/renewals.csv', ({ request, caller }) => {
      // A contract that nobody renewed keeps its row, with no values for the child and a null gap.
      const rows = endedContracts(parts, caller, request.query).map(({ ended, renewal }) => ({
        parent_contract_id: ended.id,
        client_id: ended.client_id,
        client_name: database.live('profiles', ended.client_id)?.full_name,
        parent_title: ended.title,
        end_date: ended.end_date,
        parent_status: ended.status,
        child_contract_id: renewal?.id,
        child_start_date: dateOnly(renewal?.start_date),
        gap_days: gapDays(ended, renewal),
      }));
      return csv(RENEWAL_COLUMNS, rows);
    }),

    route('GET /api/v1/analytics/staff/clients/:id/engagement-chain', ({ params, caller }) => {
      const { id } = reach.row(caller, 'profiles', params.id);
      // The order by start matters because each gap is measured from the neighbour before. Days
      // written year first sort correctly as text, and a contract without a start goes last, since
      // "null" sorts after digits.
      const contracts = database
        .find('client_contracts', (contract) => contract.client_id === id)
        .filter(access.reader(caller, 'client_contracts'))
        .sort((a, b) => String(a.start_date).localeCompare(String(b.start_date)));
      // The first contract has no predecessor, so its gap is null. If one ends on a Friday and the
      // next starts on the Monday after, they are 3 days apart and the gap is 2; overlapping
      // contracts give 0.
      const chain = contracts.map((contract, index) => {
        const [start_date, end_date] = [dateOnly(contract.start_date), dateOnly(contract.end_date)];
        const goals = goalCounts(contract);
        return {
          contract_id: contract.id,
          title: contract.title,
          status: contract.status,
          start_date,
          end_date,
          duration_days: start_date && end_date ? dayCount(start_date, end_date) : null,
          gap_days: gapDays(contracts[index - 1], contract),
          chain_index: index + 1,
          goal_count: goals.total,
          completed_goal_count: goals.completed,
        };
      });
      return json({ client_user_id: id, chain });
    }),
  ];
};
