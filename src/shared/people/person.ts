import type { FieldValues, RowFields, TableRow } from '../sdk/table-row';

export type Profile = TableRow<'profiles'>;

/** The last four are for the user's own settings. */
export const PERSON_COLUMNS = [
  'id',
  'first_name',
  'last_name',
  'email',
  'avatar_url',
  'account_type',
  'gender',
  'timezone',
  'updated_at',
  'phone',
  'bio',
  'unit_system',
  'show_unverified_foods',
] as const satisfies readonly (keyof Profile)[];

/** What each window keeps of everybody, so that no screen waits for a name. */
export type Person = RowFields<'profiles', (typeof PERSON_COLUMNS)[number]>;

/** A person on the way to a window: a large company has thousands, and every window loads them. */
export type PersonValues = FieldValues<'profiles', typeof PERSON_COLUMNS>;

export function personOf(values: PersonValues): Person {
  const [id, first_name, last_name, email, avatar_url, account_type, gender, ...others] = values;
  const [timezone, updated_at, phone, bio, unit_system, show_unverified_foods] = others;
  const person = { id, first_name, last_name, email, avatar_url, account_type, gender };
  return { ...person, timezone, updated_at, phone, bio, unit_system, show_unverified_foods };
}

/** Everybody in the mirror, and who holds which role. */
export interface Directory {
  readonly people: readonly PersonValues[];
  readonly roles: readonly TableRow<'user_company_roles'>[];
}
