/*
 * Saves, removes and mass-applies the card layout of client dashboards. A contract in the path
 * serves only to find the client and company, since the preset belongs to that pair and is shared
 * by all their contracts. Single saves and the mass update run through the same function, which
 * overwrites an existing preset instead of adding a second.
 */
import { sanitizeCards } from '@shared/clients/dashboard-cards';
import { badRequest, Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import type { Row } from '../tables/stored-table';

const TABLE = 'client_dashboard_settings';

/** The cards of the clients' home screens: one preset for each client and company. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const contractOf = ({ params, caller }: Call) => {
    // The right to edit is asserted before the contract is looked up.
    reach.assert(caller, 'edit', TABLE);
    return reach.row(caller, 'client_contracts', params.contractId);
  };
  const presetOf = ({ client_id, company_id }: Row) =>
    database.find(TABLE, (row) => row.client_id === client_id && row.company_id === company_id)[0];
  const save = (contract: Row, cards: unknown) => {
    const { client_id, company_id } = contract;
    const preset = presetOf(contract);
    // The id is included only when a preset exists, which makes the write an update; otherwise a
    // new row is created.
    return database.write(TABLE, {
      ...(preset && { id: preset.id }),
      client_id,
      company_id,
      cards,
    });
  };

  return [
    route('PUT /api/v2/staff/contracts/:contractId/dashboard-settings', (call) => {
      const contract = contractOf(call);
      const cards = sanitizeCards(call.request.json().cards);
      if (!cards) throw badRequest('Unusable list of cards', { field: 'cards' });
      const { id, updated_at } = save(contract, cards);
      return json({ id, updated_at });
    }),

    route('DELETE /api/v2/staff/contracts/:contractId/dashboard-settings', (call) => {
      const preset = presetOf(contractOf(call));
      // Deleting a preset that doesn't exist succeeds as well, so the request can be repeated.
      if (preset) database.delete(TABLE, String(preset.id));
      return noContent;
    }),

    route('POST /api/v2/staff/dashboard-settings/apply-to-all', ({ caller }) => {
      reach.assert(caller, 'edit', 'companies');
      const company = reach.company(caller);
      const cards = documents.read('company', company).dashboard_cards;
      if (!cards) throw new Refusal(422, 'NO_TEMPLATE', 'The company has no card template');
      const active = database.find(
        'client_contracts',
        (row) => row.company_id === company && row.status === 'active',
      );
      // A client with several active contracts is kept once, with the last contract winning. Three
      // contracts of which two belong to one client give two saves and "applied: 2".
      const byClient = new Map(active.map((contract) => [contract.client_id, contract]));
      database.together(() => {
        for (const contract of byClient.values()) save(contract, cards);
      });
      return json({ applied: byClient.size });
    }),
  ];
};
