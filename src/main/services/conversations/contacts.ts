import type { ChatContact } from '@shared/chat/records';
import { groupBy } from '@shared/core/group-by';
import { displayNameOf } from '@shared/people/display-name';
import type { RowFields } from '@shared/sdk/table-row';
import { logger } from '../../logger';
import { mirrorReader } from '../persistence/reader/mirror-reader';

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

function contactOf(
  profile: RowFields<'profiles', 'id' | (typeof PROFILE_COLUMNS)[number]>,
  roles: readonly string[],
  now: Date,
): ChatContact {
  const [type = 'client'] = roles.toSorted(
    (a, b) => ROLE_PRIORITY.indexOf(b) - ROLE_PRIORITY.indexOf(a),
  );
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

/** Everybody whom the user can write to, or only the one named. */
export async function getAccessibleProfiles(userId: string, id?: string): Promise<ChatContact[]> {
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
  const where = only && { id: { in: only } };
  const profiles = mirrorReader.fields('profiles', PROFILE_COLUMNS, { where });
  const now = new Date();
  return profiles
    .filter((profile) => profile.id !== userId)
    .map((profile) => contactOf(profile, rolesOf(profile.id), now));
}
