import type { TFunction } from 'i18next';
import { formatCalendarDate } from '@/lib/format';

/** For whoever assigns a programme again: the client is asked for the workouts of both. */
export const assignedBefore = (t: TFunction, firstDays: readonly string[]): string | false =>
  firstDays.length > 0 &&
  t('programs.assignedBefore', {
    days: firstDays.map((day) => formatCalendarDate(day)).join(', '),
  });
