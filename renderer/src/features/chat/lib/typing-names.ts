/*
 * Names the people who are typing: by profile first, then by the name that came with the typing
 * user, and last by the caller's label.
 */
import type { TypingUser } from '@/lib/chat/view-models';
import { type PersonNameSource, resolvePersonName } from '@/lib/person-name';

type Profiles = ReadonlyMap<string, PersonNameSource>;

export function typingDisplayName(
  { userId, legacyName }: TypingUser,
  profiles: Profiles,
  unknownLabel: string,
) {
  const name = resolvePersonName(userId, profiles, unknownLabel);
  // Getting the label back means no profile name; a legacy name of only spaces trims to '' and
  // gives the label too.
  return name === unknownLabel ? legacyName?.trim() || unknownLabel : name;
}

export const typingDisplayNames = (
  users: readonly TypingUser[],
  profiles: Profiles,
  unknownLabel: string,
) => users.map((user) => typingDisplayName(user, profiles, unknownLabel));
