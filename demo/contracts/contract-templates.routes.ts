/*
 * Keeps a company's contract templates and turns one into a contract with goals and field values
 * for a client. Templates live in one document per company and are read through templatesOf, which
 * also checks the caller's right, so templateOf and the routes built on it need no check of their
 * own. Applying a template goes through the contract writer, which may complete a contract already
 * being prepared.
 */
import { randomUUID } from 'node:crypto';
import {
  contractRequests,
  contractResponses,
  type V2ContractTemplate,
} from '@shared/contracts/contract-types';
import { addDays } from '@shared/days/civil-day';
import { parsedBody } from '../http/parsed-body';
import { badRequest, notFound } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { route } from '../http/routes';
import type { Caller } from '../people/caller';
import type { RouteFamily } from '../route-family';
import { contractWriter } from './contract-writer';

/** One document for each company, with its templates by id. */
const TEMPLATES = 'contract-templates';

/** Blueprints of contracts. Whoever may create contracts keeps and applies them. */
export const routes: RouteFamily = (parts) => {
  const { database, documents, reach, syncRows } = parts;

  // The right to create contracts is asserted before the document is read, and each stored
  // template passes the response schema on its way out.
  function templatesOf(caller: Caller): V2ContractTemplate[] {
    reach.assert(caller, 'create', 'client_contracts');
    const kept = Object.values(documents.read(TEMPLATES, reach.company(caller)));
    return kept.map((template) => contractResponses.template.parse(template));
  }

  // Searches the caller's company only, so the id of another company's template is answered like
  // an unknown one.
  function templateOf(caller: Caller, id: string | undefined): V2ContractTemplate {
    const template = templatesOf(caller).find((candidate) => candidate.id === id);
    if (!template) throw notFound('Contract template');
    return template;
  }

  // Creates or overwrites, since the template is merged under its id. It does not check rights:
  // callers must have done that first. A name of blanks alone is refused.
  function save(caller: Caller, template: V2ContractTemplate): V2ContractTemplate {
    if (!template.name.trim()) throw badRequest('A template needs a name', { field: 'name' });
    documents.merge(TEMPLATES, reach.company(caller), { [template.id]: template });
    return template;
  }

  return [
    route('GET /api/v2/staff/contract-templates', ({ caller }) =>
      json({ templates: templatesOf(caller).sort((a, b) => a.name.localeCompare(b.name)) }),
    ),

    route('POST /api/v2/staff/contract-templates', ({ request, caller }) => {
      // Needed here because creating does not read the existing templates and so never reaches the
      // check in templatesOf.
      reach.assert(caller, 'create', 'client_contracts');
      const fields = parsedBody(request, contractRequests.createTemplate);
      // Missing seeds become empty lists, and the id comes last so that nothing in the body can
      // replace it.
      return json(
        save(caller, { goal_seeds: [], custom_field_seeds: [], ...fields, id: randomUUID() }),
        201,
      );
    }),

    route('PUT /api/v2/staff/contract-templates/:id', ({ request, params, caller }) => {
      // Fields absent from the request keep their earlier values, and the id stays the same
      // whatever is sent.
      const before = templateOf(caller, params.id);
      return json(
        save(caller, {
          ...before,
          ...parsedBody(request, contractRequests.updateTemplate),
          id: before.id,
        }),
      );
    }),

    route('DELETE /api/v2/staff/contract-templates/:id', ({ params, caller }) => {
      const company = reach.company(caller);
      // The lookup refuses an unknown id before anything is stored. The remaining templates then
      // replace the whole document, because a merge could not take a key away.
      const { [templateOf(caller, params.id).id]: _, ...others } = documents.read(
        TEMPLATES,
        company,
      );
      documents.replace(TEMPLATES, company, others);
      return noContent;
    }),

    route('POST /api/v2/staff/contract-templates/:id/apply', ({ request, params, caller }) => {
      const {
        name,
        duration_days,
        goal_seeds = [],
        custom_field_seeds = [],
      } = templateOf(caller, params.id);
      const { client_user_id, start_date = database.clock.today() } = parsedBody(
        request,
        contractRequests.applyTemplate,
      );
      // Called only to refuse a client outside the caller's reach; the row itself is not used.
      reach.row(caller, 'profiles', client_user_id);
      const write = contractWriter(parts, caller);
      return database.together(() => {
        // The start counts as the first day, hence the minus one: 84 days from a Monday end on a
        // Sunday, 83 days later, which is exactly twelve weeks. No duration means no end.
        const end_date = duration_days ? addDays(start_date, duration_days - 1) : null;
        const contract = write.contractFor(client_user_id, { title: name, start_date, end_date });
        // What was entered in a prepared contract stays, also when a template is applied twice.
        const goals = database.find('client_goals', (row) => row.contract_id === contract.id);
        // Values are matched by field definition and goals by title, so a goal that was renamed
        // since counts as missing and is added again.
        const values = database.find(
          'custom_field_values',
          (row) => row.client_contract_id === contract.id,
        );
        const rows = {
          custom_field_values: custom_field_seeds
            .filter((seed) =>
              values.every((row) => row.field_definition_id !== seed.field_definition_id),
            )
            .map((seed) => write.fieldValue(contract, seed)),
          client_goals: goal_seeds
            .filter((seed) => goals.every((row) => row.title !== seed.title))
            .map((seed) => write.goal(contract, seed)),
        };
        // Counts the rows written by this call. Seeds that were skipped as already present are
        // left out, so both numbers can be 0.
        const counts = {
          goals_created: rows.client_goals.length,
          custom_fields_seeded: rows.custom_field_values.length,
        };
        const echo = syncRows.of({ client_contracts: [contract], ...rows });
        return json({ contract_id: contract.id, client_user_id, ...counts, ...echo }, 201);
      });
    }),
  ];
};
