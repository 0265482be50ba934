import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { type CalendarEvent, isLoggedSession } from './calendar-event';

/** What became of it; undefined for what just happened. */
export function eventStatusLabel(t: TFunction, event: CalendarEvent): string | undefined {
  if (event.source === 'plan') {
    if (event.outcomes?.includes('hit')) return t('enums.calendarEventStatus.completed');
    const isMissed = event.outcomes?.includes('miss');
    return t(`clients.calendar.${isMissed ? 'dayTone.missed' : 'planBadge'}`);
  }
  const labels = isLoggedSession(event) ? 'workoutSessionStatus' : 'calendarEventStatus';
  return event.status ? enumLabel(t, labels, event.status) : undefined;
}
