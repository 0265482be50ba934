import { type Directory, PERSON_COLUMNS } from '@shared/people/person';
import { mirrorReader } from '../persistence/reader/mirror-reader';

/** What every window loads before it shows anything. */
export async function readDirectory(): Promise<Directory> {
  const roles = await mirrorReader.collect('user_company_roles');
  return { people: mirrorReader.fields('profiles', PERSON_COLUMNS), roles };
}
