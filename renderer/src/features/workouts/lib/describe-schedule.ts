import type { TFunction } from 'i18next';
import { describeRule, isReadableRule, type PlanDays } from '@/lib/rrule/rrule-utils';

/** A rule that can't be read is shown as it is. */
export const describeSchedule = (rule: string, t: TFunction, ...days: PlanDays): string =>
  isReadableRule(rule) ? describeRule(rule, t, ...days) : rule;
