import { useEffect } from 'react';
import { trackUsage } from '@/lib/usage/reporting';

/** Reports each session shown; the id itself is never sent. */
export function useTrainerSessionViewed(sessionId: string | undefined): void {
  useEffect(() => {
    if (sessionId) trackUsage('trainer_session_viewed');
  }, [sessionId]);
}
