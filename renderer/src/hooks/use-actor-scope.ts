import { type AuthState, useAuthStore } from '@/stores/auth-store';

const scopeOf = ({ isAuthenticated, userId, companyId, role }: AuthState): string =>
  JSON.stringify([isAuthenticated, userId, companyId, role]);

/** Who is acting, as one comparable text. Check it against `currentActorScope` after a wait. */
export const useActorScope = (): string => useAuthStore(scopeOf);

export const currentActorScope = (): string => scopeOf(useAuthStore.getState());
