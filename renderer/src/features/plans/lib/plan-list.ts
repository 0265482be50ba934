import { addDays, dateOnly, isDayKey } from '@shared/days/civil-day';
import { dayKeyInZone } from '@shared/days/client-day';
import { containsText } from '@shared/text/contains-text';

/** In list order. */
export const PLAN_LIST_STATUSES = ['current', 'upcoming', 'inactive', 'past'] as const;

export type PlanListStatus = (typeof PLAN_LIST_STATUSES)[number];

type Text = string | null | undefined;

/** The least that a panel's plan row must offer. */
export interface PlanListEntry {
  readonly id: string;
  readonly name: string;
  readonly description?: Text;
  readonly startDate?: Text;
  /** Replaces `startDate` for status and order; see `planStartDay`. */
  readonly listStartDate?: Text;
  readonly endDate?: Text;
  readonly active: boolean;
  readonly archived?: boolean;
}

const startOf = (plan: PlanListEntry): string => plan.listStartDate || plan.startDate || '';

/** `today` is the client's day. */
export function planListStatus(plan: PlanListEntry, today: string): PlanListStatus {
  if (plan.archived || (plan.endDate && plan.endDate < today)) return 'past';
  if (!plan.active) return 'inactive';
  return startOf(plan) > today ? 'upcoming' : 'current';
}

/** A start date stays the day it is; only the creation instant depends on the client's zone. */
export const planStartDay = (start: Text, created: Text, timezone: Text): string | null =>
  start ? start.slice(0, 10) : dayKeyInZone(created, timezone);

/** The instants say from when until when a plan ran, where it has no dates. */
export interface StoredPlan extends PlanListEntry {
  readonly createdAt?: Text;
  readonly closedAt?: Text;
}

/**
 * The days alone: stored, each may have its midnight behind it. Once it is closed, a plan still counts
 * until its last day is over, unless that lies before its first.
 */
export function datedPlan<Plan extends StoredPlan>(plan: Plan, timezone: Text) {
  const listStartDate = planStartDay(plan.startDate, plan.createdAt, timezone);
  const endDate = dateOnly(plan.endDate) ?? dayKeyInZone(plan.closedAt, timezone);
  const active = plan.active || Boolean(plan.closedAt && (listStartDate ?? '') <= (endDate ?? ''));
  return { ...plan, startDate: dateOnly(plan.startDate), listStartDate, endDate, active };
}

export const validPlanDate = (value: string): boolean => value === '' || isDayKey(value);

export function orderPlans<Plan extends PlanListEntry>(
  plans: readonly Plan[],
  today: string,
): Plan[] {
  const rank = (plan: Plan) => PLAN_LIST_STATUSES.indexOf(planListStatus(plan, today));
  const direction = (plan: Plan) => (planListStatus(plan, today) === 'upcoming' ? 1 : -1);
  return plans.toSorted(
    (a, b) =>
      rank(a) - rank(b) ||
      direction(a) * startOf(a).localeCompare(startOf(b)) ||
      a.name.localeCompare(b.name) ||
      a.id.localeCompare(b.id),
  );
}

/** Nothing tells the last day of one that was switched off: its end date is what was planned. */
const lastKnownDay = (plan: PlanListEntry): string =>
  (plan.active && plan.endDate) || startOf(plan);

/** The one that ran last. */
export const latestPlan = <Plan extends PlanListEntry>(plans: readonly Plan[]): Plan | undefined =>
  plans.toSorted((a, b) => lastKnownDay(b).localeCompare(lastKnownDay(a)))[0];

/**
 * The first day of a further plan, which is stored: its rules count from it, also when the client's time zone
 * changes. Where another ends today, it would have the client take or do everything that both contain twice.
 */
export const followingStart = (
  plans: readonly StoredPlan[],
  { today, timezone }: { readonly today: string; readonly timezone: string },
): string =>
  plans.some((plan) => datedPlan(plan, timezone).endDate === today) ? addDays(today, 1) : today;

export interface PlanFilter {
  /** False is the overview, which ignores search and status. */
  readonly all: boolean;
  readonly search: string;
  readonly status: PlanListStatus | 'all';
}

export function matchesPlanFilter(plan: PlanListEntry, today: string, filter: PlanFilter): boolean {
  const status = planListStatus(plan, today);
  if (!filter.all) return status === 'current' || status === 'upcoming';
  return (
    (filter.status === 'all' || filter.status === status) &&
    containsText(filter.search, plan.name, plan.description)
  );
}
