/*
 * Registers the calendar's panel, whose code is loaded by a dynamic import.
 */
import { lazy } from '@/components/lazy';
import type { Contribution } from '@/features/contribution';

export const contribution: Contribution = {
  panels: { calendar: lazy(() => import('./panels/client-calendar-panel'), 'ClientCalendarPanel') },
};
