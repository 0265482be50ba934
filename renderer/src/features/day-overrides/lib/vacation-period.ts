import {
  DAY_OVERRIDE_FEATURES,
  type DayOverrideFeature,
  MAX_VACATION_DAYS,
} from '@shared/contracts/day-overrides';
import { dayCount, isDayKey } from '@shared/days/civil-day';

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

export interface FailedSkip {
  readonly day: string;
  readonly feature: DayOverrideFeature;
  readonly reason: string;
}

/** Reads the lines in which the main process lists what it could not write. */
export function failedSkips(errors: readonly string[]): FailedSkip[] {
  return errors.flatMap((line) => {
    const [, day, name, reason = ''] = /^([\d-]+)\/(\w+): (.*)$/s.exec(line) ?? [];
    const feature = DAY_OVERRIDE_FEATURES.find((each) => each === name);
    return day && feature ? [{ day, feature, reason }] : [];
  });
}
