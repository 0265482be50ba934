/**
 * What a write to a nutrition plan stores besides its own fields, so that it changes no day before
 * the client's today. The dates that a trainer typed are left alone.
 */
import { jsonRecord, jsonRecordOrNull } from '../core/json-column';
import { addDays, dateOnly, earlierDay, laterDay } from '../days/civil-day';
import { isReplaced } from './active-plan';
import { withEarlierStates, withEarlierTargets, withPause } from './earlier-plan';
import {
  instantOf,
  isSwitchedOn,
  type NutritionPlanRow,
  offFrom,
  offFromDay,
  planTerms,
  type StoredPlan,
} from './plan-terms';

/** Since when a plan has been off: since its start at the latest, if it never was in force. */
function offSince(before: StoredPlan, start: string): string {
  const [began, off] = [dateOnly(before.start_date), offFrom(before) ?? start];
  return began && began < off ? off : earlierDay(off, start);
}

function whenSwitchedOn(before: StoredPlan | null, after: StoredPlan, today: string): StoredPlan {
  const start = dateOnly(after.start_date);
  // Without a start it would lose every day to the plan that it replaces.
  if (!start) return { start_date: today, ...(before && { archived_at: null }) };
  if (!before) return {};
  const off = offSince(before, start);
  if (today <= start || today <= off) return { archived_at: null };
  return { archived_at: null, data: withPause(jsonRecord(after.data), off, addDays(today, -1)) };
}

function whenSwitchedOff({ start_date, created_at, archived_at }: StoredPlan, today: string) {
  const off = laterDay(today, dateOnly(archived_at) ?? today);
  return {
    archived_at: instantOf(off),
    ...(!start_date && { start_date: dateOnly(created_at) ?? today }),
  };
}

/** Any edit of a plan that is off moves its last change, which may be all that tells since when. */
function whileOff(before: StoredPlan | null, after: StoredPlan, today: string): StoredPlan {
  const start = dateOnly(after.start_date);
  if (!start || today <= start) return {};
  const off = before ? offSince(before, start) : start;
  return dateOnly(after.archived_at) === off ? {} : { archived_at: instantOf(off) };
}

function switchFields(
  before: StoredPlan | null,
  change: StoredPlan,
  after: StoredPlan,
  today: string,
): StoredPlan {
  if (after.is_active === true) {
    return before?.is_active === true ? {} : whenSwitchedOn(before, after, today);
  }
  return change.is_active === false && before && isSwitchedOn(before, today)
    ? whenSwitchedOff({ ...before, archived_at: null, ...change }, today)
    : whileOff(before, after, today);
}

/** The new data, with the targets of the days on which the plan was in force. */
function withPastTargets(before: StoredPlan | null, data: unknown, today: string): unknown {
  const [stored, next] = [jsonRecord(before?.data), jsonRecordOrNull(data)];
  if (!before || !next) return next ? withEarlierStates(stored, next) : data;
  const lastDay = addDays(earlierDay(today, offFrom(before) ?? today), -1);
  const wasInForce = planTerms(before).some(({ from }) => !from || from <= lastDay);
  return wasInForce ? withEarlierTargets(stored, next, lastDay) : withEarlierStates(stored, next);
}

/** The change with what else is stored; `before` is null for a new plan. */
export function withPastKept<Change extends StoredPlan>(
  before: StoredPlan | null,
  change: Change,
  today: string,
): Change {
  if ({ ...before, ...change }.is_template) return change;
  const fields =
    change.data === undefined
      ? change
      : { ...change, data: withPastTargets(before, change.data, today) };
  return { ...fields, ...switchFields(before, change, { ...before, ...fields }, today) };
}

/**
 * What another plan of the client stores because this one is switched on, or because its start
 * was moved; null when nothing. Until this one begins, the other one runs on.
 */
function handOver(other: StoredPlan, before: StoredPlan | null, change: StoredPlan, today: string) {
  const startOf = (plan: StoredPlan) => laterDay(today, dateOnly(plan.start_date) ?? today);
  const day = startOf({ ...before, ...change });
  const planned = before && isSwitchedOn(before, today) ? startOf(before) : today;
  const isMoved = today < planned && day !== planned && offFrom(other) === planned;
  if (!isMoved && !(change.is_active === true && isSwitchedOn(other, day))) return null;
  return withPastKept(other, offFromDay(day), today);
}

/** The plan that a coming one was to replace, and that runs on when that one is called off. */
function replacedBy<Plan extends StoredPlan>(
  coming: StoredPlan | null,
  others: readonly Plan[],
  today: string,
): Plan | undefined {
  const startOf = (plan: StoredPlan) => dateOnly(plan.start_date) ?? '';
  if (!coming || !isSwitchedOn(coming, today) || startOf(coming) <= today) return undefined;
  return others
    .filter((plan) => plan.is_active === false && offFrom(plan) === startOf(coming))
    .sort((a, b) => startOf(b).localeCompare(startOf(a)))[0];
}

/**
 * The other plans of a client that an edit of this one changes, with what they store. `plans` are all
 * of the client, this one as it was.
 */
export function changesOfOthers<Plan extends NutritionPlanRow>(
  plans: readonly Plan[],
  id: string,
  before: StoredPlan | null,
  change: StoredPlan,
  today: string,
): (readonly [Plan, Pick<NutritionPlanRow, 'is_active' | 'archived_at'>])[] {
  const others = plans.filter((plan) => plan.id !== id);
  // Or it would come back as soon as the one that has replaced it is gone.
  const replaced = others.filter((plan) => isReplaced(plan, plans, today));
  const running = others.filter((plan) => !replaced.includes(plan));
  const closed = replaced.map(
    (plan) => [plan, withPastKept(plan, offFromDay(today), today)] as const,
  );
  if (change.is_active === false || change.deleted_at) {
    const plan = replacedBy(before, running, today);
    return plan ? [...closed, [plan, withPastKept(plan, { is_active: true }, today)]] : closed;
  }
  const handedOver = running.flatMap((other) => {
    const fields = handOver(other, before, change, today);
    return fields ? [[other, fields] as const] : [];
  });
  return [...closed, ...handedOver];
}
