import { displayNameOf } from '@shared/people/display-name';
import { cn } from '@/lib/cn';
import { namesakeAddresses } from '@/lib/namesakes';
import type { Id } from '@/lib/query/keys/key';
import { type LookupState, useLookupStore } from '@/stores/lookup-store';

type Profiles = LookupState['profiles'];

/** Every row of a list asks, and a company has thousands of people. */
const known = new WeakMap<Profiles, ReadonlyMap<string, string>>();

function addressesIn(profiles: Profiles): ReadonlyMap<string, string> {
  const earlier = known.get(profiles);
  if (earlier) return earlier;
  const people = [...profiles.values()];
  const addresses = namesakeAddresses(
    people.map((person) => ({ id: person.id, name: displayNameOf(person), email: person.email })),
  );
  known.set(profiles, addresses);
  return addresses;
}

/** Stands beside a name that somebody else has, too: what is written to the wrong one can't be unread. */
export function NamesakeAddress({ userId, className }: { userId: Id; className?: string }) {
  const address = useLookupStore(({ profiles }) => addressesIn(profiles).get(userId ?? ''));
  return (
    address && (
      <span title={address} className={cn('truncate text-2xs text-foreground-subtle', className)}>
        {address}
      </span>
    )
  );
}
