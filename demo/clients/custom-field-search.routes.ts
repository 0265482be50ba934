/*
 * Searches stored custom field values for one field definition and answers with the clients they
 * lead to. Rows are matched first, then narrowed to what the caller may read, and only then traced
 * to a client. A client appears once per matching value, so the list can name the same one
 * repeatedly.
 */
import { badRequest } from '../http/refusal';
import { json } from '../http/reply';
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/**
 * Equality respects case and "contains" ignores it: "vip" is contained in "VIP Gold" but doesn't
 * equal "VIP".
 */
const fits = (stored: string, op: 'eq' | 'contains', value: string) =>
  op === 'eq' ? stored === value : stored.toLowerCase().includes(value.toLowerCase());

/** Finds clients by a custom field, whether it is kept at the client or at a contract. */
export const routes: RouteFamily = ({ database, reach, access }) => [
  route('GET /api/v2/staff/clients/by-custom-field', ({ request: { query }, caller }) => {
    const [op, value] = [query.get('op'), query.get('value') ?? ''];
    if (op !== 'eq' && op !== 'contains') throw badRequest('"op" is eq or contains');
    const field = query.get('field_definition_id') ?? '';
    const { id } = reach.row(caller, 'custom_field_definitions', field);
    const matches = database
      .find(
        'custom_field_values',
        (row) =>
          row.field_definition_id === id &&
          [row.value].flat().some((stored) => fits(String(stored), op, value)),
      )
      .filter(access.reader(caller, 'custom_field_values'))
      .map((row) => ({
        client_id:
          row.client_id ?? database.live('client_contracts', row.client_contract_id)?.client_id,
        value: row.value,
      }))
      .filter((match) => match.client_id);
    return json({ matches, field_definition_id: id, op, value });
  }),
];
