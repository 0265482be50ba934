import { joinName } from '@shared/people/display-name';

/** A person is shown by name: never by an id, and never as a blank. */

export interface PersonNameSource {
  readonly first_name?: string | null | undefined;
  readonly last_name?: string | null | undefined;
  readonly email?: string | null | undefined;
}

export interface PersonLabel {
  readonly label: string;
  /** The id of a person without a name, so that two of them can be told apart. */
  readonly title?: string;
}

type Id = string | null | undefined;
type Profiles = ReadonlyMap<string, PersonNameSource>;

/** The full name, else the part of the address before the at sign; empty when there is neither. */
export function personNameOf(profile: PersonNameSource | undefined): string {
  return (
    joinName(profile?.first_name, profile?.last_name) ||
    (profile?.email?.split('@', 1)[0]?.trim() ?? '')
  );
}

export function personLabelFromName(
  name: string | null | undefined,
  id: Id,
  unknownLabel: string,
): PersonLabel {
  if (name?.trim()) return { label: name.trim() };
  return { label: unknownLabel.trim() || '—', ...(id && { title: id }) };
}

export const personLabelWithId = (id: Id, profiles: Profiles, unknownLabel: string): PersonLabel =>
  personLabelFromName(personNameOf(profiles.get(id ?? '')), id, unknownLabel);

export const resolvePersonName = (id: Id, profiles: Profiles, unknownLabel: string): string =>
  personLabelWithId(id, profiles, unknownLabel).label;
