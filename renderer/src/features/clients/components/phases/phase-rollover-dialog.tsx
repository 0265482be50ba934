/*
 * Lets the coach choose which habits and plans move into the next phase, then carries out the
 * move. One map of switches, keyed by id, serves both lists and feeds the counts of what will be
 * archived or unbound. Confirming rolls the habits over, rebinds the plans, and then reports
 * success and closes. While it runs, the switches are disabled and the dialog can't be dismissed.
 */
import type { RolloverPhase } from '@shared/habits/phase-rollover';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DialogButtons } from '@/components/dialog-buttons';
import { Dialog, Switch } from '@/components/ui';
import { habitDisplayName } from '@/features/habits/lib/habit-labels';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { useAction } from '@/hooks/use-action';
import { finishBeforeClosing } from '@/lib/editors/finish-before-closing';
import { showSuccessToast } from '@/lib/feedback';
import { useRolloverHabits } from '../../hooks/use-phase-rollover';
import {
  archivedHabitCount,
  type CarryState,
  carriedHabitIds,
  carries,
  type PhaseBoundPlan,
  type PlanRebindTarget,
  planRebindTargets,
  unboundPlanCount,
} from '../../lib/rollover-decisions';

interface PhaseRolloverDialogProps {
  clientId: string;
  from: RolloverPhase;
  to: RolloverPhase;
  habits: readonly HabitCardVM[];
  plans: readonly PhaseBoundPlan[];
  /** A colleague has made the move meanwhile. */
  isOver: boolean;
  /**
   * Called after the habits have been rolled over, and awaited before success is reported.
   */
  rebindPlans: (targets: readonly PlanRebindTarget[]) => Promise<void>;
  onClose: () => void;
  onDone: () => void;
}

export function PhaseRolloverDialog({
  clientId,
  from,
  to,
  habits,
  plans,
  isOver,
  rebindPlans,
  onClose,
  onDone,
}: PhaseRolloverDialogProps) {
  const { t } = useTranslation();
  // Starts empty and gains an entry when a switch is flipped. An id without an entry gets its
  // answer from carries, so rows that arrive while the dialog is open need no setup here.
  const [state, setState] = useState<CarryState>({});
  const { rolloverHabits } = useRolloverHabits();
  const { run, isBusy } = useAction();

  // The steps run in sequence, and a rejection in either write skips the toast and both callbacks.
  // The dialog then stays open with the choices intact. The success toast therefore means that
  // both writes went through.
  async function confirm(): Promise<void> {
    // Habits first: when the server refuses, nothing has changed.
    if (habits.length > 0)
      await rolloverHabits(clientId, from.id, to.id, carriedHabitIds(habits, state));
    // Runs even when there are no habits, since a phase may have nothing but plans bound to it.
    // The targets come from the same switches and the id of the next phase.
    await rebindPlans(planRebindTargets(plans, state, to.id));
    showSuccessToast(t('clients.phases.rollover.done', { to: to.name }));
    onClose();
    onDone();
  }

  // Builds one section of switches with the consequence of leaving some off beneath it. An empty
  // list gives false, so its heading and consequence disappear too.
  const list = (
    title: string,
    rows: readonly { id: string; name: string }[],
    consequence: string,
  ) =>
    rows.length > 0 && (
      <section className="mb-4 last:mb-0">
        <h3 className="font-semibold">{title}</h3>
        {rows.map(({ id, name }) => (
          <div
            key={id}
            className="flex h-9 items-center justify-between gap-4 border-hairline border-b"
          >
            <span className="truncate">{name}</span>
            <Switch
              aria-label={name}
              checked={carries(state, id)}
              disabled={isBusy}
              onCheckedChange={(on) => setState({ ...state, [id]: on })}
            />
          </div>
        ))}
        <p className="pt-2 text-2xs text-foreground-muted">{consequence}</p>
      </section>
    );

  // The notice that the move is over is held back while busy, because this dialog's own rollover
  // can bring about that state before the plans are done.
  return (
    <Dialog
      open
      dismissable={!isBusy}
      onClose={onClose}
      title={t('clients.phases.rollover.question', { from: from.name, to: to.name })}
      description={t('clients.phases.rollover.dialogHint')}
      footer={
        <DialogButtons
          label={t('clients.phases.rollover.confirm')}
          isBusy={isBusy}
          disabled={isOver}
          error={isOver && !isBusy ? t('clients.phases.rollover.isOver') : undefined}
          onCancel={onClose}
          onConfirm={() => run(() => finishBeforeClosing(confirm()))}
        />
      }
    >
      {list(
        t('nav.habits'),
        habits.map((habit) => ({ id: habit.id, name: habitDisplayName(t, habit) })),
        t('clients.phases.rollover.willArchive', { count: archivedHabitCount(habits, state) }),
      )}
      {list(
        t('clients.phases.rollover.plans'),
        plans.map(({ id, kind, name }) => ({
          id,
          name: [t(`clients.phases.rollover.kind.${kind}`), name].filter(Boolean).join(' · '),
        })),
        t('clients.phases.rollover.willUnbind', { count: unboundPlanCount(plans, state) }),
      )}
    </Dialog>
  );
}
