/*
 * Shows a client's archived habits in a section that starts folded, with a button on each to
 * restore it. The parent supplies the list and this code doesn't remove restored habits from it,
 * so a row goes away when the parent passes a list without it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { useUnarchiveHabit } from '@/features/habits/hooks/use-habit-writes';
import { habitDisplayName } from '@/features/habits/lib/habit-labels';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { useAction } from '@/hooks/use-action';
import { showSuccessToast } from '@/lib/feedback';

export function ArchivedHabits({ habits }: { habits: readonly HabitCardVM[] }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  // Has to stay below the hooks, which must run on every render.
  if (habits.length === 0) return null;
  return (
    <div>
      <Button
        variant="ghost"
        size="sm"
        className="-ml-2"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <UIcon name={isOpen ? 'chevron-down' : 'chevron-right'} size={14} />
        {t('clients.habits.archivedSection', { count: habits.length })}
      </Button>
      <ul>{isOpen && habits.map((habit) => <ArchivedHabit key={habit.id} habit={habit} />)}</ul>
    </div>
  );
}

/**
 * Each row has its own useAction, so restoring one habit disables that row's button and leaves the
 * others usable.
 */
function ArchivedHabit({ habit }: { habit: HabitCardVM }) {
  const { t } = useTranslation();
  const { unarchiveHabit } = useUnarchiveHabit();
  const { run, isBusy } = useAction();
  // The success toast waits for the write to resolve. A rejection skips it and passes to run
  // through the returned promise.
  const restore = () =>
    unarchiveHabit(habit.id).then(() => showSuccessToast(t('clients.habits.unarchived')));
  return (
    <li className="flex h-8 items-center justify-between gap-2 text-foreground-muted">
      <span className="truncate">{habitDisplayName(t, habit)}</span>
      <Button variant="ghost" size="sm" disabled={isBusy} onClick={() => run(restore)}>
        <UIcon name="rotate" size={14} />
        {t('clients.habits.unarchive')}
      </Button>
    </li>
  );
}
