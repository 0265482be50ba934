import { cn } from '@/lib/cn';
import { namesakeAddresses } from '@/lib/namesakes';
import type { Id } from '@/lib/query/keys/key';
import { useLookupStore } from '@/stores/lookup-store';

/** Stands beside a name that somebody else has, too: what is written to the wrong one can't be unread. */
export function NamesakeAddress({ userId, className }: { userId: Id; className?: string }) {
  const address = useLookupStore(({ profiles }) => namesakeAddresses(profiles).get(userId ?? ''));
  return (
    address && (
      <span title={address} className={cn('truncate text-2xs text-foreground-subtle', className)}>
        {address}
      </span>
    )
  );
}
