import type { FieldValues, RowFields, TableRow } from '../sdk/table-row';

export type Profile = TableRow<'profiles'>;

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
] as const satisfies readonly (keyof Profile)[];

/** For the user's own settings. A window has them of the user, and of others only by chance. */
type OwnColumn = 'phone' | 'bio' | 'unit_system' | 'show_unverified_foods';

/** What each window keeps of everybody, so that no screen waits for a name. */
export type Person = RowFields<'profiles', (typeof PERSON_COLUMNS)[number] | OwnColumn>;

/** A person on the way to a window: a large company has thousands, and every window loads them. */
export type PersonValues = FieldValues<'profiles', typeof PERSON_COLUMNS>;

export function personOf(values: PersonValues): Person {
  const [id, first_name, last_name, email, avatar_url, account_type, ...others] = values;
  const [gender, timezone, updated_at] = others;
  const name = { first_name, last_name, email };
  return { id, ...name, avatar_url, account_type, gender, timezone, updated_at };
}

/** Everybody in the mirror, and who holds which role. */
export interface Directory {
  readonly people: readonly PersonValues[];
  /** The user's whole profile. */
  readonly own: Profile | null;
  readonly roles: readonly TableRow<'user_company_roles'>[];
}
