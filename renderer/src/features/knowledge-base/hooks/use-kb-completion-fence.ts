import { useLayoutEffect, useRef, useState } from 'react';
import { useAuthStore } from '@/stores/auth-store';

/** Unlike the actor's scope it ignores the role, whose change must not lock a draft. */
export const kbActorKey = (
  { isAuthenticated, userId, companyId } = useAuthStore.getState(),
): string => JSON.stringify([isAuthenticated, userId, companyId]);

/** Returns a check for after a wait: whether component, key and account are still the same. */
export function useKBCompletionFence(key: string): () => boolean {
  const [owner] = useState(() => kbActorKey());
  const current = useRef<string>(undefined);
  useLayoutEffect(() => {
    current.current = key;
    return () => {
      current.current = undefined;
    };
  }, [key]);
  return () => current.current === key && kbActorKey() === owner;
}
