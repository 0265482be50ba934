/*
 * Combines two places of storage into the settings that clients see: the contacts switch is a
 * column of the company's row, while cycle tracking, dashboard cards and intake settings are
 * documents. Both saving routes read and check the values before they write, then answer with the
 * combined state. The company in the path must be the caller's own; the staff routes take it from
 * the caller.
 */
import { isRecord, type UnknownRecord } from '@shared/core/guards';
import { badRequest, forbidden } from '../http/refusal';
import { json } from '../http/reply';
import { boolean, nonEmptyText, record, text } from '../http/request';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';

/**
 * Counted in characters and inclusive: 500 pass, 501 are refused.
 */
const LONGEST_ADDRESS = 500;

/**
 * Serves as defaults and as the list of permitted fields, so a new intake setting must be added
 * here before it can be saved.
 */
const INTAKE = { privacy_url: '', imprint_url: '', reply_note: '', default_country: '' };

/** Settings that hold for the whole company, and those of its public intake forms. */
export const routes: RouteFamily = ({ database, documents, reach }) => {
  const companySettings = (companyId: string) => {
    const { cycle_tracking_enabled = null, dashboard_cards = null } = documents.read(
      'company',
      companyId,
    );
    // The stored choice and its effect are reported apart: null means no choice and takes the
    // default true, while a stored false stays false.
    return {
      allow_client_contacts: database.get('companies', companyId)?.allow_client_contacts === true,
      cycle_tracking_enabled,
      cycle_tracking_default: true,
      cycle_tracking_effective: cycle_tracking_enabled ?? true,
      dashboard_cards,
    };
  };
  const ownCompany = ({ params, caller }: Call): string => {
    const company = reach.company(caller);
    if (params.companyId !== company) throw forbidden('This is another company');
    return company;
  };

  return [
    route('GET /api/v1/companies/:companyId/settings', (call) =>
      json(companySettings(ownCompany(call))),
    ),
    route('PUT /api/v1/companies/:companyId/settings', (call) => {
      const company = ownCompany(call);
      reach.assert(call.caller, 'edit', 'companies');
      const body = call.request.json();
      // Left out, the switch goes off: it is written with every save.
      const allow_client_contacts = boolean.optional(body, 'allow_client_contacts') ?? false;
      // The arguments are evaluated first, so a malformed value throws before the document or the
      // company's row is changed.
      documents.merge('company', company, {
        ...nullable(body, 'cycle_tracking_enabled', boolean),
        ...nullable(body, 'dashboard_cards', dashboardCards),
      });
      database.write('companies', { id: company, allow_client_contacts });
      return json(companySettings(company));
    }),

    route('GET /api/v2/staff/company', ({ caller }) => {
      const company = reach.company(caller);
      const intake = { ...INTAKE, ...documents.read('intake', company) };
      return json({ ...database.get('companies', company), intake });
    }),
    route('PATCH /api/v2/staff/company', ({ request, caller }) => {
      reach.assert(caller, 'edit', 'companies');
      const company = reach.company(caller);
      const changes = record(request.json(), 'intake');
      // The whole body is checked before `merge`, so one bad field keeps the others from being
      // saved. `text` reads each value, but the length limit applies just to names ending in
      // `_url`.
      for (const field of Object.keys(changes)) {
        if (!Object.hasOwn(INTAKE, field)) throw badRequest('Unknown setting', { field });
        const isLong = text(changes, field).length > LONGEST_ADDRESS;
        if (isLong && field.endsWith('_url'))
          throw badRequest('The address is too long', { field });
      }
      // Saved values are spread over the defaults, so fields never set still appear in the answer.
      const intake = { ...INTAKE, ...documents.merge('intake', company, changes) };
      return json({ ...database.get('companies', company), intake });
    }),
  ];
};

/** The member when the body has it: null clears the setting, all else must be of its kind. */
const nullable = (
  body: UnknownRecord,
  name: string,
  read: (body: UnknownRecord, name: string) => unknown,
): UnknownRecord => (name in body ? { [name]: body[name] === null ? null : read(body, name) } : {});

/** Which cards the clients' home screens show. Hiding all is not the same as having no list. */
function dashboardCards(body: UnknownRecord, field: string): unknown {
  const cards = body[field];
  if (!Array.isArray(cards) || cards.length === 0 || !cards.every(isRecord)) {
    throw badRequest('Cards are a list with at least one; null removes it', { field });
  }
  // Copies three members by name, so anything else sent with a card is not stored.
  return cards.map((card) => ({
    id: nonEmptyText(card, 'id'),
    visible: boolean(card, 'visible'),
    locked: boolean(card, 'locked'),
  }));
}
