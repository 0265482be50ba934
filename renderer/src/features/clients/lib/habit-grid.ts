import type { HabitDose } from '@shared/habits/habit-days';

/** From worst to best. */
const RANKED = ['missed', 'skipped', 'frozen', 'completed'] as const;

export type HabitDayStatus = (typeof RANKED)[number] | 'noEntry';

/** A day with several doses shows its best one. */
export const bestOfDay = (doses: readonly HabitDose[], day: string): HabitDayStatus =>
  RANKED.findLast((status) =>
    doses.some((dose) => dose.status === status && dose.scheduledDate.startsWith(day)),
  ) ?? 'noEntry';
