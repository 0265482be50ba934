import { DAY_MS } from '@shared/days/civil-day';
import { profileWithEmail } from '../clients/new-client';
import type { Entry } from '../company/collection';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { adopt, adoptionConflict } from './adoption';
import { intakeState, trainersOf } from './intake-state';

const KEPT_DAYS = 90;
const DEFAULT_PAGE = 50;

const newestFirst = (a: Entry, b: Entry) =>
  String(b.created_at).localeCompare(String(a.created_at));

/** The company's intake inbox. */
export const routes: RouteFamily = (parts) => {
  const { database, documents, reach } = parts;
  const { links, submissions } = intakeState(documents);
  const openOnes = (company: string) =>
    submissions.all(company).filter(({ status }) => status === 'new');

  function matchOf(company: string, email: string) {
    const profile = profileWithEmail(database, email);
    const [contract] = database.find(
      'client_contracts',
      (row) =>
        row.company_id === company && row.client_id === profile?.id && row.status === 'active',
    );
    if (!profile || !contract) return null;
    return { contract_id: contract.id, client_id: profile.id, client_name: profile.full_name };
  }

  function invitationOf(id: unknown) {
    const row = database.live('invitation_tokens', id);
    if (!row) return null;
    const status = row.status === 'sent' ? 'pending' : row.status;
    return { id, status, expires_at: row.expires_at, email_sent_at: row.last_sent_at ?? null };
  }

  function summary(company: string, entry: Entry) {
    const {
      answers: _a,
      configuration_snapshot: _s,
      consent: _c,
      invitation_id,
      ...fields
    } = entry;
    const link = links.find(company, entry.link_id);
    const purgeAt = new Date(Date.parse(String(entry.created_at)) + KEPT_DAYS * DAY_MS);
    return {
      ...fields,
      link_label: link?.label ?? '',
      link_assign_trainer_ids: trainersOf(link),
      purge_at: entry.status === 'adopted' ? null : purgeAt.toISOString(),
      match: entry.status === 'new' ? matchOf(company, String(entry.email)) : null,
      invitation: invitationOf(invitation_id),
      same_email_count: openOnes(company).filter(({ email }) => email === entry.email).length,
    };
  }

  function undecided({ params, caller }: Call): Entry {
    const entry = submissions.get(reach.company(caller), params.id);
    if (entry.status === 'new') return entry;
    throw adoptionConflict(entry.status === 'adopted' ? 'already_adopted' : 'rejected');
  }

  return [
    route('GET /api/v2/staff/intake-submissions', ({ request: { query }, caller }) => {
      const company = reach.company(caller);
      const wanted = query.get('status');
      const all = submissions.all(company).filter(({ status }) => !wanted || status === wanted);
      const start = Number(query.get('cursor')) || 0;
      const end = start + (Number(query.get('limit')) || DEFAULT_PAGE);
      const items = all
        .sort(newestFirst)
        .slice(start, end)
        .map((entry) => summary(company, entry));
      return json({ items, ...(end < all.length && { cursor: String(end) }) });
    }),

    route('GET /api/v2/staff/intake-submissions/unread-count', ({ caller }) =>
      json({ count: openOnes(reach.company(caller)).length }),
    ),

    route('GET /api/v2/staff/intake-submissions/:id', ({ params, caller }) => {
      const company = reach.company(caller);
      const entry = submissions.get(company, params.id);
      return json({ ...entry, ...summary(company, entry) });
    }),

    route('POST /api/v2/staff/intake-submissions/:id/adopt', (call) => {
      const { request, caller } = call;
      const entry = undecided(call);
      const result = database.together(() => adopt(parts, caller, entry, request.json()));
      const { client_id, contract_id, invitation_id } = result;
      const adopted = { client_id, contract_id, at: database.clock.instant(), by: caller.userId };
      submissions.put(reach.company(caller), {
        ...entry,
        status: 'adopted',
        adopted,
        answers: {},
        invitation_id,
      });
      return json(result);
    }),

    route('POST /api/v2/staff/intake-submissions/:id/reject', (call) => {
      const company = reach.company(call.caller);
      const rejected = submissions.put(company, { ...undecided(call), status: 'rejected' });
      return json(summary(company, rejected));
    }),
  ];
};
