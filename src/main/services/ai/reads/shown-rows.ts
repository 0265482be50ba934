/*
 * Turns stored rows into what the screens show before an assistant reads them. `shownRecords`
 * groups the records by table, hands each group whole to its entry in `SHOWN` and labels the
 * result with the table name again; tables without an entry pass unchanged. Entries get the whole
 * group because some choose among rows or drop repeats. Where an entry here changes a field it
 * builds a new object, so the stored record stays as it was.
 */
import type { AiClientContext } from '@shared/ai/records';
import { DAY_OVERRIDE_FEATURES, exceptionsByDay } from '@shared/contracts/day-overrides';
import { groupBy } from '@shared/core/group-by';
import type { UnknownRecord } from '@shared/core/guards';
import { ownEntry } from '@shared/core/own-entry';
import { dateOnly } from '@shared/days/civil-day';
import { goalReadings, isGoalInProgress } from '@shared/goals/progress';
import { standingPlans } from '@shared/nutrition/nutrition-day';
import { isWaiting } from '@shared/nutrition/waiting-plan';
import type { TableName } from '@shared/sdk/schema/tables';
import { latestConfirmations, prescribedAs } from '@shared/supplements/dose-slots';
import { withoutRepeats } from '@shared/training/recorded-twice';
import { resolveSessionDisplayStatus } from '@shared/training/session-status';
import { clientFrame } from '../../activity/client-frame';
import { nutritionPlansOf } from '../../activity/rails/adherence-bundle';
import { supplementSchedule } from '../../activity/schedule-reads';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { sharesBody } from './body-access';
import { contractLife } from './contract-life';
import { type AiRecord, asRecords, isInScope } from './read-session';

type Rows = readonly UnknownRecord[];

/** Where the screens leave out stored rows of a client, or say something else than these. */
const SHOWN: { readonly [T in TableName]?: (rows: Rows, ctx: AiClientContext) => Rows } = {
  client_contracts: (rows, ctx) => rows.map((row) => ({ ...row, ...contractLife(ctx) })),
  client_goals: (rows) =>
    rows.map((row) => {
      const { start, current, target } = goalReadings({ ...row });
      const status = isGoalInProgress({ ...row }) ? 'active' : row.status;
      return { ...row, status, start_value: start, current_value: current, target_value: target };
    }),
  // One row may be an exception for several features, and the Set lists it once. A row that counts
  // for none of them is left out.
  day_overrides: (rows) => [
    ...new Set(DAY_OVERRIDE_FEATURES.flatMap((each) => [...exceptionsByDay(rows, each).values()])),
  ],
  external_workouts: (rows) => withoutRepeats(rows),
  kb_assignments(rows) {
    const ids = rows.map(({ course_id }) => String(course_id));
    // Deleted courses have to be read too, since an assignment whose course isn't found is kept:
    // without `includeDeleted`, a deleted course would look merely unknown.
    const courses = mirrorReader.byIds('kb_courses', ids, { includeDeleted: true });
    return rows.filter(({ course_id }) => !courses.get(String(course_id))?.deleted_at);
  },
  // Of several that are on, or are over, one holds for each contract. The next waits for its first day.
  nutrition_plans(rows, { clientId }) {
    const client = clientFrame(mirrorReader, clientId);
    const standing = standingPlans(nutritionPlansOf(client), client.contracts, client.today);
    const ids = new Set<unknown>(standing.map(({ id }) => id));
    // The stored `is_active` is replaced on every row, so a plan stored as active that neither
    // stands nor waits reads as inactive.
    return rows.map((row) => ({ ...row, is_active: ids.has(row.id) || isWaiting(row) }));
  },
  profiles: (rows, ctx) =>
    sharesBody(ctx) ? rows : rows.map((row) => ({ ...row, height_cm: null, weight_kg: null })),
  // Nothing else tells that one is over by its dates.
  supplement_plans(rows, { clientId }) {
    const { today } = clientFrame(mirrorReader, clientId);
    // The end date is the last day that counts: with today 2024-05-10, an active plan ending on
    // the 9th reads as completed, one ending on the 10th doesn't. Without an end date, `today` is
    // compared with itself and the plan stays active.
    const isOver = ({ status, end_date }: UnknownRecord) =>
      status === 'active' && (dateOnly(end_date) ?? today) < today;
    return rows.map((row) => (isOver(row) ? { ...row, status: 'completed' } : row));
  },
  // What was taken keeps its name when its item is exchanged or removed.
  supplement_completions(rows, ctx) {
    const { plans, items } = supplementSchedule(clientFrame(mirrorReader, ctx.clientId));
    const isGiven = (row: object) => isInScope({ table: 'supplement_plans', row: { ...row } }, ctx);
    const given = new Set(plans.filter(isGiven).map(({ id }) => id));
    // Names are looked up just among items of plans in scope. A confirmation without a match there
    // is still listed, with the four fields undefined.
    const own = items.filter(({ plan_id }) => given.has(plan_id ?? ''));
    return latestConfirmations(rows).map((row) => {
      const { name, amount, unit, dosage } = prescribedAs(own, row) ?? {};
      return { ...row, name, amount, unit, dosage };
    });
  },
  workout_sessions: (rows) =>
    rows.map((row) => ({ ...row, status: resolveSessionDisplayStatus(row) })),
};

/** What an assistant reads. A change is made to the rows as they are stored. */
export const shownRecords = (records: readonly AiRecord[], ctx: AiClientContext): AiRecord[] =>
  [...groupBy(records, ({ table }) => table)].flatMap(([table, own]) => {
    const rows = own.map(({ row }) => row);
    return asRecords(table, ownEntry(SHOWN, table)?.(rows, ctx) ?? rows);
  });
