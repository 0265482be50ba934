/*
 * Keeps how far a coach has come in the tour and passes on requests to open it. Progress is stored
 * under a key for each scope, which combines user, company and role; requests live only in the
 * store. The launcher calls open, then the component in the shell consumes the request and reads
 * the progress.
 */
import { asRecord, isWhole } from '@shared/core/guards';
import { canCoach } from '@shared/people/coaching-roles';
import { create } from 'zustand';
import { writePreference } from '@/lib/preferences';
import { type AuthState, useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, onIdentityChange } from '@/stores/identity-change';
import { LAST_STEP } from './tour-steps';

export interface TourPosition {
  readonly step: number;
  readonly clientId: string | null;
}

export interface TourProgress extends TourPosition {
  readonly status: 'paused' | 'complete';
}

/** Whose tour it is; null for anybody who doesn't coach. */
export const coachTourScope = (
  { isAuthenticated, userId, companyId, role }: AuthState = useAuthStore.getState(),
): string | null =>
  isAuthenticated && userId && companyId && canCoach(role)
    ? JSON.stringify([userId, companyId, role])
    : null;

const storageKey = (scope: string) => `quorvandel-coach-tour-v1:${scope}`;

function parseProgress(stored: string): TourProgress | null {
  // A wrong version, a step outside 0 to LAST_STEP or an unknown status rejects the whole entry,
  // but a clientId that isn't a string only becomes null.
  const { version, step, clientId, status } = asRecord(JSON.parse(stored));
  if (
    version !== 1 ||
    !isWhole(step, 0, LAST_STEP) ||
    (status !== 'paused' && status !== 'complete')
  )
    return null;
  return { step, status, clientId: typeof clientId === 'string' ? clientId : null };
}

/**
 * error tells an unusable entry from an absent one: nothing stored gives null without an error,
 * while malformed JSON or a failing localStorage ends in the catch.
 */
export function readProgress(scope: string): { progress: TourProgress | null; error: boolean } {
  try {
    const stored = localStorage.getItem(storageKey(scope));
    const progress = stored === null ? null : parseProgress(stored);
    return { progress, error: stored !== null && !progress };
  } catch {
    return { progress: null, error: true };
  }
}

export function writeProgress(scope: string, progress: TourProgress): void {
  writePreference(storageKey(scope), JSON.stringify({ version: 1, ...progress }));
  // Comes after the write, because the launcher reads the storage again when the revision changes.
  useCoachTourRequestStore.getState().progressChanged();
}

interface TourRequestState {
  readonly request: {
    readonly scope: string;
    readonly id: string;
    readonly restart: boolean;
  } | null;
  readonly progressRevision: number;
  open(restart?: boolean): void;
  consume(id: string): void;
  progressChanged(): void;
}

/** Not persisted: a request must never reopen the tour after the next sign-in. */
export const useCoachTourRequestStore = create<TourRequestState>((set, get) => ({
  request: null,
  progressRevision: 0,
  open(restart = false) {
    const scope = coachTourScope();
    // The new id also becomes the key of the running tour, so a second request starts it afresh.
    if (scope) set({ request: { scope, id: crypto.randomUUID(), restart } });
  },
  consume(id) {
    // The id check keeps a late call from removing a newer request.
    if (get().request?.id === id) set({ request: null });
  },
  progressChanged: () => set({ progressRevision: get().progressRevision + 1 }),
}));

onIdentityChange([...ACCOUNT, 'role'], () => useCoachTourRequestStore.setState({ request: null }));
