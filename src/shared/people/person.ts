import type { RowFields, TableRow } from '../sdk/table-row';

export type Profile = TableRow<'profiles'>;

/** The last four are for the user's own settings. */
export const PERSON_COLUMNS = [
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
export type Person = RowFields<'profiles', 'id' | (typeof PERSON_COLUMNS)[number]>;

/** Everybody in the mirror, and who holds which role. */
export interface Directory {
  readonly people: readonly Person[];
  readonly roles: readonly TableRow<'user_company_roles'>[];
}
