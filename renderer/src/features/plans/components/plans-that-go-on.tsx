import { useTranslation } from 'react-i18next';
import { useClientDay } from '@/hooks/use-client-day';
import { nameList } from '@/lib/name-list';
import { useClientWorkoutPlans } from '../hooks/use-client-workout-plans';
import { datedPlan, planListStatus } from '../lib/plan-list';

interface PlansThatGoOnProps {
  clientId: string;
  /** The first day of the new plan. */
  from: string;
}

/** A nutrition plan replaces the one before it; a workout plan doesn't, and its client gets both. */
export function PlansThatGoOn({ clientId, from }: PlansThatGoOnProps) {
  const { t } = useTranslation();
  const { timezone } = useClientDay(clientId);
  const running = useClientWorkoutPlans(clientId).plans?.filter(
    (plan) => plan.isSeen && planListStatus(datedPlan(plan, timezone), from) === 'current',
  );
  return (
    Boolean(running?.length) && (
      <p className="text-foreground-muted">
        {t('clients.planList.goesOn', { names: nameList(t, running ?? []) })}
      </p>
    )
  );
}
