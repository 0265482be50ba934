import { type ContractTerms, isContractOver } from '../contracts/contract-life';
import { fnv1a } from '../core/fnv1a';
import { textOrNull } from '../core/guards';
import { addDays, dateOnly } from '../days/civil-day';
import { dayKeyInZone, type Zone } from '../days/client-day';
import type { TableRow } from '../sdk/table-row';

type PlanColumns = Partial<TableRow<'supplement_plans'>>;

/** Of a row, or of what an assistant was given of it. */
interface PlanState {
  readonly id?: unknown;
  readonly client_contract_id?: unknown;
  readonly status?: unknown;
  readonly archived_at?: unknown;
  readonly updated_at?: unknown;
  readonly end_date?: unknown;
}

/** The client's days, and those on which each of the client's contracts binds. */
export interface PlanCalendar {
  readonly today: string;
  readonly timezone: Zone;
  readonly terms: ContractTerms;
}

const isPlanOpen = ({ status }: PlanState): boolean => (status ?? 'active') === 'active';

/**
 * Whether days have passed for which a plan was closed or had ended. Its row has no room for them, so it
 * can't run again without turning them into missed ones: a copy that begins today can.
 */
function hasBeenClosed(plan: PlanState, { today, timezone }: PlanCalendar): boolean {
  const closedAt = textOrNull(plan.archived_at) ?? textOrNull(plan.updated_at);
  return (
    (dateOnly(plan.end_date) ?? today) < today ||
    (!isPlanOpen(plan) && (dayKeyInZone(closedAt, timezone) ?? today) < addDays(today, -1))
  );
}

/**
 * The id under which a closed plan, or one of its supplements, runs again. It follows from the old one:
 * a second request, or another device, finds the row instead of prescribing the doses twice.
 */
export const successorId = (id: string): string => id.slice(0, -8) + fnv1a(id);

/** Said of each successor: in place of one that was deleted, it would take these over from it. */
export const SUCCESSOR_BASE = { archived_at: null, end_date: null, notes: null } as const;

/** The plan that runs in place of a closed one: its latest successor, or itself. */
function latestSuccessor<Plan extends PlanState>(plan: Plan, plans: readonly Plan[]): Plan {
  const next = plans.find(({ id }) => id === successorId(String(plan.id)));
  return next ? latestSuccessor(next, plans) : plan;
}

/**
 * How a plan runs again under a contract: `plan` is opened, or `isRunning` already in place of the
 * chosen one, or is succeeded by a plan of the given `period`. Expects all plans of the client.
 */
export function planToRunAgain<Plan extends PlanState>(
  chosen: Plan,
  plans: readonly Plan[],
  contractId: string,
  calendar: PlanCalendar,
) {
  const { today, terms } = calendar;
  const plan = latestSuccessor(chosen, plans);
  const { client_contract_id: ownContract } = plan;
  const endedBefore = ownContract !== contractId && isContractOver(terms, ownContract, today);
  if (!endedBefore && !hasBeenClosed(plan, calendar))
    return { plan, isRunning: plan !== chosen && isPlanOpen(plan) };
  const end = dateOnly(plan.end_date);
  return { plan, period: { start_date: today, ...(end && end >= today && { end_date: end }) } };
}

/**
 * An edit of a plan, with the instant of its closing. Without one, every later edit would move the
 * day on which the plan was closed.
 */
export function supplementPlanChanges(
  stored: PlanColumns,
  changes: PlanColumns,
  now: string,
): PlanColumns {
  const wasOpen = isPlanOpen(stored);
  if (isPlanOpen({ ...stored, ...changes }))
    return wasOpen ? changes : { archived_at: null, ...changes };
  if (wasOpen) return { archived_at: now, ...changes };
  return stored.archived_at ? changes : { archived_at: stored.updated_at ?? null, ...changes };
}
