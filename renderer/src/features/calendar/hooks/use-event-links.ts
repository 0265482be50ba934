import { useTranslation } from 'react-i18next';
import { useClientPanels } from '@/hooks/use-client-panels';
import { formatDayMonth } from '@/lib/format';
import { workoutSessionTab } from '@/lib/tabs/tab-requests';
import { useCalendarNavigationStore } from '@/stores/calendar-navigation-store';
import { useClientDetailUiStore } from '@/stores/client-detail-ui-store';
import { openTab } from '@/stores/layout-store';
import {
  CATEGORIES,
  type CalendarEvent,
  isEditableOccurrence,
  isLoggedSession,
} from '../lib/calendar-event';

export interface EventLink {
  readonly target: 'session' | 'workout' | 'plan' | 'panel';
  readonly label: string;
  open(): void;
}

const PLAN_PANELS = {
  workout: 'workoutPlan',
  nutrition: 'nutritionPlan',
  supplement: 'supplementPlan',
} as const;

/** Where an event leads: `tab` is its own tab, if it has one, and `panel` the panel that owns it. */
export function useEventLinks(clientId: string, contractId: string | null, today: string) {
  const { t } = useTranslation();
  const { panels } = useClientPanels(clientId);

  function tabOf(event: CalendarEvent): EventLink | undefined {
    const { entityId, title, dayKey: date, occurrenceWorkoutId: workoutId = entityId } = event;
    if (isLoggedSession(event)) {
      const open = () => openTab(workoutSessionTab(entityId, clientId, title));
      return { target: 'session', label: t('clients.domains.workout.openSession'), open };
    }
    if (!contractId || !isEditableOccurrence(event, today)) return undefined;
    const open = () =>
      openTab({
        id: `workout-occurrence-${contractId}-${workoutId}-${date}`,
        type: 'workout-occurrence',
        title: `${title} · ${formatDayMonth(date)}`,
        params: { workoutId, contractId, date, clientId },
      });
    return { target: 'workout', label: t('clients.calendar.editOccurrence'), open };
  }

  function panelOf({
    category,
    source,
    dayKey: date,
    entityId: sourceId,
    isRecording,
  }: CalendarEvent): EventLink | undefined {
    const hasPlan =
      source === 'plan' &&
      (category === 'workout' || category === 'nutrition' || category === 'supplement');
    const ownPanel = isRecording ? 'activities' : CATEGORIES[category].panel;
    const panelId = hasPlan ? PLAN_PANELS[category] : ownPanel;
    if (!panelId || !panels.some(({ id }) => id === panelId)) return undefined;
    const open = () => {
      if (contractId && (panelId === 'nutritionDiary' || panelId === 'supplementHistory')) {
        useCalendarNavigationStore
          .getState()
          .request({ clientId, contractId, panelId, date, sourceId });
      }
      useClientDetailUiStore.getState().requestPanelFocus(clientId, panelId);
    };
    return { target: hasPlan ? 'plan' : 'panel', label: t(`clients.panels.${panelId}`), open };
  }

  return (event: CalendarEvent) => ({ tab: tabOf(event), panel: panelOf(event) });
}
