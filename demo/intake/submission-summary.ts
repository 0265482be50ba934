/*
 * Builds the inbox view of a submission: its plain fields plus what is looked up at that moment,
 * namely link, possible client, invitation and repeats. Nothing here is written back.
 * newSubmissions is the shared definition of undecided, used for the repeat count and the unread
 * count.
 */
import type { UnknownRecord } from '@shared/core/guards';
import { DAY_MS } from '@shared/days/civil-day';
import { profileWithEmail } from '../clients/new-client';
import type { Entry } from '../company/collection';
import type { ServerParts } from '../route-family';
import type { Database } from '../tables/database';
import { intakeState, trainersOf } from './intake-state';

/**
 * Counted from created_at: a submission sent 82 days ago shows a purge date 8 days ahead. Adopted
 * ones show none.
 */
const KEPT_DAYS = 90;

/** The client of the company who has this address already. */
function matchOf(database: Database, company: string, email: string) {
  const profile = profileWithEmail(database, email);
  const [contract] = database.find(
    'client_contracts',
    (row) => row.company_id === company && row.client_id === profile?.id && row.status === 'active',
  );
  // A profile alone isn't a match; the person also needs an active contract with this company.
  if (!profile || !contract) return null;
  return { contract_id: contract.id, client_id: profile.id, client_name: profile.full_name };
}

function invitationOf(database: Database, id: unknown) {
  const row = database.live('invitation_tokens', id);
  if (!row) return null;
  // Only 'sent' is renamed for display; other statuses pass through as stored.
  const status = row.status === 'sent' ? 'pending' : row.status;
  return { id, status, expires_at: row.expires_at, email_sent_at: row.last_sent_at ?? null };
}

/** Those that nobody has decided on. */
export const newSubmissions = ({ documents }: Pick<ServerParts, 'documents'>, company: string) =>
  intakeState(documents)
    .submissions.all(company)
    .filter(({ status }) => status === 'new');

/** A submission as the inbox lists it, without its answers. */
export function submissionSummary(
  parts: Pick<ServerParts, 'database' | 'documents'>,
  company: string,
  entry: Entry,
): UnknownRecord {
  const { database, documents } = parts;
  // invitation_id is taken out too, because the looked-up invitation replaces it.
  const { answers: _a, configuration_snapshot: _s, consent: _c, invitation_id, ...fields } = entry;
  const link = intakeState(documents).links.find(company, entry.link_id);
  const purgeAt = new Date(Date.parse(String(entry.created_at)) + KEPT_DAYS * DAY_MS);
  // Includes the entry itself while it is new, so 1 then means no repeat. For a decided entry it
  // counts only the open ones.
  const ofSameEmail = newSubmissions(parts, company).filter(({ email }) => email === entry.email);
  return {
    ...fields,
    link_label: link?.label ?? '',
    link_assign_trainer_ids: trainersOf(link),
    purge_at: entry.status === 'adopted' ? null : purgeAt.toISOString(),
    match: entry.status === 'new' ? matchOf(database, company, String(entry.email)) : null,
    invitation: invitationOf(database, invitation_id),
    same_email_count: ofSameEmail.length,
  };
}
