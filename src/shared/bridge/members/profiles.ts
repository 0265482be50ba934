import type { DuplicateCheckResult, ProfileCandidate } from '../../matching/duplicates';
import { request } from '../member';
import type { ExpectedIdentity } from './session';

/** Profiles of the company and of the user. */
export const profileMembers = {
  profileDuplicates: request<[query: unknown], DuplicateCheckResult<ProfileCandidate>>(
    'profiles:duplicates',
  ),
  emailExists: request<[email: string], { readonly exists: boolean }>('users:emailExists'),

  getCompanyProfiles: request<[companyId?: string], readonly unknown[]>('profiles:byCompany'),
  searchProfiles: request<
    [options: { readonly query?: string; readonly companyId?: string; readonly limit?: number }],
    readonly unknown[]
  >('profiles:search'),
  getOwnProfile: request<[], unknown>('profiles:own'),
  updateOwnProfile: request<
    [changes: Readonly<Record<string, unknown>>, expected?: ExpectedIdentity],
    unknown
  >('profile:updateOwn'),
};
