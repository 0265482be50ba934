import { create } from 'zustand';

export type PageRole = 'owner' | 'manager' | 'trainer' | 'client';

export interface Identity {
  /** Also the id of the user's profile row. */
  readonly userId: string;
  readonly companyId: string;
  readonly role?: PageRole | undefined;
}

export interface AuthState extends Partial<Identity> {
  /** The page's start-up has run to its end once; a sign-out doesn't reset it. */
  readonly initialized: boolean;
  readonly isAuthenticated: boolean;
  setAuth(identity: Identity): void;
  clearAuth(): void;
  setInitialized(initialized: boolean): void;
}

/** Who is signed in, as the main process has confirmed it to this page. */
export const useAuthStore = create<AuthState>((set) => ({
  initialized: false,
  isAuthenticated: false,
  userId: undefined,
  companyId: undefined,
  role: undefined,
  setAuth: ({ userId, companyId, role }) => set({ isAuthenticated: true, userId, companyId, role }),
  clearAuth: () =>
    set({ isAuthenticated: false, userId: undefined, companyId: undefined, role: undefined }),
  setInitialized: (initialized) => set({ initialized }),
}));

/** Who is acting, as one comparable text. */
export const actorScopeOf = ({ isAuthenticated, userId, companyId, role }: AuthState): string =>
  JSON.stringify([isAuthenticated, userId, companyId, role]);

export const currentActorScope = (): string => actorScopeOf(useAuthStore.getState());
