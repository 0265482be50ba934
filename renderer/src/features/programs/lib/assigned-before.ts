import type { TFunction } from 'i18next';
import { formatCalendarDate } from '@/lib/format';

/** For whoever assigns a programme again: the client is asked for the workouts of both. */
export const assignedBefore = (
  t: TFunction,
  earlier: readonly { readonly start_date: string }[] = [],
): string | false =>
  earlier.length > 0 &&
  t('programs.assignedBefore', {
    days: earlier.map(({ start_date }) => formatCalendarDate(start_date)).join(', '),
  });
