import type { DataContext } from './demo-data';

/** Address, role, status, and the day on which it was sent. */
const INVITATIONS = [
  ['lea.winkler@mail.example', 'client', 'pending', -1],
  ['tobias.franke@mail.example', 'client', 'sent', -4],
  ['nora.behrens@mail.example', 'trainer', 'sent', -9],
  ['paul.richter@mail.example', 'manager', 'revoked', -12],
  ['ida.sommer@mail.example', 'client', 'expired', -40],
  // The server marks an expiry only when somebody tries the code.
  ['malte.koenig@mail.example', 'client', 'sent', -20],
  ['felix.seidel1@mail.example', 'client', 'accepted', -142],
] as const;

/** What gives the administration something to do: invitations, and people without a counterpart. */
export function fill(context: DataContext): void {
  addInvitations(context);
  addNewcomers(context);
}

function addInvitations({ seed, add, people }: DataContext): void {
  for (const [index, [invited_email, invited_role, status, day]] of INVITATIONS.entries()) {
    const invitation = {
      id: seed.id('invitation', index),
      company_id: people.companyId,
      invited_by: people.owner.id,
      invited_email,
      invited_role,
      status,
      invitation_message: '',
      assigned_trainer_ids: [],
      assigned_to_manager: null,
      numeric_code: String(204_817 + index * 104_729),
      expires_at: new Date(seed.time(day + 14, 8)).toISOString(),
      accepted_at: status === 'accepted' ? seed.instant(day + 2) : null,
      sent_count: status === 'pending' ? 0 : 1,
    };
    add('invitation_tokens', invitation, seed.instant(day));
  }
}

/** A trainer without clients, and a client without a trainer. */
function addNewcomers({ seed, add, people }: DataContext): void {
  const at = seed.instant(-3);
  function addPerson(first_name: string, last_name: string, role: 'trainer' | 'client'): string {
    const id = seed.id('newcomer', role);
    const isCoach = role === 'trainer';
    const profile = {
      id,
      first_name,
      last_name,
      full_name: `${first_name} ${last_name}`,
      email: `${first_name}.${last_name}@mail.example`.toLowerCase(),
      timezone: 'Europe/Berlin',
      unit_system: 'metric',
      show_unverified_foods: false,
      profile_completed: true,
      email_verified: true,
      language: 'de',
      account_type: isCoach ? 'coach' : 'client',
      is_coach: isCoach,
    };
    add('profiles', profile, at);
    add('user_company_roles', { id: seed.id('role', id), user_id: id, role }, at);
    return id;
  }
  addPerson('Ruben', 'Ostermann', 'trainer');
  const contract = {
    id: seed.id('contract', 'newcomer'),
    client_id: addPerson('Wiebke', 'Tammen', 'client'),
    status: 'pending',
    start_date: seed.day(7),
    created_by: people.owner.id,
  };
  add('client_contracts', contract, at);
}
