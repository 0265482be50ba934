/*
 * Replays random series of edits to one client's plans and checks that the trainer's edits leave
 * earlier days as they were. An in-memory model holds the rows and the current day. Each step
 * moves the day on, notes what the days had planned, makes one edit and compares the days before
 * the first that it may touch.
 */
import fc from 'fast-check';
import { expect, it } from 'vitest';
import { addDays, eachDay } from '../days/civil-day';
import { coversDay } from '../days/day-term';
import { dailyTargetsFor } from './nutrition-day';
import { isPlanInForce, type NutritionPlanRow, planTerms } from './plan-terms';
import { changesOfOthers, withPastKept } from './plan-writes';

const FIRST_DAY = '2026-03-01';

/** One client's plans, written like the trainer's edits are. */
class Plans {
  today = FIRST_DAY;
  /**
   * Replaced by a new array on each write, never altered in place: formsInForce caches by the
   * array's identity, so an altered array would still answer with the earlier plans.
   */
  rows: readonly NutritionPlanRow[] = [];

  write(id: string, change: Partial<NutritionPlanRow>): void {
    const updated_at = `${this.today}T12:00:00.000Z`;
    const before = this.rows.find((row) => row.id === id) ?? null;
    const others = this.rows.filter((row) => row.id !== id);
    // Keyed by the row objects themselves, so it only matches while `others` holds the same
    // objects.
    const changed = new Map(changesOfOthers(this.rows, id, before, change, this.today));
    const created = before ?? { id, created_at: updated_at };
    this.rows = [
      ...others.map((row) =>
        changed.has(row) ? { ...row, ...changed.get(row), updated_at } : row,
      ),
      { ...created, ...withPastKept(before, change, this.today), updated_at },
    ];
  }

  /** Other applications store only the switch. */
  switchOnPhone(id: string, is_active: boolean): void {
    const updated_at = `${this.today}T12:00:00.000Z`;
    this.rows = this.rows.map((row) => (row.id === id ? { ...row, is_active, updated_at } : row));
  }

  planned = (day: string) => {
    const { plan, targets } = dailyTargetsFor(this.rows, day);
    return plan && `${plan.id}: ${targets?.calories} kcal`;
  };

  daysUpTo = (day: string) => eachDay(FIRST_DAY, day).map(this.planned);
}

const which = fc.nat({ max: 3 });
const calories = fc.integer({ min: 1500, max: 3000 });
const step = fc.oneof(
  fc.record({ kind: fc.constant('assign'), calories, startsIn: fc.nat({ max: 9 }) }),
  fc.record({ kind: fc.constant('copy'), calories, startsIn: fc.integer({ min: -9, max: 9 }) }),
  fc.record({ kind: fc.constantFrom('activate', 'deactivate', 'rename'), which }),
  fc.record({ kind: fc.constant('retarget'), which, calories }),
  fc.record({ kind: fc.constant('phone'), which, isActive: fc.boolean() }),
);

/** Takes the step, and returns the first day that may differ from before. */
function take(plans: Plans, change: typeof step extends fc.Arbitrary<infer Step> ? Step : never) {
  const { today, rows } = plans;
  if ('startsIn' in change) {
    const [is_active, start_date] = [change.kind === 'assign', addDays(today, change.startsIn)];
    const data = { calories: change.calories };
    plans.write(`plan ${rows.length}`, { is_active, start_date, data });
    // A copy is stored inactive and may change no day. Day 99 lies past the horizon of 12 days, so
    // all compared days must stay the same.
    return is_active ? start_date : addDays(today, 99);
  }
  // `which` may point past the last row; the step then changes nothing.
  const plan = rows[change.which];
  if (!plan || change.kind === 'rename') {
    if (plan) plans.write(plan.id, {});
    return addDays(today, 99);
  }
  if ('isActive' in change) {
    plans.switchOnPhone(plan.id, change.isActive);
    // The bare switch keeps no earlier form of the plan, so past days may change. No day comes
    // before FIRST_DAY, so none is compared.
    return FIRST_DAY;
  }
  if ('calories' in change) plans.write(plan.id, { data: { calories: change.calories } });
  else {
    plans.write(plan.id, { is_active: change.kind === 'activate' });
    // A plan switched on owns today only once its start has come; one switched off must not own
    // it.
    const hasBegun = (plan.start_date ?? '') <= today;
    expect(plans.planned(today)?.startsWith(plan.id) ?? false).toBe(
      change.kind === 'activate' && hasBegun,
    );
  }
  return today;
}

it('changes no day before the one from which a change holds', () => {
  fc.assert(
    fc.property(fc.array(fc.tuple(fc.nat({ max: 5 }), step), { maxLength: 12 }), (steps) => {
      const plans = new Plans();
      for (const [days, change] of steps) {
        plans.today = addDays(plans.today, days);
        const horizon = addDays(plans.today, 12);
        const before = plans.daysUpTo(horizon);
        const first = take(plans, change);
        // With today 3 March and a plan assigned from 7 March, the first six entries, 1 to 6
        // March, must match.
        const unchanged = eachDay(FIRST_DAY, horizon).filter((day) => day < first).length;
        expect(plans.daysUpTo(horizon).slice(0, unchanged)).toEqual(before.slice(0, unchanged));
        // Checked after phone switches too, when no days are compared.
        for (const row of plans.rows)
          for (const day of eachDay(FIRST_DAY, horizon))
            expect(planTerms(row).some((term) => coversDay(term, day))).toBe(
              isPlanInForce(row, day),
            );
      }
    }),
  );
});
