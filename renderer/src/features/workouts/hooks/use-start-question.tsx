/*
 * Lets a caller await the user's answer as if it were a function call. admits() looks for fixed
 * workout dates that a later start would cut off, and if there are some, it puts a question into
 * state and waits for the dialog to settle it. The caller has to render the returned dialog, or
 * the answer never comes.
 */
import { addDays } from '@shared/days/civil-day';
import { parseSpecificDates } from '@shared/supplements/schedule';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui/confirm-dialog';
import { childrenOf } from '@/features/plans/components/plan-summary';
import { readCompleteRows } from '@/hooks/use-complete-plan-rows';
import { formatCalendarDate } from '@/lib/format';
import { describeFixedDates } from '@/lib/rrule/rrule-utils';

/** Asks before a plan begins so late that workouts on fixed dates no longer take place. */
export function useStartQuestion(planId: string, firstDay: string | null) {
  const { t } = useTranslation();
  const [question, ask] = useState<{ dates: string; day: string; answer(yes: boolean): void }>();

  async function admits(day: string): Promise<boolean> {
    const query = childrenOf('workout_plan_id', planId, 'id');
    const { items } = await readCompleteRows('workouts', query);
    const all = items.flatMap(({ specific_dates }) => [...parseSpecificDates(specific_dates)]);
    // The range ends the day before the new start, because a workout on the start day itself still
    // takes place. For a start on the 10th it ends with the 9th.
    const dates = describeFixedDates(all.sort(), firstDay, addDays(day, -1));
    if (!dates) return true;
    // The promise's own resolve function is stored with the question, so the dialog's buttons end
    // this wait with true or false.
    const isMeant = await new Promise<boolean>((answer) => ask({ dates, day, answer }));
    ask(undefined);
    return isMeant;
  }

  const dialog = question && (
    <ConfirmDialog
      open
      variant="primary"
      title={t('workouts.plans.startLater', { day: formatCalendarDate(question.day) })}
      message={t('workouts.plans.startLaterMessage', question)}
      confirmLabel={t('common.save')}
      onConfirm={() => question.answer(true)}
      onCancel={() => question.answer(false)}
    />
  );
  return { admits, dialog };
}
