import type {
  DuplicateCheckResult,
  ProfileCandidate,
  ProfileDuplicateRequest,
} from '../../matching/duplicates';
import type { TableRow } from '../../sdk/table-row';
import { request } from '../member';
import type { ExpectedIdentity } from './session';

type Profile = TableRow<'profiles'>;

/** Profiles of the company and of the user. */
export const profileMembers = {
  profileDuplicates: request<
    [query: ProfileDuplicateRequest],
    DuplicateCheckResult<ProfileCandidate>
  >('profiles:duplicates'),
  emailExists: request<[email: string], { readonly exists: boolean }>('users:emailExists'),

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
