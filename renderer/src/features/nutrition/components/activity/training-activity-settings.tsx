/*
 * Offers the active nutrition plan's activity settings behind a disclosure row. The inner
 * component mounts only while the row is open, so the plans are not requested through it before
 * then, and closing it discards a chosen day.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorState, Spinner } from '@/components/ui';
import { EmptyNote } from '@/components/ui/empty-note';
import { useClientNutritionPlansToday } from '../../hooks/use-nutrition-plans';
import { RowAction } from '../row-action';
import { PlanActivitySettings } from './plan-activity-settings';

/** The activity settings of the active nutrition plan, within reach of a workout plan. */
export function TrainingActivitySettings({ userId }: { userId: string }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  return (
    <div className="flex flex-col gap-1">
      <RowAction
        icon={isOpen ? 'chevron-down' : 'chevron-right'}
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="-ml-2 self-start"
      >
        {t('activityEnergy.planLink')}
      </RowAction>
      {isOpen && <ActivePlanSettings userId={userId} />}
    </div>
  );
}

function ActivePlanSettings({ userId }: { userId: string }) {
  const { t } = useTranslation();
  const { plans, isLoading, error, refetch } = useClientNutritionPlansToday(userId);
  // If several plans are active, the first in the list is used.
  const plan = plans?.find(({ isActive }) => isActive);
  // A plan at hand wins over an error, so a failed refetch doesn't take the settings away. The key
  // remounts them for another plan, so no chosen day or typed percentage carries over.
  if (plan) return <PlanActivitySettings key={plan.id} plan={plan} userId={userId} />;
  if (error) return <ErrorState variant="compact" error={error} onRetry={refetch} />;
  return isLoading ? <Spinner size="sm" /> : <EmptyNote>{t('activityEnergy.noPlan')}</EmptyNote>;
}
