import { groupBy } from '@shared/core/group-by';
import { displayNameOf } from '@shared/people/display-name';
import type { LookupState } from '@/stores/lookup-store';

type Profiles = LookupState['profiles'];

/** Every row of a list asks, and a company has thousands of people. */
const known = new WeakMap<Profiles, ReadonlyMap<string, string>>();

/** The addresses, by id, of those whom their names alone don't tell apart. */
export function namesakeAddresses(profiles: Profiles): ReadonlyMap<string, string> {
  const earlier = known.get(profiles);
  if (earlier) return earlier;
  const byName = groupBy(profiles.values(), (person) => displayNameOf(person)?.toLowerCase());
  const namesakes = [...byName.values()].filter(({ length }) => length > 1).flat();
  const addresses = new Map(namesakes.flatMap(({ id, email }) => (email ? [[id, email]] : [])));
  known.set(profiles, addresses);
  return addresses;
}
