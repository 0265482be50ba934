/*
 * Answers requests about people: the directory, company profiles, search, the user's own profile,
 * duplicates and whether an address is in use. The own profile is read through `mirrorReader` and
 * the address is looked up on the server; the other entries pass their checked arguments to a
 * service function.
 */
import { asRecord } from '@shared/core/guards';
import { z } from 'zod';
import { logger } from '../../../logger';
import { requireCompanyId } from '../../company/company-scope';
import { readDirectory } from '../../people/directory';
import { profileDuplicateService } from '../../people/profile-duplicate-service';
import { searchProfiles, updateOwnProfile } from '../../people/profiles';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { callEndpoint } from '../../sdk/call-endpoint';
import { getCompanyProfiles } from '../../sync/composite-reads';
import { expectedIdentity } from '../arguments';
import { BaseIpcHandler } from '../base-ipc-handler';
import { unlabelled } from '../failure';
import type { RequestTable } from '../request-table';
import { namingAccountChange, relayFailure } from '../server-failure';

const INVALID_QUERY = 'Invalid profile duplicate query';
/**
 * Applies to the name and the email of a duplicate check; 1000 characters pass and 1001 do not.
 */
const queryText = z.string(INVALID_QUERY).max(1000);

/**
 * The fields differ in strictness. A missing or malformed id turns into `''` and still reaches the
 * duplicate service, whereas a bad name or email rejects the whole request.
 */
const duplicateRequest = z.object(
  {
    actorId: z.string().catch(''),
    companyId: z.string().catch(''),
    name: queryText,
    email: queryText,
  },
  INVALID_QUERY,
);

/**
 * A limit of 0 is rejected, but no upper bound is set here. An absent limit arrives as
 * `undefined`.
 */
const searchOptions = z.object({
  query: z.string().optional(),
  companyId: z.string().optional(),
  limit: z.int().min(1).optional(),
});

/** Only a hint in a form, so a failed lookup counts as "no". */
async function emailExists(email: string): Promise<boolean> {
  try {
    const response = await callEndpoint('GET /api/v2/users/email-exists', { query: { email } });
    // A response record without `exists` counts as "no" as well.
    return Boolean(asRecord(response).exists);
  } catch (error) {
    logger.warn('[IPC] users:emailExists failed:', error);
    return false;
  }
}

export class ProfilesIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    getDirectory: { label: 'Failed to fetch the directory', run: readDirectory },
    getCompanyProfiles: {
      label: 'Failed to fetch company profiles',
      args: z.tuple([z.string().optional()]),
      // The page may leave the company out, so `requireCompanyId` has to settle on an id before
      // the read starts.
      run: ([companyId]) => getCompanyProfiles(requireCompanyId(companyId)),
    },
    searchProfiles: {
      label: 'Failed to search profiles',
      args: z.tuple([searchOptions]),
      run: ([{ query, companyId, limit }]) =>
        searchProfiles(requireCompanyId(companyId), query, limit),
    },
    getOwnProfile: {
      label: 'Failed to fetch own profile',
      // The key comes from the signed-in account and not from an argument, so a page can ask only
      // for its own user's row here.
      run: (_, { account }) => mirrorReader.get('profiles', account.userId),
    },
    updateOwnProfile: {
      label: 'Failed to update own profile',
      args: z.tuple([z.record(z.string(), z.unknown()), expectedIdentity.optional()]),
      // The schema accepts a record with any field names and values; nothing here limits which
      // fields a page may send. `expected` is `undefined` when the page names no identity.
      run: ([changes, expected], { account }) => updateOwnProfile(account, changes, expected),
    },
    profileDuplicates: {
      label: 'Failed to check for duplicates',
      args: z.tuple([duplicateRequest], INVALID_QUERY),
      run: ([request]) => profileDuplicateService.find(request),
      failure: namingAccountChange(
        unlabelled('[IPC] profiles:duplicates failed:'),
        'Profile scope changed',
      ),
    },
    emailExists: {
      label: 'Look up address',
      args: z.tuple([z.string()]),
      // `emailExists` turns a failed lookup into `false`, so the `failure` below does not see it
      // and the page gets an ordinary answer.
      run: async ([email]) => ({ exists: await emailExists(email) }),
      failure: relayFailure('users:emailExists'),
    },
  };
}
