/*
 * Turns the progress events of the bridge into the state of one client's or one portfolio's
 * computation. Each event is reduced to a subject and shown only if that equals the subject of the
 * scope and the account is unchanged. A last step starts a timer that clears the state, and a
 * newer event stops that timer.
 */
import type { AnalyticsProgress } from '@shared/bridge/members/analytics';
import { useCallback, useEffect, useState } from 'react';
import { currentActorScope, useActorScope } from '@/hooks/use-actor-scope';
import { ipc } from '@/lib/ipc';
import type { Id } from '@/lib/query/keys/key';
import { useAuthStore } from '@/stores/auth-store';

export type AnalyticsProgressScope =
  | { readonly kind: 'client'; readonly clientId: Id }
  | { readonly kind: 'portfolio'; readonly trainerId: Id; readonly companyId: Id };

const LINGER_MS = 800;

/** Events name no request, so the ids that they carry are all there is to match. */
function subjectOf(ids: { clientId?: Id; trainerId?: Id; companyId?: Id }): string | null {
  const { clientId, trainerId, companyId } = ids;
  // A client together with a trainer is ambiguous and gives null, which matches no scope.
  if (clientId) return trainerId ? null : `client/${clientId}`;
  return trainerId && companyId ? `portfolio/${trainerId}/${companyId}` : null;
}

const isTerminal = ({ percent, stage }: AnalyticsProgress): boolean =>
  percent >= 100 || /^(completed?|done|failed|error)$/i.test(stage);

/** The latest progress of one computation. Its last step stays for a moment. */
export function useAnalyticsProgress(scope: AnalyticsProgressScope) {
  const identity = useActorScope();
  const subject = subjectOf(scope);
  const [latest, setLatest] = useState<{ owner: string; progress: AnalyticsProgress } | null>(null);
  const owner = identity + subject;
  const clearProgress = useCallback(() => setLatest(null), []);

  useEffect(() => {
    if (!subject || !useAuthStore.getState().isAuthenticated) return;
    let linger: ReturnType<typeof setTimeout> | undefined;
    const unsubscribe = ipc.analytics.onProgress((progress) => {
      if (currentActorScope() !== identity || subjectOf(progress) !== subject) return;
      // Without this, the clear of a finished run would remove the first steps of the next one, if
      // that starts within 800 ms.
      clearTimeout(linger);
      setLatest({ owner, progress });
      if (isTerminal(progress)) linger = setTimeout(clearProgress, LINGER_MS);
    });
    return () => {
      unsubscribe();
      clearTimeout(linger);
      clearProgress();
    };
  }, [identity, subject, owner, clearProgress]);

  // After a change of scope the old state survives until the effect has cleaned up; comparing the
  // owner hides it in that render.
  return { progress: latest?.owner === owner ? latest.progress : null, clearProgress };
}
