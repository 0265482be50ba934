/*
 * Takes an invitation from its creation to its acceptance, when it becomes a role, a company and
 * assignments for the invited account. Rows of `invitation_tokens` carry the state: `pending` and
 * `sent` are open, `accepted` and `revoked` are not. Staff routes check rights or visibility
 * through `Reach`, while the invited person, who may have no company yet, is matched by email
 * address alone. Accepting writes the database rows first and changes the account afterwards.
 */
import { randomInt } from 'node:crypto';
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { assignTrainers, currentContract } from '../clients/new-client';
import { Refusal } from '../http/refusal';
import { json, noContent } from '../http/reply';
import { nonEmptyText, text, textList } from '../http/request';
import { type Call, type Route, route } from '../http/routes';
import type { Accounts } from '../people/accounts';
import type { RouteFamily } from '../route-family';
import type { Database } from '../tables/database';
import type { Row } from '../tables/stored-table';
import type { Reach } from './reach';

const LIFETIME_MS = 14 * DAY_MS;
const ROLES = ['manager', 'trainer', 'client'];
/**
 * Sending an invitation does not close it, so both states can still be accepted.
 */
const OPEN = ['pending', 'sent'];

const invalid = (message: string, field: string) =>
  new Refusal(422, 'INVITATION_INVALID', message, { field });

/** An assignment may be sent only with a role that it fits, not even empty with another. */
function readInvitation(body: UnknownRecord): UnknownRecord {
  const invited_role = text(body, 'role');
  if (!ROLES.includes(invited_role)) throw invalid('This role cannot be invited', 'role');
  const isClient = invited_role === 'client';
  // The member that belongs to the other kind of role: a client may not come with a manager, nor a
  // manager or trainer with a trainer list.
  const misfit = isClient ? 'assigned_to_manager' : 'assigned_trainer_ids';
  // `in` tests for presence, so null or an empty list under the wrong name is refused too.
  if (misfit in body) throw invalid(`"${misfit}" does not fit the role ${invited_role}`, misfit);
  return {
    invited_email: nonEmptyText(body, 'email').trim().toLowerCase(),
    invited_role,
    invitation_message: text(body, 'message'),
    assigned_trainer_ids: textList.optional(body, 'assigned_trainer_ids') ?? [],
    assigned_to_manager: text.optional(body, 'assigned_to_manager') ?? null,
  };
}

/** People who were asked to join the company. */
export const routes: RouteFamily = ({ database, people, reach }) =>
  new Invitations(database, people, reach).routes;

/**
 * The handlers are arrow functions that use the constructor's fields only when a request arrives,
 * so building `routes` as a field does not depend on when those fields are set.
 */
class Invitations {
  constructor(
    private readonly database: Database,
    private readonly accounts: Accounts,
    private readonly reach: Reach,
  ) {}

