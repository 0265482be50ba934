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
  const [reviewedId, setReviewedId] = useState<string>();
  const bindings = [...habits.map(habitBinding), ...plans];
  const pending = pendingPhaseRollover(phases, bindings, today);
  const [stranded] = endedPhasesWithBindings(phases, bindings, today);
  const from = pending?.from ?? stranded?.phase;
  if (!from) return null;

  const boundHabits = habits.filter(
    (habit) => habit.phaseId === from.id && habitBinding(habit).isActive,
  );
  const boundPlans = plans.filter((plan) => plan.phaseId === from.id && plan.isActive);
  const line = (key: 'body' | 'bodyPlans' | 'strandedBody' | 'strandedPlans', count: number) =>
    count > 0 && (
      <p>
        {t(`clients.phases.rollover.${key}`, {
          count,
          phase: from.name,
          date: formatCalendarDate(from.endDate),
        })}
      </p>
    );
  return (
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
        {line(pending ? 'body' : 'strandedBody', boundHabits.length)}
        {line(pending ? 'bodyPlans' : 'strandedPlans', boundPlans.length)}
        {!pending && <p>{t('clients.phases.rollover.strandedHint')}</p>}
        {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      </div>
      {pending && (
        <Button
          variant="secondary"
          size="sm"
          disabled={isLoading || error !== null}
          onClick={() => setReviewedId(from.id)}
        >
          {t('clients.phases.rollover.review')}
        </Button>
      )}
      {pending && reviewedId === from.id && (
        <PhaseRolloverDialog
          clientId={clientId}
          from={from}
          to={pending.to}
          habits={boundHabits}
          plans={boundPlans}
          rebindPlans={rebindPlans}
          onClose={() => setReviewedId(undefined)}
          onDone={onRolledOver}
        />
      )}
    </section>
  );
}
