/*
 * Serves the staff inbox: paged list, unread count, detail, adoption and rejection. Both decisions
 * go through undecided, so a submission moves from new to adopted or rejected once and not back.
 * Adoption writes the client's records first and changes the submission afterwards.
 */
import type { Entry } from '../company/collection';
import { json } from '../http/reply';
import { type Call, route } from '../http/routes';
import type { RouteFamily } from '../route-family';
import { adopt, adoptionConflict } from './adoption';
import { intakeState } from './intake-state';
import { newSubmissions, submissionSummary } from './submission-summary';

const DEFAULT_PAGE = 50;

/**
 * Timestamps in one ISO format sort by time when compared as text; b before a puts the newest
 * first.
 */
const newestFirst = (a: Entry, b: Entry) =>
  String(b.created_at).localeCompare(String(a.created_at));

/** The company's intake inbox. */
export const routes: RouteFamily = (parts) => {
  const { database, documents, reach } = parts;
  const { submissions } = intakeState(documents);

  // Also the guard against adopting twice: the second request finds the status changed and gets a
  // conflict.
  function undecided({ params, caller }: Call): Entry {
    const entry = submissions.get(reach.company(caller), params.id);
    if (entry.status === 'new') return entry;
    throw adoptionConflict(entry.status === 'adopted' ? 'already_adopted' : 'rejected');
  }

  return [
    route('GET /api/v2/staff/intake-submissions', ({ request: { query }, caller }) => {
      const company = reach.company(caller);
      const wanted = query.get('status');
      // filter returns a new array, so the in-place sort below doesn't reorder the collection's
      // own list.
      const all = submissions.all(company).filter(({ status }) => !wanted || status === wanted);
      // The cursor is an offset into the sorted list. With 120 entries and the default page, the
      // replies carry 50, then 100, then no cursor.
      const start = Number(query.get('cursor')) || 0;
      const end = start + (Number(query.get('limit')) || DEFAULT_PAGE);
      const items = all
        .sort(newestFirst)
        .slice(start, end)
        .map((entry) => submissionSummary(parts, company, entry));
      return json({ items, ...(end < all.length && { cursor: String(end) }) });
    }),

    route('GET /api/v2/staff/intake-submissions/unread-count', ({ caller }) =>
      json({ count: newSubmissions(parts, reach.company(caller)).length }),
    ),

    route('GET /api/v2/staff/intake-submissions/:id', ({ params, caller }) => {
      const company = reach.company(caller);
      const entry = submissions.get(company, params.id);
      // The summary has no answers, snapshot or consent, so those of the entry survive the second
      // spread.
      return json({ ...entry, ...submissionSummary(parts, company, entry) });
    }),

    route('POST /api/v2/staff/intake-submissions/:id/adopt', (call) => {
      const { request, caller } = call;
      const entry = undecided(call);
      // The writes of an adoption are grouped in one call. If it throws, the lines below don't run
      // and the submission stays new.
      const result = database.together(() => adopt(parts, caller, entry, request.json()));
      const { client_id, contract_id, invitation_id } = result;
      const adopted = { client_id, contract_id, at: database.clock.instant(), by: caller.userId };
      // The answers now live in the client's survey response, so the submission gives up its copy
      // and keeps only the link to client, contract and invitation.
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
      // A rejected submission keeps its answers, unlike an adopted one.
      const rejected = submissions.put(company, { ...undecided(call), status: 'rejected' });
      return json(submissionSummary(parts, company, rejected));
    }),
  ];
};
