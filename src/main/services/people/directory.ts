import { type Directory, PERSON_COLUMNS, type PersonValues } from '@shared/people/person';
import { mirrorReader } from '../persistence/reader/mirror-reader';
import { ReadMemo, type Steps } from '../persistence/reader/read-memo';
import { sdkStorage } from '../persistence/sdk-storage';
import { sessionIdentity } from '../sdk/session-identity';

/** Ids are random, so these select a quarter of the people each. */
const QUARTERS = [{ lt: '4' }, { gte: '4', lt: '8' }, { gte: '8', lt: 'c' }, { gte: 'c' }] as const;

const memo = new ReadMemo<Directory>(sdkStorage, ['profiles', 'user_company_roles']);

/** What every window loads before it shows anything. */
export const readDirectory = (): Promise<Directory> =>
  memo.readInSteps(JSON.stringify(sessionIdentity()), Date.now(), loadDirectory);

function* loadDirectory(): Steps<Directory> {
  const { userId } = sessionIdentity();
  const people: PersonValues[] = [];
  for (const id of QUARTERS) {
    people.push(...mirrorReader.fieldValues('profiles', PERSON_COLUMNS, { where: { id } }));
    yield;
  }
  return {
    people,
    own: userId ? mirrorReader.get('profiles', userId) : null,
    roles: mirrorReader.rows('user_company_roles'),
  };
}
