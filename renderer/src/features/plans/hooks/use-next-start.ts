import { useClientDay } from '@/hooks/use-client-day';
import { followingStart } from '../lib/plan-list';
import { useClientWorkoutPlans } from './use-client-workout-plans';

/** The day on which a client's next programme begins until another is chosen. */
export function useNextStart(clientId: string): string {
  const day = useClientDay(clientId);
  const { plans = [] } = useClientWorkoutPlans(clientId);
  return followingStart(plans, day);
}
