import type {
  DuplicateCheckResult,
  ProfileCandidate,
  ProfileDuplicateRequest,
} from '../../matching/duplicates';
import type { Directory, Profile } from '../../people/person';
import { request } from '../member';
import type { ExpectedIdentity } from './session';

/** Profiles of the company and of the user. */
export const profileMembers = {
  profileDuplicates: request<
    [query: ProfileDuplicateRequest],
    DuplicateCheckResult<ProfileCandidate>
  >('profiles:duplicates'),
  emailExists: request<[email: string], { readonly exists: boolean }>('users:emailExists'),

  getDirectory: request<[], Directory>('profiles:directory'),
  getCompanyProfiles: request<[companyId?: string], readonly Profile[]>('profiles:byCompany'),
  searchProfiles: request<
    [options: { readonly query?: string; readonly companyId?: string; readonly limit?: number }],
    readonly Profile[]
  >('profiles:search'),
  getOwnProfile: request<[], Profile | null>('profiles:own'),
  updateOwnProfile: request<
    [changes: Readonly<Record<string, unknown>>, expected?: ExpectedIdentity],
    Profile
  >('profile:updateOwn'),
};
