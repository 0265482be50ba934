import { isText } from '../core/guards';
import type { RowFields } from '../sdk/table-row';

/** A list shows only the beginning of a name, but the browser lays out all that a stranger wrote. */
const ENDLESS_NAME = /^(.{100}).+/su;

const trimmed = (name: unknown) => (isText(name) ? name.trim().replace(ENDLESS_NAME, '$1') : '');

/** First and last name, as far as they are known; empty without either. */
export const joinName = (first: unknown, last: unknown): string =>
  `${trimmed(first)} ${trimmed(last)}`.trim();

/** Changes of a profile. Other readers know a person by `full_name`, so it follows both names. */
export function withFullName<Changes extends object>(changes: Changes, stored: object | null) {
  if (!('first_name' in changes || 'last_name' in changes)) return changes;
  const names: { readonly first_name?: unknown; readonly last_name?: unknown } = {
    ...stored,
    ...changes,
  };
  return { ...changes, full_name: joinName(names.first_name, names.last_name) };
}

/** First and last name, else the e-mail address. */
export const displayNameOf = (
  profile: RowFields<'profiles', 'first_name' | 'last_name' | 'email'> | undefined,
): string | undefined =>
  joinName(profile?.first_name, profile?.last_name) || profile?.email?.trim() || undefined;

type ListedClient = Readonly<Record<'firstName' | 'lastName' | 'email', string | null | undefined>>;

/** The same for a client of a list or the roster. */
export const clientNameOf = ({ firstName, lastName, email }: ListedClient): string =>
  joinName(firstName, lastName) || (email ?? '');
