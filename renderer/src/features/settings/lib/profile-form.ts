/*
 * Turns a person into the texts of an edit form and judges one of those texts at a time. Absent
 * properties become empty strings, and profileProblem trims a value before it answers with a text
 * key, or with null if it has no objection.
 */
import type { Person } from '@shared/people/person';
import { isEmailAddress } from '@/lib/email-address';

export const profileFormOf = (profile: Person) => ({
  first_name: profile.first_name ?? '',
  last_name: profile.last_name ?? '',
  email: profile.email ?? '',
  phone: profile.phone ?? '',
  bio: profile.bio ?? '',
});

export type ProfileField = keyof ReturnType<typeof profileFormOf>;

/**
 * An optional plus, then 5 to 25 characters: "+49 30 123" passes with nine after the plus, "1234"
 * fails with four.
 */
const PHONE = /^\+?[\d\s()./-]{5,25}$/;

/** The text key of what is wrong with a field's value. */
export function profileProblem(field: string, value: string) {
  const text = value.trim();
  if (field === 'first_name' && text === '') return 'settings.profile.nameRequired';
  if (field === 'email' && !isEmailAddress(text)) return 'settings.profile.emailInvalid';
  if (field === 'phone' && text !== '' && !PHONE.test(text)) return 'settings.profile.phoneInvalid';
  return null;
}
