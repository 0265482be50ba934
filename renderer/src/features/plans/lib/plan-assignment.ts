/*
 * Describes what an assigned plan is made from, as a union told apart by its mode, and checks the
 * days of its period.
 */
import type { Language } from '@shared/text/language';
import { i18n } from '@/i18n';
import { validPlanDate } from './plan-list';

/** What a plan that is assigned to a client is made from. */
export type PlanSource =
  | {
      readonly mode: 'template';
      readonly id: string;
      readonly name: string;
      readonly description: string | null;
    }
  | { readonly mode: 'create'; readonly name: string; readonly description: string }
  | { readonly mode: 'copy'; readonly id: string; readonly language: Language };

/** Days as `YYYY-MM-DD`; empty means none. */
export interface PlanPeriod {
  readonly startDate: string;
  readonly endDate: string;
}

/**
 * Reports one problem at a time, the start first. Comparing the texts is sound only once both are
 * known to be empty or day keys. A plan may end on the day it starts, and an empty end is never
 * too early.
 */
export function periodErrors({ startDate, endDate }: PlanPeriod): Partial<PlanPeriod> {
  if (!validPlanDate(startDate)) return { startDate: i18n.t('workouts.plans.invalidDate') };
  if (!validPlanDate(endDate)) return { endDate: i18n.t('workouts.plans.invalidDate') };
  return endDate && endDate < startDate ? { endDate: i18n.t('common.endBeforeStart') } : {};
}
