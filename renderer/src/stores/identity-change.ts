import { type AuthState, useAuthStore } from './auth-store';

type IdentityField = 'isAuthenticated' | 'userId' | 'companyId' | 'role';

/** Another account or company; a new role alone isn't one. */
export const ACCOUNT: readonly IdentityField[] = ['isAuthenticated', 'userId', 'companyId'];

/** Calls back whenever one of these fields has changed; returns the unsubscribe function. */
export const onIdentityChange = (fields: readonly IdentityField[], run: () => void) =>
  useAuthStore.subscribe((now: AuthState, before: AuthState) => {
    if (fields.some((field) => now[field] !== before[field])) run();
  });
