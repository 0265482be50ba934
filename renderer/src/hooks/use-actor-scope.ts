import { actorScopeOf, useAuthStore } from '@/stores/auth-store';

export { currentActorScope } from '@/stores/auth-store';

/** Who is acting, as one comparable text. Check it against `currentActorScope` after a wait. */
export const useActorScope = (): string => useAuthStore(actorScopeOf);
