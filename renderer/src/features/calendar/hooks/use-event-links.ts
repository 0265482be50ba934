/*
 * Works out which tab and which client panel one calendar event can open, each as a label with an
 * `open` to call later. The hook is bound to a client, a contract and today's day key, and gives
 * back a function that asks `tabOf` and `panelOf` separately, so an event may have both links, one
 * or neither. Nothing is opened while the links are built.
 */
import { useTranslation } from 'react-i18next';
import { openSurveyResponses } from '@/features/surveys/lib/survey-tabs';
import { useClientPanels } from '@/hooks/use-client-panels';
import type { ClientPanelId } from '@/lib/client-panels';
import { formatDayMonth } from '@/lib/format';
import { workoutSessionTab } from '@/lib/tabs/tab-requests';
import { openTab, runErrand } from '@/stores/layout-store';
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

/** `tab` is the event's own, if it has one, and `panel` the panel that owns it. */
export interface EventLinks {
  readonly tab: EventLink | undefined;
  readonly panel: EventLink | undefined;
}

/** Each also changes the exceptions of its plans. */
const PLAN_PANELS: Readonly<Record<string, ClientPanelId>> = {
  workout: 'workoutPlan',
  nutrition: 'nutritionPlan',
  supplement: 'supplementPlan',
  survey: 'surveys',
};

export function useEventLinks(clientId: string, contractId: string | null, today: string) {
  const { t } = useTranslation();
  const { panels } = useClientPanels(clientId);

  function tabOf(event: CalendarEvent): EventLink | undefined {
    // On a day with a replacement the tab edits the replacing workout: planned `a` replaced by `b`
    // opens `b`. A logged session goes by its own `entityId`.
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

  function panelOf(event: CalendarEvent): EventLink | undefined {
    const { category, source, status, dayKey: date, entityId: sourceId, feature } = event;
    const { title: name, responseId, isRecording } = event;
    if (responseId) {
      const open = () => openSurveyResponses({ id: sourceId, name }, clientId, responseId);
      return { target: 'panel', label: t('surveys.row.viewResponses'), open };
    }
    const isException = category === 'override' || (source === 'plan' && status === 'skipped');
    // An exception names its plan in `feature`, and a planned event falls back to its category. A
    // planned `habit` has no entry here, nor has a fact without a feature, so both go on to
    // `ownPanel`.
    const planPanel = PLAN_PANELS[feature ?? (source === 'plan' ? category : '')];
    const isDue = source === 'plan' && planPanel !== undefined && date >= today;
    const exceptionLabel = isException
      ? t('clients.calendar.editException')
      : isDue && t('workouts.overrides.skipOrReplace');
    const ownPanel = isRecording ? 'activities' : CATEGORIES[category].panel;
    const panelId = planPanel ?? ownPanel;
    // No link when neither lookup gave a panel, or when this client's panels don't include it.
    if (!panelId || !panels.some(({ id }) => id === panelId)) return undefined;
    const showsDay =
      exceptionLabel || panelId === 'nutritionDiary' || panelId === 'supplementHistory';
    // The errand carries a day only under a contract, and only for an exception, a plan day still
    // due, or the two panels named above.
    const day = contractId && showsDay ? { contractId, date, sourceId } : undefined;
    const open = () => runErrand({ panel: panelId, day }, { clientId });
    const label = exceptionLabel || t(`clients.panels.${panelId}`);
    return { target: planPanel ? 'plan' : 'panel', label, open };
  }

  return (event: CalendarEvent): EventLinks => ({ tab: tabOf(event), panel: panelOf(event) });
}
