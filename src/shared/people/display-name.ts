import type { RowFields } from '../sdk/table-row';

/** First and last name, else the e-mail address. */
export function displayNameOf(
  profile: RowFields<'profiles', 'first_name' | 'last_name' | 'email'> | undefined,
): string | undefined {
  const names = [profile?.first_name, profile?.last_name].map((name) => name?.trim());
  return names.filter(Boolean).join(' ') || profile?.email?.trim() || undefined;
}
