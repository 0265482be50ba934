/*
 * Tells the coach that habits or plans still hang on a phase that has ended. If there is a phase
 * to move to, a button opens the rollover dialog; otherwise the banner explains that the bindings
 * are stranded. Both cases are worked out anew on each render from phases, habits and plans. The
 * phases under review are kept in state, so the open dialog can outlive the banner and learn that
 * the move is over.
 */
import { endedPhasesWithBindings, pendingPhaseRollover } from '@shared/habits/phase-rollover';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState, UIcon } from '@/components/ui';
import { type HabitCardVM, habitBinding } from '@/features/habits/lib/habit-records';
import type { PhaseCardVM } from '@/features/phases/lib/phase-records';
import { useClientDay } from '@/hooks/use-client-day';
import { formatCalendarDate } from '@/lib/format';
import { usePhaseBoundPlans } from '../../hooks/use-phase-rollover';
import { PhaseRolloverDialog } from './phase-rollover-dialog';

interface PhaseRolloverBannerProps {
  clientId: string;
  phases: readonly PhaseCardVM[];
  habits: readonly HabitCardVM[];
  onRolledOver: () => void;
}

/** Offers the move into the next phase. It archives habits, so it never happens unasked. */
export function PhaseRolloverBanner({
  clientId,
  phases,
  habits,
  onRolledOver,
}: PhaseRolloverBannerProps) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  const { plans, rebindPlans, isLoading, error, refetch } = usePhaseBoundPlans(clientId);
  // Habits and plans are reduced to one list of bindings, so a phase with nothing but plans left
  // on it counts too.
  const bindings = [...habits.map(habitBinding), ...plans];
  const pending = pendingPhaseRollover(phases, bindings, today);
  // Holds the pair of phases as it was when the review was opened. Were the dialog fed from the
  // pending value, it would vanish or switch phases as soon as fresh data arrived.
  const [reviewed, setReviewed] = useState<typeof pending>(null);
  const [stranded] = endedPhasesWithBindings(phases, bindings, today);
  // A pending move takes precedence over a stranded phase. With neither, this is undefined and no
  // banner is shown.
  const from = pending?.from ?? stranded?.phase;
  // Inactive habits are left out, so both the count in the banner and the rows in the dialog cover
  // active ones.
  const habitsOf = (phase: { id: string }) =>
    habits.filter((habit) => habit.phaseId === phase.id && habitBinding(habit).isActive);
  const plansOf = (phase: { id: string }) =>
    plans.filter((plan) => plan.phaseId === phase.id && plan.isActive);
  // Gives false for a count of zero, which React renders as nothing, so a phase with two habits
  // and no plans gets a single line.
  const line = (key: 'body' | 'bodyPlans' | 'strandedBody' | 'strandedPlans', count: number) =>
    count > 0 && (
      <p>
        {t(`clients.phases.rollover.${key}`, {
          count,
          phase: from?.name,
          date: formatCalendarDate(from?.endDate),
        })}
      </p>
    );
  return (
    <>
      {from && (
        <section
          aria-label={t('clients.phases.rollover.eyebrow')}
          className="flex items-start gap-3 rounded-card bg-info-surface px-4 py-3"
        >
          <UIcon name={pending ? 'refresh' : 'hourglass'} className="mt-0.5 text-info-ink" />
          <div className="min-w-0 flex-1 text-foreground-muted">
            <p className="text-2xs">{t('clients.phases.rollover.eyebrow')}</p>
            {pending && (
              <h3 className="font-medium text-foreground">
                {t('clients.phases.rollover.question', { from: from.name, to: pending.to.name })}
              </h3>
            )}
            {line(pending ? 'body' : 'strandedBody', habitsOf(from).length)}
            {line(pending ? 'bodyPlans' : 'strandedPlans', plansOf(from).length)}
            {!pending && <p>{t('clients.phases.rollover.strandedHint')}</p>}
            {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
          </div>
          {pending && (
            <Button
              variant="secondary"
              size="sm"
              disabled={isLoading || error !== null}
              onClick={() => setReviewed(pending)}
            >
              {t('clients.phases.rollover.review')}
            </Button>
          )}
        </section>
      )}
      {reviewed && (
        <PhaseRolloverDialog
          clientId={clientId}
          from={reviewed.from}
          to={reviewed.to}
          habits={habitsOf(reviewed.from)}
          plans={plansOf(reviewed.from)}
          isOver={pending?.from.id !== reviewed.from.id}
          rebindPlans={rebindPlans}
          onClose={() => setReviewed(null)}
          onDone={onRolledOver}
        />
      )}
    </>
  );
}
