/*
 * Searches the company's profiles by name or address, and saves changes to the signed-in user's
 * own profile. The search scans the company page by page, while a change goes to the server first
 * and its reply is then stored locally. The name helpers here give other code the same full name
 * and order.
 */
import type { ExpectedIdentity } from '@shared/bridge/members/session';
import type { UnknownRecord } from '@shared/core/guards';
import { joinName, withFullName } from '@shared/people/display-name';
import type { TableRow } from '@shared/sdk/table-row';
import { containsText } from '@shared/text/contains-text';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { fetchRecord } from '../sdk/call-endpoint';
import { accountContextChanged } from '../sdk/contracts-api-error';
import type { CapturedIdentity } from '../sdk/identity-guard';
import { scanCompanyProfiles } from '../sync/composite-reads';
import { storeCommittedRows } from '../sync/server-commands';

type Profile = TableRow<'profiles'>;

const SEARCH_LIMIT = 20;

export const fullName = ({ first_name, last_name }: Profile): string =>
  joinName(first_name, last_name);

/**
 * Builds each lower-case name once, not at every comparison, and leaves the given array as it was.
 */
export const sortedByName = (profiles: readonly Profile[]): Profile[] =>
  profiles
    .map((profile) => ({ profile, name: fullName(profile).toLowerCase() }))
    .sort((a, b) => a.name.localeCompare(b.name))
    .map(({ profile }) => profile);

/** The company's people whose name or address contains the query. */
export async function searchProfiles(
  companyId: string,
  query = '',
  limit = SEARCH_LIMIT,
): Promise<Profile[]> {
  const found: Profile[] = [];
  for await (const page of scanCompanyProfiles(companyId)) {
    found.push(...page.filter((profile) => containsText(query, fullName(profile), profile.email)));
  }
  // The limit applies only after the sort, so that it keeps the first names of the whole company
  // and not those of the first pages.
  return sortedByName(found).slice(0, limit);
}

/** The batch push refuses profiles, so this goes to the server at once. */
export async function updateOwnProfile(
  account: CapturedIdentity,
  changes: UnknownRecord,
  expected: ExpectedIdentity = account,
): Promise<Profile> {
  // Refuses before anything is sent if the caller expected another user or company. Without
  // `expected` the account is compared with itself and passes.
  if (expected.userId !== account.userId || expected.companyId !== account.companyId) {
    throw accountContextChanged();
  }
  const body = withFullName(changes, mirrorReader.get('profiles', account.userId ?? ''));
  const row = await fetchRecord<Profile>('PUT /api/v2/me/profile', { body });
  // By now the server has taken the change, so an error from this step doesn't mean that the
  // update failed.
  await storeCommittedRows('profiles', [{ ...row }]);
  // As from the mirror, no hidden column reaches a page.
  const { password_hash: _hash, ...profile }: Profile & { password_hash?: unknown } = row;
  return profile;
}
