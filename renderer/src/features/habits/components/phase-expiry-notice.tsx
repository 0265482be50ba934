/*
 * Tells that phases of a client have ended while habits are still bound to them, and offers the
 * way to the habits panel. Phases, habits and the client's own today come from hooks and go into
 * `endedPhasesWithHabits`. Its first result is named in the notice, the others are only counted,
 * and without any result nothing is rendered.
 */
import { endedPhasesWithHabits } from '@shared/habits/phase-rollover';
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import { usePhasesForUser } from '@/features/phases/hooks/use-phases';
import { useClientDay } from '@/hooks/use-client-day';
import { useClientPanels } from '@/hooks/use-client-panels';
import { cn } from '@/lib/cn';
import { formatCalendarDate } from '@/lib/format';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { useHabitsForUser } from '../hooks/use-habits';
import { habitBinding } from '../lib/habit-records';

const FRAMES = {
  inline: 'rounded-control bg-info-surface',
  card: 'rounded-card border border-hairline',
};

/** Points to the habits panel: only there can the rollover be made. */
export function PhaseExpiryNotice({
  clientId,
  variant = 'inline',
}: {
  clientId: string;
  variant?: keyof typeof FRAMES;
}) {
  const { t } = useTranslation();
  const { today } = useClientDay(clientId);
  const { phases } = usePhasesForUser(clientId);
  const { habits } = useHabitsForUser(clientId);
  // The order of the list matters, as its first entry is the one named. With three ended phases
  // the notice names one and the line below it counts 2. An empty list leaves `latest` undefined.
  const [latest, ...others] = endedPhasesWithHabits(phases, habits.map(habitBinding), today);
  // Has to stay above the early return, because hooks must run in the same order on every render.
  // Without a habits panel the button is left out, as there would be nothing to focus.
  const { panels } = useClientPanels(clientId);
  if (!latest) return null;
  return (
    <div className={cn('flex items-center gap-3 px-3 py-2', FRAMES[variant])}>
      <UIcon name="hourglass" className="text-info-ink" />
      <div className="min-w-0 flex-1">
        {t('clients.phases.rollover.expiredNotice', {
          phase: latest.phase.name,
          date: formatCalendarDate(latest.phase.endDate),
          count: latest.habitIds.length,
        })}
        {others.length > 0 && (
          <p className="text-2xs text-foreground-muted">
            {t('clients.phases.rollover.expiredMore', { count: others.length })}
          </p>
        )}
      </div>
      {panels.some(({ id }) => id === 'habits') && (
        <Button
          variant="ghost"
          size="sm"
          onClick={() => useClientDetailUiStore.getState().requestPanelFocus(clientId, 'habits')}
        >
          {t('clients.phases.rollover.goToHabits')}
        </Button>
      )}
    </div>
  );
}
