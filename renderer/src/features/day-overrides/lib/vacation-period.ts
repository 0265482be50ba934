import { dayCount, isDayKey } from '@shared/days/civil-day';
import { MAX_VACATION_DAYS } from '@shared/training/day-overrides';

export interface VacationPeriod {
  readonly startDate: string;
  readonly endDate: string;
  readonly features: readonly string[];
}

/** Names the text that says what is wrong. */
export function vacationProblem({ startDate, endDate, features }: VacationPeriod) {
  if (!isDayKey(startDate) || !isDayKey(endDate) || endDate < startDate) return 'badRange';
  if (dayCount(startDate, endDate) > MAX_VACATION_DAYS) return 'tooLong';
  return features.length === 0 ? 'noFeature' : undefined;
}
