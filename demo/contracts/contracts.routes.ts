import { contractRequests } from '@shared/contracts/contract-types';
import { addDays, dateOnly, ymdUtc } from '@shared/days/civil-day';
import { parsedBody } from '../http/parsed-body';
import { badRequest, notFound, Refusal } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';
import { contractWriter } from './contract-writer';

/** The writes that take a contract together with its trainers, fields or goals. */
export const routes: RouteFamily = (parts) => {
  const { database, reach, syncRows } = parts;
  const today = () => ymdUtc(database.clock.now());

  return [
    route('POST /api/v2/staff/contracts', ({ request, caller }) => {
      reach.assert(caller, 'create', 'client_contracts');
      const { client_id, trainer_ids = [], ...body } = parsedBody(request, contractRequests.create);
      for (const person of [client_id, ...trainer_ids]) reach.row(caller, 'profiles', person);
      const write = contractWriter(parts, caller);
      return database.together(() => {
        const { title = null, status = 'active', end_date } = body;
        const contract = write.contract({
          client_id,
          title,
          status,
          start_date: body.start_date ?? today(),
          end_date,
        });
        const roster = [...new Set(trainer_ids)].map((trainer) =>
          write.assignment(contract, trainer),
        );
        const echo = syncRows.of({
          client_contracts: [contract],
          client_trainer_assignments: roster,
        });
        return json({ ...contract, ...echo }, 201);
      });
    }),

    route('POST /api/v2/staff/contracts/:id/renew', ({ request, params, caller }) => {
      reach.assert(caller, 'create', 'client_contracts');
      const old = reach.row(caller, 'client_contracts', params.id);
      const body = parsedBody(request, contractRequests.renew);
      if (database.find('client_contracts', (row) => row.renewed_from_id === old.id).length > 0) {
        throw new Refusal(
          409,
          'CONTRACT_ALREADY_RENEWED',
          'This contract has been renewed already',
        );
      }
      const write = contractWriter(parts, caller);
      const ofOld = (row: Row) => row.client_contract_id === old.id;
      const oldEnd = dateOnly(old.end_date);
      const start_date = body.start_date ?? (oldEnd ? addDays(oldEnd, 1) : today());
      return database.together(() => {
        const now = database.clock.instant();
        const contract = write.contract({
          client_id: old.client_id,
          title: old.title,
          start_date,
          end_date: body.end_date,
          auto_renew: body.auto_renew ?? false,
          renewed_from_id: old.id,
          renewed_at: now,
        });
        const archived = database.write('client_contracts', {
          id: old.id,
          status: 'archived',
          ended_at: now,
        });
        const fields =
          body.copy_custom_fields === false ? [] : database.find('custom_field_values', ofOld);
        const echo = syncRows.of({
          client_contracts: [archived, contract],
          client_trainer_assignments: database
            .find('client_trainer_assignments', ofOld)
            .map(({ trainer_id }) => write.assignment(contract, trainer_id)),
          custom_field_values: fields.map((field) => write.fieldValue(contract, field)),
        });
        return json({ ...contract, ...echo }, 201);
      });
    }),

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
      const removed =
        goal.contract_id === params.id && database.delete('client_goals', String(goal.id));
      if (!removed) throw notFound('Goal of this contract');
      return json(syncRows.of({ client_goals: [removed] }));
    }),

    route('PUT /api/v2/staff/contracts/:id/metrics/:metricId', ({ request, params, caller }) => {
      reach.assert(caller, 'edit', 'client_metric_settings');
      const { client_id } = reach.row(caller, 'client_contracts', params.id);
      const { id: metric_id } = reach.row(caller, 'progress_metrics', params.metricId);
      const { focus_rank } = parsedBody(request, contractRequests.metricSetting);
      if (focus_rank !== null && focus_rank !== 1 && focus_rank !== 2) {
        throw new Refusal(400, 'focus_rank_invalid', 'The focus rank is 1 or 2');
      }
      const settings = database.find(
        'client_metric_settings',
        (row) => row.client_id === client_id,
      );
      const holder = settings.find(
        (row) => row.focus_rank === focus_rank && row.metric_id !== metric_id,
      );
      if (focus_rank !== null && holder) {
        const details = { held_by_metric_id: holder.metric_id, focus_rank };
        throw new Refusal(409, 'focus_limit_exceeded', 'Another metric holds this rank', details);
      }
      const setting = settings.find((row) => row.metric_id === metric_id) ?? {
        client_id,
        metric_id,
        company_id: reach.company(caller),
        is_enabled: true,
        client_can_view: true,
        client_can_log: true,
      };
      return json(database.write('client_metric_settings', { ...setting, focus_rank }));
    }),

    route('GET /api/v2/staff/clients/by-custom-field', ({ request: { query }, caller }) => {
      const [op, value] = [query.get('op'), query.get('value') ?? ''];
      if (op !== 'eq' && op !== 'contains') throw badRequest('"op" is eq or contains');
      const { id } = reach.row(
        caller,
        'custom_field_definitions',
        query.get('field_definition_id') ?? '',
      );
      const fits = (stored: unknown) =>
        op === 'eq'
          ? String(stored) === value
          : String(stored).toLowerCase().includes(value.toLowerCase());
      const matches = database
        .find(
          'custom_field_values',
          (row) => row.field_definition_id === id && [row.value].flat().some(fits),
        )
        .filter(parts.access.reader(caller, 'custom_field_values'))
        .map((row) => ({
          client_id:
            row.client_id ?? database.live('client_contracts', row.client_contract_id)?.client_id,
          value: row.value,
        }))
        .filter((match) => match.client_id);
      return json({ matches, field_definition_id: id, op, value });
    }),
  ];
};
