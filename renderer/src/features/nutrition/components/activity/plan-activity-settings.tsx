/*
 * Joins a nutrition plan's allowance setting with the energy a client recorded on a chosen day.
 * The day picks the recorded energy, and the day that comes back with it picks the plan's target,
 * so the preview combines two figures of one date. Choosing a day changes local state only;
 * changes to the allowance go to the plan.
 */
import { resolveDailyTargets } from '@shared/nutrition/plan-data';
import { useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, Input, Spinner } from '@/components/ui';
import { useClientDay } from '@/hooks/use-client-day';
import { useTablePermission } from '@/hooks/use-table-permission';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { formatCalendarDate, formatNumber } from '@/lib/format';
import { isHealthConsentRequired } from '@/lib/friendly-error';
import { useUpdateNutritionPlan } from '../../hooks/use-nutrition-plans';
import { useStaffActivityEnergy } from '../../hooks/use-staff-activity-energy';
import type { NutritionPlanDetail } from '../../lib/nutrition-records';
import { ActivityAllowanceRow } from './activity-allowance-row';

export function PlanActivitySettings({
  plan,
  userId,
}: {
  plan: NutritionPlanDetail;
  userId: string;
}) {
  const { t } = useTranslation();
  const dateId = useId();
  const { today } = useClientDay(userId);
  // The permission locks the allowance but not the date, which merely selects what is shown.
  const { canEdit } = useTablePermission('nutrition_plans');
  const { updatePlan } = useUpdateNutritionPlan();
  /** Null until somebody chooses one: the energy is then that of the client's today. */
  const [chosenDay, setChosenDay] = useState<string | null>(null);
  // Null and a cleared field both become an empty day here. The input itself tells them apart:
  // null shows the day that was loaded, while a cleared field stays empty.
  const day = chosenDay ?? '';
  // A year that is still being typed reads 0002, 0020, 0202.
  const energy = useStaffActivityEnergy(userId, plan.clientContractId, isWholeDay(day) ? day : '');
  // A weekly plan has another target on every day.
  const shownDay = energy.data?.day ?? (isWholeDay(day) ? day : today);
  // The loaded day comes first, so the target changes together with the energy. Until there is
  // data, a complete chosen day counts, and after that the client's today.
  const targets = resolveDailyTargets(plan.data, shownDay, plan.startDate);
  // A target of 0 calories is passed on as null, so the preview shows the credit without a base.
  // Missing energy also becomes null, which makes the preview use its example figure.
  return (
    <section
      aria-label={t('nutrition.activityAllowance.title')}
      className="grid grid-cols-[minmax(80px,auto)_1fr] items-center gap-x-3 gap-y-1"
    >
      <span className="text-foreground-muted">{t('nutrition.activityAllowance.title')}</span>
      <ActivityAllowanceRow
        mode={plan.activityAllowanceMode}
        percent={plan.activityAllowancePercent}
        baseCalories={targets?.calories || null}
        activityEnergy={energy.data?.active_kcal ?? null}
        disabled={!canEdit}
        onSave={({ mode, percent }) =>
          updatePlan(plan.id, {
            activity_allowance_mode: mode,
            activity_allowance_percent: percent,
          })
        }
      />
      {energy.available && (
        <>
          <label htmlFor={dateId} className="text-foreground-muted">
            {t('activityEnergy.date')}
          </label>
          <div className="flex items-center gap-3 text-2xs text-foreground-muted">
            <Input
              id={dateId}
              type="date"
              value={chosenDay ?? energy.data?.day ?? ''}
              onChange={({ target }) => setChosenDay(target.value)}
              className="h-7 w-36"
            />
            <RecordedEnergy energy={energy} />
          </div>
        </>
      )}
    </section>
  );
}

function RecordedEnergy({
  energy: { data, error, refetch },
}: {
  energy: ReturnType<typeof useStaffActivityEnergy>;
}) {
  const { t } = useTranslation();
  // This has to precede the general error branch, which would otherwise report a failed load and
  // offer a retry.
  if (isHealthConsentRequired(error)) return <p>{t('activityEnergy.notShared')}</p>;
  if (error) {
    return (
      <>
        <p role="alert" className="text-danger-ink">
          {t('activityEnergy.loadFailed')}
        </p>
        <Button variant="ghost" size="sm" onClick={() => refetch()}>
          {t('common.retry')}
        </Button>
      </>
    );
  }
  // With errors handled above, missing data means that there is no answer yet.
  if (!data) return <Spinner size="sm" />;
  const date = formatCalendarDate(data.day);
  // Null means that nothing was recorded; a 0 is printed as a recorded value.
  return (
    <p className="figures">
      {data.active_kcal === null
        ? t('activityEnergy.none', { date })
        : t('activityEnergy.recorded', { date, kcal: formatNumber(data.active_kcal) })}
    </p>
  );
}
