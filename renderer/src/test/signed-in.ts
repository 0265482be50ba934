import { afterEach, beforeEach } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';

export const ACCOUNT = { userId: 'trainer-1', companyId: 'company-1', role: 'trainer' } as const;

/** Every test of the file begins with this account signed in. */
export function signedIn(): void {
  beforeEach(() => useAuthStore.getState().setAuth(ACCOUNT));
  afterEach(() => useAuthStore.getState().clearAuth());
}
