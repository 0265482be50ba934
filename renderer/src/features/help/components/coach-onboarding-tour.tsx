/*
 * Turns a request in the store into one running tour for the signed-in coach. An effect takes the
 * request out of the store, picks the starting position and mounts RunningTour, which stays until
 * it calls onClose.
 */
import { useEffect, useState } from 'react';
import { useAuthStore } from '@/stores/auth-store';
import {
  coachTourScope,
  readProgress,
  type TourPosition,
  useCoachTourRequestStore,
} from '../lib/tour-progress';
import { RunningTour } from './running-tour';

const START: TourPosition = { step: 0, clientId: null };

/** Waits in the shell for a request from the help page. */
export function CoachOnboardingTour() {
  const scope = useAuthStore(coachTourScope);
  // Another user, company or role yields another scope, and the key then discards a running tour.
  return scope && <ScopedTour key={scope} scope={scope} />;
}

function ScopedTour({ scope }: { scope: string }) {
  const request = useCoachTourRequestStore((state) => state.request);
  const [run, setRun] = useState<{ id: string; from: TourPosition }>();
  // Consuming sets the request to null, so the effect runs once more and stops at the scope check.
  // Completed progress starts at step 0, like a restart.
  useEffect(() => {
    if (request?.scope !== scope) return;
    useCoachTourRequestStore.getState().consume(request.id);
    const { progress } = readProgress(scope);
    setRun({
      id: request.id,
      from: !request.restart && progress?.status === 'paused' ? progress : START,
    });
  }, [request, scope]);
  return (
    run && (
      <RunningTour key={run.id} scope={scope} from={run.from} onClose={() => setRun(undefined)} />
    )
  );
}