  readonly routes: readonly Route[] = [
    route('GET /api/v2/invitations', ({ caller }) => {
      this.reach.assert(caller, 'view', 'invitation_tokens');
      const company = this.reach.company(caller);
      return json(this.#find((row) => row.company_id === company));
    }),

    route('POST /api/v2/invitations', ({ request, caller }) => {
      this.reach.assert(caller, 'view', 'invitation_tokens');
      // The code has six digits and no leading zero: `randomInt` excludes its upper bound, giving
      // 100000 to 999999.
      const { id, numeric_code, expires_at } = this.database.write('invitation_tokens', {
        ...readInvitation(request.json()),
        company_id: this.reach.company(caller),
        invited_by: caller.userId,
        status: 'pending',
        numeric_code: String(randomInt(100_000, 1_000_000)),
        expires_at: new Date(this.database.clock.now() + LIFETIME_MS).toISOString(),
        accepted_at: null,
        sent_count: 0,
      });
      return json({ id, numeric_code, expires_at }, 201);
    }),

    route('GET /api/v2/invitations/pending', ({ caller }) =>
      json(
        this.#find((row) => isOpenFor(row, caller.email)).map((row) => ({
          id: row.id,
          company_name: this.#companyName(row),
          invited_role: row.invited_role,
          invitation_message: row.invitation_message,
        })),
      ),
    ),

    route('POST /api/v2/invitations/accept', (call) => json(this.#accept(call))),

    route('GET /api/v2/invitations/send-stats', ({ request, caller }) => {
      // Empty parts are dropped, so "a,,b" asks for two ids and a missing parameter yields an
      // empty object.
      const ids = (request.query.get('ids') ?? '').split(',').filter(Boolean);
      // One id that the caller may not see refuses the whole request with 404.
      const rows = ids.map((id) => this.reach.row(caller, 'invitation_tokens', id));
      const stats = rows.map(({ id, sent_count, last_sent_at }) => [
        id,
        { sent_count, last_sent_at: last_sent_at ?? null },
      ]);
      return json(Object.fromEntries(stats));
    }),

    route('POST /api/v2/invitations/:id/send', ({ params, caller }) => {
      const { id, sent_count } = this.reach.row(caller, 'invitation_tokens', params.id);
      const sent = {
        sent_count: Number(sent_count) + 1,
        last_sent_at: this.database.clock.instant(),
      };
      return json(this.database.write('invitation_tokens', { id, status: 'sent', ...sent }));
    }),

    route('DELETE /api/v2/invitations/:id', ({ params, caller }) => {
      const { id } = this.reach.row(caller, 'invitation_tokens', params.id);
      // The row stays, but its status is no longer open: it leaves the pending list and accepting
      // it gets 409.
      this.database.write('invitation_tokens', { id, status: 'revoked' });
      return noContent;
    }),
  ];

  #find(fits: (row: Row) => boolean): readonly Row[] {
    return this.database.find('invitation_tokens', fits);
  }

  #companyName({ company_id }: Row): unknown {
    return this.database.get('companies', company_id)?.name;
  }

  #accept({ request, caller }: Call): UnknownRecord {
    // Unknown, closed, expired and foreign invitations get the same 409, so the answer does not
    // tell which it was. Instants are compared as text, which follows time as long as both have
    // the same ISO form; one that expires exactly now is still accepted.
    const row = this.database.live('invitation_tokens', text(request.json(), 'invitation_id'));
    const now = this.database.clock.instant();
    if (!row || !isOpenFor(row, caller.email) || String(row.expires_at) < now) {
      throw new Refusal(409, 'INVITATION_NOT_OPEN', 'The invitation is not open for this account');
    }
    const { id, company_id, invited_role: role } = row;
    this.database.together(() => {
      this.database.write('invitation_tokens', { id, status: 'accepted', accepted_at: now });
      this.database.write('user_company_roles', { user_id: caller.userId, company_id, role });
      // Colleagues who have pulled already get the profile only with a change.
      this.database.write('profiles', { id: caller.userId, company_id });
      this.#assign(row, caller.userId);
    });
    // The set keeps a role once if the account has it already: client plus trainer gives both,
    // trainer plus trainer gives one. The company is replaced, not added.
    const roles = [...new Set([...caller.roles, String(role)])];
    this.accounts.change(caller.userId, { roles, companyId: String(company_id) });
    return { company_id, company_name: this.#companyName(row), role };
  }

  /** Carries out what the invitation decided: whose client, or under whom. */
  #assign({ company_id, ...row }: Row, userId: string): void {
    // Managers and trainers get at most a row under a manager, and none when no manager was
    // chosen. Clients need a contract first, because trainers are assigned to the contract.
    const { assigned_trainer_ids: trainers, assigned_to_manager: manager_id } = row;
    if (row.invited_role !== 'client') {
      const assignment = { company_id, manager_id, trainer_id: userId };
      if (manager_id !== null) this.database.write('manager_trainer_assignments', assignment);
      return;
    }
    // A contract that was prepared before the person joined is taken up again; a pending one is
    // created only when there is none.
    const contract =
      currentContract(this.database, userId) ??
      this.database.write('client_contracts', { company_id, client_id: userId, status: 'pending' });
    assignTrainers(this.database, contract, Array.isArray(trainers) ? trainers : []);
  }
}

/**
 * The comparison is exact, and invitations created here store the address trimmed and in lower
 * case, so the account's address must have that form to match.
 */
const isOpenFor = (row: Row, email: string) =>
  row.invited_email === email && OPEN.includes(String(row.status));
