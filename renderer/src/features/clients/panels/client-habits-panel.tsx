/*
 * Shows a client's habits: a form or button for assigning new ones, a card for each unarchived
 * one, and the archived ones in a list at the end. Habits, phases and the calendar come from
 * hooks, while the panel itself holds whether the assign form is open and which habits are being
 * edited. Each card reports through onEdit when its editing starts or stops, and that record
 * decides which cards stay on screen after their habit has left the loaded list.
 */
import { hasEnded } from '@shared/days/day-term';
import { onClientCalendar } from '@shared/habits/habit-days';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button, EmptyState, ErrorState, UIcon } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PanelProps } from '@/features/contribution';
import { useHabitCalendar } from '@/features/habits/hooks/use-habit-calendar';
import { useHabitsForUser } from '@/features/habits/hooks/use-habits';
import type { HabitCardVM } from '@/features/habits/lib/habit-records';
import { usePhasesForUser } from '@/features/phases/hooks/use-phases';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { ArchivedHabits } from '../components/habits/archived-habits';
import { HabitCard } from '../components/habits/habit-card';
import { HabitPrescription } from '../components/habits/habit-prescription';
import { PhaseRolloverBanner } from '../components/phases/phase-rollover-banner';

export function ClientHabitsPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { habits, isLoading, error, refetch } = useHabitsForUser(clientId);
  const { phases } = usePhasesForUser(clientId);
  const contractId = useWorkspaceContract(clientId).contract?.id ?? null;
  const [isPrescribing, setPrescribing] = useState(false);
  // A setup request opens the assign form when its action is 'create'; any other action leaves the
  // panel as it is.
  useOncePerRequest(
    useClientSetupIntent('habits', clientId, contractId),
    ({ action }) => action === 'create' && setPrescribing(true),
  );

  const { today } = useClientDay(clientId);
  const { calendar } = useHabitCalendar(clientId);
  // Holds whole habits rather than ids, because a card still needs data to render once the loaded
  // list has dropped its habit. The state can outlast a change of clientId, hence the userId check
  // below. onEdit removes an entry with the same id before adding one, so no habit is in here
  // twice.
  const [edited, setEdited] = useState<readonly HabitCardVM[]>([]);
  const current = habits.filter(({ archivedAt }) => !archivedAt);
  // What is typed outlives a habit that a colleague removes meanwhile.
  const gone = edited.filter(
    ({ id, userId }) => userId === clientId && !current.some((habit) => habit.id === id),
  );
  // The sort is stable and counts false as 0 and true as 1, so ended habits sink to the end and
  // the rest keep their order: isOver values of true, false, false put the second and third habit
  // before the first.
  const live = [...current, ...gone]
    .map((habit) => {
      // The end is judged by the term on the client's calendar and the client's own day. A card
      // that is over shows the last day of that term, a running one its stored endDate.
      const { term } = onClientCalendar(habit, calendar);
      return { habit, isOver: hasEnded(term, today), lastDay: term?.to };
    })
    .sort((a, b) => Number(a.isOver) - Number(b.isOver));
  // The empty text depends on the full list: with two archived habits and no current one it is
  // 'noneCurrent', with no habits at all 'empty'. It is held back while loading, after an error
  // and while the assign form is open.
  return (
    <div className="flex max-w-160 flex-col gap-3">
      <PhaseRolloverBanner
        clientId={clientId}
        phases={phases}
        habits={habits}
        onRolledOver={refetch}
      />
      {isPrescribing ? (
        <HabitPrescription
          clientId={clientId}
          contractId={contractId}
          onClose={() => setPrescribing(false)}
        />
      ) : (
        <Button
          variant="secondary"
          size="sm"
          className="self-end"
          onClick={() => setPrescribing(true)}
        >
          <UIcon name="plus" size={14} />
          {t('clients.habits.prescribe')}
        </Button>
      )}
      {isLoading && <LoadingState />}
      {error && <ErrorState variant="compact" error={error} onRetry={refetch} />}
      {!isLoading && !error && !isPrescribing && live.length === 0 && (
        <EmptyState
          icon="check-circle"
          title={t(`clients.habits.${habits.length > 0 ? 'noneCurrent' : 'empty'}`)}
          description={t('clients.habits.emptyHint')}
        />
      )}
      {live.map(({ habit, isOver, lastDay }) => (
        <HabitCard
          key={habit.id}
          habit={habit}
          isOver={isOver}
          isGone={!isLoading && !error && gone.includes(habit)}
          isEditing={edited.some(({ id }) => id === habit.id)}
          onEdit={(isEditing) =>
            setEdited((all) => [
              ...all.filter(({ id }) => id !== habit.id),
              ...(isEditing ? [habit] : []),
            ])
          }
          lastDay={isOver ? lastDay : habit.endDate}
          phaseName={phases.find(({ id }) => id === habit.phaseId)?.name}
        />
      ))}
      <ArchivedHabits habits={habits.filter(({ archivedAt }) => archivedAt)} />
    </div>
  );
}
