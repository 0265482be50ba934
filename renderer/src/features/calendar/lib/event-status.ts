/*
 * Words what became of a calendar event: a plan by its outcomes, a logged one by its stored
 * status, whose caption comes from the session or the calendar labels.
 */
import type { TFunction } from 'i18next';
import { enumLabel } from '@/lib/enum-label';
import { type CalendarEvent, isLoggedSession } from './calendar-event';

/** What became of it; undefined for what just happened. */
export function eventStatusLabel(t: TFunction, event: CalendarEvent): string | undefined {
  // A plan's own status isn't read: 'pending' or no outcome ends at the plan badge.
  if (event.source === 'plan') {
    if (event.outcomes?.includes('hit')) return t('enums.calendarEventStatus.completed');
    if (event.outcomes?.includes('miss')) return t('clients.calendar.dayTone.missed');
    if (event.outcomes?.includes('excused')) return t('clients.calendar.dayTone.excused');
    if (event.outcomes?.includes('unasked')) return t('clients.calendar.notDue');
    return t('clients.calendar.planBadge');
  }
  const labels = isLoggedSession(event) ? 'workoutSessionStatus' : 'calendarEventStatus';
  return event.status ? enumLabel(t, labels, event.status) : undefined;
}
