/*
 * Loads the people, the signed-in user's own profile and the company roles from the local mirror,
 * and memoises them per session identity.
 */
import { type Directory, PERSON_COLUMNS } from '@shared/people/person';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { ReadMemo, type Steps } from '../persistence/reader/read-memo';
import { sdkStorage } from '../persistence/sdk-storage';
import { sessionIdentity } from '../sdk/session-identity';

/**
 * These are the two tables that `loadDirectory` reads.
 */
const memo = new ReadMemo<Directory>(sdkStorage, ['profiles', 'user_company_roles']);

/** What every window loads before it shows anything. */
export const readDirectory = (): Promise<Directory> =>
  memo.readInSteps(JSON.stringify(sessionIdentity()), Date.now(), loadDirectory);

/**
 * Only the people are read in parts, with a step between them; the other two reads follow in one
 * go. Without a user, `own` is null.
 */
function* loadDirectory(): Steps<Directory> {
  const { userId } = sessionIdentity();
  return {
    people: yield* mirrorReader.inParts('profiles', (part) =>
      mirrorReader.fieldValues('profiles', PERSON_COLUMNS, { part }),
    ),
    own: userId ? mirrorReader.get('profiles', userId) : null,
    roles: mirrorReader.rows('user_company_roles'),
  };
}
