/*
 * Lists the people a user can write to, read from the local mirror. The user's companies determine
 * which roles are looked up, and the profiles supply names, addresses and last logins. Depending
 * on the arguments, one named profile, the first few in contact order or all of them in that order
 * are read. Each way ends in the same step, which leaves out the user and turns profiles into
 * contacts.
 */
import type { ChatContact } from '@shared/chat/records';
import { groupBy } from '@shared/core/group-by';
import { type CoachProfile, compareProfiles } from '@shared/people/coaching-roles';
import { displayNameOf } from '@shared/people/display-name';
import { type Person, personOf } from '@shared/people/person';
import type { RowFields } from '@shared/sdk/table-row';
import { logger } from '../../logger';
import { clientRosterService } from '../clients/client-roster-service';
import { readDirectory } from '../people/directory';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import type { Selection } from '../persistence/reader/query';
import { ReadMemo } from '../persistence/reader/read-memo';
import { sdkStorage } from '../persistence/sdk-storage';

/** Rising; any other role ranks below these. */
const ROLE_PRIORITY = ['client', 'trainer', 'manager', 'admin', 'owner'];
const ONLINE_AFTER_LOGIN_MS = 5 * 60_000;

const PROFILE_COLUMNS = [
  'first_name',
  'last_name',
  'email',
  'avatar_url',
  'last_login_at',
] as const;

const memo = new ReadMemo<readonly Profile[]>(sdkStorage, ['profiles']);

type Profile = RowFields<'profiles', 'id' | (typeof PROFILE_COLUMNS)[number]>;

type Order = (a: CoachProfile, b: CoachProfile) => number;

/** That of the list of clients: the user's own first, then by surname. */
async function contactOrder(): Promise<Order> {
  const { items } = await clientRosterService.getRoster({ onlyMine: true });
  const own = new Set(items.map(({ id }) => id));
  // An own client against somebody else's gives 0 - 1 = -1 and so comes first. Between two of the
  // same kind the difference is 0, and compareProfiles decides.
  return (a, b) => Number(own.has(b.id)) - Number(own.has(a.id)) || compareProfiles(a, b);
}

/** Sorting thousands to use a few would take longer than reading them. */
function firstOf(people: readonly Person[], count: number, order: Order): string[] {
  // Stays sorted and never keeps more than count people. With a count of 2, the people C, A, B
  // give [C], then [A, C], then [A, B, C], which is cut to [A, B].
  const first: Person[] = [];
  for (const person of people) {
    // Undefined until the list is full, so that nobody is passed over before then. Afterwards a
    // person who ties with the last one is skipped, which keeps the earlier of equals.
    const last = first[count - 1];
    if (last && order(person, last) >= 0) continue;
    const position = first.findIndex((other) => order(person, other) < 0);
    first.splice(position < 0 ? first.length : position, 0, person);
    first.splice(count);
  }
  return first.map(({ id }) => id);
}

/** Found among the names that every window has loaded, so that only these profiles are read. */
async function readFirst(userId: string, count: number, order: Order): Promise<readonly Profile[]> {
  const { people } = await readDirectory();
  const others = people.map(personOf).filter(({ id }) => id !== userId);
  const ids = firstOf(others, count, order);
  const profiles = mirrorReader.byIds('profiles', ids);
  // Going through the ids again restores their order, and drops those without a profile in the
  // mirror.
  return ids.flatMap((id) => profiles.get(id) ?? []);
}

function contactOf(profile: Profile, roles: readonly string[], now: Date): ChatContact {
  // The highest role gives the type: of client (0) and admin (3), admin sorts first. An unlisted
  // role has index -1 and comes last. Somebody without any role found counts as a client.
  const [type = 'client'] = roles.toSorted(
    (a, b) => ROLE_PRIORITY.indexOf(b) - ROLE_PRIORITY.indexOf(a),
  );
  // Without a last login the date parses to NaN, and the comparison makes the contact offline,
  // although lastSeen then shows the present time.
  return {
    id: profile.id,
    name: displayNameOf(profile) ?? null,
    email: profile.email ?? '',
    avatar: profile.avatar_url ?? null,
    type,
    isOnline: now.getTime() - Date.parse(profile.last_login_at ?? '') < ONLINE_AFTER_LOGIN_MS,
    lastSeen: profile.last_login_at ?? now.toISOString(),
  };
}

/** Everybody whom the user can write to, or only the one named, or the first of all. */
export async function getAccessibleProfiles(
  userId: string,
  id?: string,
  first?: number,
): Promise<ChatContact[]> {
  const only = id === undefined ? undefined : [id];
  const companies = mirrorReader
    .rows('user_company_roles', { where: { user_id: userId } })
    .flatMap(({ company_id }) => company_id || []);
  if (companies.length === 0) {
    logger.warn('[ChatDataIPC] User has no company roles');
    return [];
  }
  const held = await mirrorReader.collect('user_company_roles', {
    where: { company_id: { in: companies }, user_id: { in: only } },
  });
  const byUser = groupBy(held, ({ user_id }) => user_id);
  const rolesOf = (id: string) => byUser.get(id)?.flatMap(({ role }) => role || []) ?? [];
  const read = (selection: Selection<'profiles'>) =>
    mirrorReader.fields('profiles', PROFILE_COLUMNS, selection);
  const everybody = () =>
    memo.readInSteps(userId, Date.now(), () =>
      mirrorReader.inParts('profiles', (part) => read({ part })),
    );
  async function inOrder() {
    const order = await contactOrder();
    // The order is applied to a copy outside the memo, because it depends on the roster, which is
    // asked for on each of these calls.
    return first === undefined
      ? (await everybody()).toSorted(order)
      : readFirst(userId, first, order);
  }
  // A named person needs no order, so the roster is not asked for.
  const profiles = only ? read({ where: { id: { in: only } } }) : await inOrder();
  const now = new Date();
  return profiles
    .filter((profile) => profile.id !== userId)
    .map((profile) => contactOf(profile, rolesOf(profile.id), now));
}
