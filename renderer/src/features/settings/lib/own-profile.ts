import type { ExpectedIdentity } from '@shared/bridge/members/session';
import type { Person } from '@shared/people/person';
import { ipc, unwrap } from '@/lib/ipc';
import { useAuthStore } from '@/stores/auth-store';
import { useLookupStore } from '@/stores/lookup-store';

export interface ProfileOperation {
  readonly identity: ExpectedIdentity;
  /** False once another user or company is signed in. */
  isCurrent(): boolean;
}

export function beginProfileOperation(): ProfileOperation | undefined {
  const { userId, companyId } = useAuthStore.getState();
  if (!userId) return undefined;
  return {
    identity: { userId, companyId: companyId ?? null },
    isCurrent() {
      const now = useAuthStore.getState();
      return now.userId === userId && now.companyId === companyId;
    },
  };
}

/** For mutations: they run one after the other, so that the last choice stays. */
export const OWN_PROFILE_WRITES = { id: 'own-profile' };

/** Writes to the server, and shows the result everywhere without waiting for the next sync. */
export async function saveOwnProfile(
  changes: Partial<Person>,
  operation = beginProfileOperation(),
): Promise<void> {
  if (!operation) throw new Error('Authentication required');
  const row = unwrap(await ipc.clients.updateOwnProfile(changes, operation.identity));
  if (row.id !== operation.identity.userId)
    throw new Error("The server returned another user's profile");
  if (operation.isCurrent()) useLookupStore.getState().updateProfile(row);
}
