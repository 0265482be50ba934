import { dayTargetFor } from '@shared/goals/day-target';
import { useClientGoals } from '@/hooks/use-client-goals';
import { useMetricFormat } from './use-metric-format';

/** What the client's newest active goal on a metric asks of a day; a second goal draws no second line. */
export function useGoalFor(clientId: string, metricKey: string | null): number | null {
  const { data = [] } = useClientGoals(metricKey === null ? '' : clientId);
  const { unit } = useMetricFormat();
  if (metricKey === null) return null;
  const targets = data
    .filter(({ status }) => status === 'active')
    .map((goal) => dayTargetFor(goal, metricKey, unit(metricKey)));
  return targets.find((target) => target !== null) ?? null;
}
