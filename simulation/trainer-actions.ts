/** What a trainer does in the life of a client, each through the functions that the screens call. */
import { selectClientContract } from '@shared/contracts/contract-life';
import type { ContractStatus } from '@shared/contracts/contract-status';
import { DAY_OVERRIDE_FEATURES, type DayOverrideFeature } from '@shared/contracts/day-overrides';
import { jsonRecord } from '@shared/core/json-column';
import { addDays, dateOnly, eachDay, laterDay } from '@shared/days/civil-day';
import { isPastRow } from '@shared/days/past-rows';
import { isHabitPauseActive, pauseColumns } from '@shared/habits/habit-pause';
import { arrayLiteral } from '@shared/habits/vocabulary';
import { strengthFoundation } from '@shared/programs/catalog/strength-foundation';
import { compileProgramTemplate } from '@shared/programs/compile-program-template';
import { exerciseIdsOf } from '@shared/programs/program-adoption';
import { materializeProgramRows, PROGRAM_TABLES } from '@shared/programs/program-rows';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { TableName } from '@shared/sdk/schema/tables';
import type { EntityRows, TableRow } from '@shared/sdk/table-row';
import { ACTIVITY_TYPES } from '@shared/training/activity-types';
import { buildWorkoutReplacePayload } from '@/features/day-overrides/lib/replace-payload';
import { buildHabitPayload } from '@/features/habits/lib/habit-payloads';
import { toHabitTemplateForm } from '@/features/habits/lib/habit-records';
import { assignNutritionPlan } from '@/features/nutrition/lib/assign-plan';
import { createNutritionPlan } from '@/features/nutrition/lib/create-plan';
import { emptyPhaseForm, phaseColumns } from '@/features/phases/lib/phase-records';
import { createPlan as createSupplementPlan } from '@/features/supplements/lib/plan-writes';
import { copyOf, newSurveyColumns } from '@/features/surveys/lib/survey-columns';
import { toSurveyDetail } from '@/features/surveys/lib/survey-records';
import { assignPlan } from '@/features/workouts/lib/assign-plan';
import { buildExpandedPlanDayPayload } from '@/features/workouts/lib/plan-rows';
import { type EntityUpdates, ipc, unwrap } from '@/lib/ipc';
import { createQueryClient } from '@/lib/query/query-client';
import { CLIENT, type ClientLife, COMPANY, TRAINER } from './client-life';

/** The dice of a step. What they decide is each action's own business. */
export interface Dice {
  /**
   * Mostly chooses a row or a rhythm; where a value such as 3 has a meaning of its own, the action
   * tests for it.
   */
  readonly pick: number;
  /**
   * Mostly a distance from today, but some actions take its remainder to decide between variants.
   */
  readonly days: number;
}

/** Returns a line for the history, or null where there is nothing to do it with. */
type Action = (life: ClientLife, dice: Dice) => Promise<string | null> | string | null;

/** Those that name no weekday count from the first day of what they schedule. */
const RHYTHMS = [
  'FREQ=WEEKLY;BYDAY=MO,WE',
  'FREQ=WEEKLY',
  'FREQ=DAILY;INTERVAL=3',
  'FREQ=WEEKLY;INTERVAL=2;BYDAY=FR',
];
const KCAL = [1800, 2300, 2600, 3000];
/**
 * For "replace a day's nutrition". There a pick of 0 sends this day alone, 1 names a nutrition
 * plan, 2 sends both, and 3 names a plan and adds 50 kcal.
 */
const REST_DAY = { id: 'rest', name: 'Rest', calories: 1500, protein: 120, carbs: 120, fat: 60 };

/**
 * The index wraps round, so any pick fits any list: a pick of 3 among two rows takes the second.
 * With an empty list the remainder is NaN and the result undefined, which the callers treat as
 * nothing to do.
 */
const choose = <T>(items: readonly T[], pick: number): T | undefined => items[pick % items.length];

/**
 * Undefined where no contract is found for today. Actions that need its id then return null.
 */
const contractOf = (life: ClientLife) =>
  selectClientContract(life.rows('client_contracts'), life.today);

/** An empty start is the form's default. */
const startIn = (life: ClientLife, days: number) => (days % 3 === 0 ? '' : life.day(days - 1));
const named = (kind: string, start: string) => `${kind}, start ${start || 'left empty'}`;

/**
 * Refuses a day that has been skipped, so that a day doesn't carry both a skip and a replacement
 * for the same feature. The day isn't added to `excused`: what replaces the plan is still due.
 */
function replaceDay(life: ClientLife, feature: DayOverrideFeature, days: number, payload: object) {
  const [client_contract_id, override_date] = [contractOf(life)?.id, life.day(days)];
  if (!client_contract_id || life.excused.has(override_date)) return null;
  const of = { user_id: CLIENT, client_contract_id, feature, override_date };
  life.add('day_overrides', { ...of, mode: 'replace', payload });
  return `replaces the ${feature} of ${override_date} by ${JSON.stringify(payload)}`;
}

/** As the contract's own page does it. */
const setContractStatus = (id: string, status: ContractStatus) =>
  update('clientContracts', { id }, { status });

/**
 * A renewal points back to the contract it follows. It is found whatever its status, also after it
 * was taken back.
 */
const renewalOf = (life: ClientLife, id: string) =>
  life.rows('client_contracts').find(({ renewed_from_id }) => renewed_from_id === id);

/**
 * Counts the first and the last day: a contract from 2026-03-02 adds 59 days and ends on
 * 2026-04-30.
 */
const CONTRACT_DAYS = 60;

/**
 * Writes the row and notes the same period in `life.terms`, the simulation's own record of when
 * there is a contract. Every action that moves, ends or reopens a contract has to keep that record
 * in step, or the rules would judge the wrong days. `known` is spread last, so it can bring an id
 * or further columns.
 */
function contract(life: ClientLife, start: string, known: object = {}) {
  const end = addDays(start, CONTRACT_DAYS - 1);
  const columns = { client_id: CLIENT, status: 'active', start_date: start, end_date: end };
  const id = life.add('client_contracts', { ...columns, ...known });
  life.terms.push({ id, start, end });
}

/** What a trainer sees and edits: rows that keep the past of others are none of that. */
const currentRow = <Table extends TableName>(life: ClientLife, table: Table, pick: number) =>
  choose(
    life.rows(table).filter((row) => !isPastRow(row)),
    pick,
  );

/**
 * The date tells plans apart that share a name, as the nutrition plans do, which are called
 * 'Meals'.
 */
const titleOf = ({ name, created_at }: { name?: string | null; created_at?: string | null }) =>
  `${name} of ${dateOnly(created_at)}`;

/**
 * The entity's name fixes the row type, so the compiler knows which columns may be passed with it.
 */
async function update<E extends EntityName>(
  entity: E,
  { id }: { readonly id: string },
  columns: EntityUpdates<EntityRows[E]>,
) {
  unwrap(await ipc.entity(entity).update(id, columns));
}

/** Everything with a text that a trainer may correct at any time. */
const TEXTS = [
  ['client_contracts', 'clientContracts', 'title'],
  ['workout_plans', 'workoutPlans', 'name'],
  ['workouts', 'workouts', 'name'],
  ['nutrition_plans', 'nutritionPlans', 'name'],
  ['supplement_plans', 'supplementPlans', 'notes'],
  ['habits', 'habits', 'name'],
  ['surveys', 'surveys', 'name'],
] as const;

/** Whatever has an end that a trainer may move, also once it has passed. */
const DATED = [
  ['workout_plans', 'workoutPlans'],
  ['nutrition_plans', 'nutritionPlans'],
  ['supplement_plans', 'supplementPlans'],
  ['habits', 'habits'],
] as const;

/** All that another application writes to switch something on. */
export const SWITCHED_ON = {
  habits: { is_active: true },
  nutrition_plans: { is_active: true },
  supplement_plans: { status: 'active' },
  surveys: { is_active: true },
} as const;

/** Corrects each text that there is. Nothing else may change with it. */
export async function correctTexts(life: ClientLife): Promise<void> {
  // Goes through the rows unfiltered, so those that keep the past are corrected, too.
  // `liveThrough` ends with this and then expects the answers for all days to stay as they were.
  for (const [table, entity, column] of TEXTS)
    for (const row of life.rows(table))
      await update(entity, row, { [column]: life.newName('Corrected') });
}

/**
 * An action returns null before it has written anything, so null means that nothing was changed.
 * The keys are drawn at random as steps, so a new entry takes part in the random histories without
 * further wiring.
 */
export const ACTIONS = {
  'assign a workout plan': async (life, { pick, days }) => {
    const contractId = contractOf(life)?.id;
    if (!contractId) return null;
    const startDate = startIn(life, days);
    // Only a pick of 3 sets an end, 20 days after the start. An empty start is reckoned from
    // today.
    const endDate = pick === 3 ? addDays(startDate || life.today, 20) : '';
    const source = { mode: 'create', name: life.newName('Workouts'), description: '' } as const;
    // The plan has to exist first, because the workout created below needs its id.
    const planId = await assignPlan(createQueryClient(), contractId, source, {
      startDate,
      endDate,
    });
    const rrule = choose(RHYTHMS, pick) ?? null;
    // Names are made afresh because `phoneFaults` takes an entry that stands twice on one day for
    // a fault. Two workouts of the same name would look like that.
    const name = life.newName('Workout');
    const day = { id: '', name, day_index: 0, order_in_day: 0, notes: null, exercises: [] };
    const row = buildExpandedPlanDayPayload({ ...day, rrule, scheduled_time: null }, planId);
    unwrap(await ipc.entity('workouts').create(row));
    return `${named('assigns a workout plan', startDate)}${endDate && `, end ${endDate}`} (${rrule})`;
  },

  'assign a nutrition plan': async (life, { pick, days }) => {
    const contractId = contractOf(life)?.id;
    if (!contractId) return null;
    const startDate = startIn(life, days);
    const calories = choose(KCAL, pick);
    // The creating function is wrapped to slip the calories into the form, as the arguments of the
    // assignment have no place for them.
    await assignNutritionPlan(
      (id, form, template) => createNutritionPlan(id, { ...form, macros: { calories } }, template),
      {
        contractId,
        source: { mode: 'create', name: 'Meals', description: '' },
        today: life.today,
        startDate,
        endDate: pick === 3 ? addDays(startDate || life.today, 20) : '',
      },
    );
    return `${named(`assigns ${calories} kcal`, startDate)}`;
  },

  'assign a supplement plan': async (life, { pick, days }) => {
    const contractId = contractOf(life)?.id;
    if (!contractId) return null;
    const startDate = startIn(life, days);
    // Same rule as for workout plans: an end comes with a pick of 3, otherwise the plan is left
    // open.
    const endDate = pick === 3 ? addDays(startDate || life.today, 20) : '';
    await createSupplementPlan(contractId, { status: 'active', startDate, endDate }, [
      { name: life.newName('Pill') },
    ]);
    return `${named('assigns supplements', startDate)}${endDate && `, end ${endDate}`}`;
  },

  'prescribe a habit': async (life) => {
    const contractId = contractOf(life)?.id;
    if (!contractId) return null;
    const form = toHabitTemplateForm({ name: life.newName('Habit') });
    const row = buildHabitPayload(form, COMPANY, CLIENT, contractId, 'Europe/Berlin');
    unwrap(await ipc.entity('habits').create(row));
    return 'prescribes a daily habit';
  },

  'send a questionnaire': async (life, { pick }) => {
    const clientContractId = contractOf(life)?.id;
    if (!clientContractId) return null;
    const rruleString = choose(RHYTHMS, pick);
    const survey = { name: life.newName('Check-in'), clientContractId, rruleString };
    unwrap(await ipc.entity('surveys').create(newSurveyColumns(survey)));
    return `sends a questionnaire (${choose(RHYTHMS, pick)})`;
  },

  'pause a habit': async (life, { pick, days }) => {
    const habit = currentRow(life, 'habits', pick);
    if (!habit) return null;
    // Multiples of three, 0 among them, pause without an end; 4 pauses for four days.
    const length = days % 3 === 0 ? null : days;
    unwrap(await ipc.entity('habits').update(habit.id, pauseColumns(life.today, length)));
    return `pauses a habit ${length ? `for ${length} days` : 'until further notice'}`;
  },

  'resume a habit': async (life, { pick }) => {
    const habit = currentRow(life, 'habits', pick);
    const { paused_from: pausedFrom, paused_until: until } = habit ?? {};
    // A pause that is over or hasn't begun isn't resumed. Without a habit both dates are undefined
    // and the first test already returns.
    if (!habit || !isHabitPauseActive(until, { pausedFrom, today: life.today })) return null;
    await update('habits', habit, { paused_from: null, paused_until: null });
    return 'resumes a habit';
  },

  'switch a habit off or on': async (life, { pick }) => {
    const habit = currentRow(life, 'habits', pick);
    if (!habit) return null;
    await update('habits', habit, { is_active: !habit.is_active });
    return `switches a habit ${habit.is_active ? 'off' : 'on'}`;
  },

  'archive a habit or take it back': async (life, { pick }) => {
    const habit = currentRow(life, 'habits', pick);
    if (!habit) return null;
    const archived_at = habit.archived_at ? null : new Date().toISOString();
    // Both columns go together: archiving switches the habit off, and taking it back switches it
    // on, even if it was off before it was archived.
    await update('habits', habit, { archived_at, is_active: !archived_at });
    return archived_at ? 'archives a habit' : 'takes a habit out of the archive';
  },

  'hide a workout plan or publish it': async (life, { pick }) => {
    const plan = choose(life.rows('workout_plans'), pick);
    if (!plan) return null;
    // The timestamp doubles as the switch: a plan without one counts as hidden here, and
    // publishing it again gives it a new time.
    const published_at = plan.published_at ? null : new Date().toISOString();
    await update('workoutPlans', plan, { published_at });
    return `${published_at ? 'publishes' : 'hides'} ${titleOf(plan)}`;
  },

  'archive a workout plan or take it back': async (life, { pick }) => {
    const plan = choose(life.rows('workout_plans'), pick);
    if (!plan) return null;
    const archived_at = plan.archived_at ? null : new Date().toISOString();
    await update('workoutPlans', plan, { archived_at });
    return `${archived_at ? 'archives' : 'restores'} ${titleOf(plan)}`;
  },

  'switch a nutrition plan off or on': async (life, { pick }) => {
    const plan = choose(life.rows('nutrition_plans'), pick);
    if (!plan) return null;
    const is_active = !plan.is_active;
    // A plan that is switched on without a start begins today. In the other cases this is false or
    // another falsy value, and spreading that adds nothing.
    const start = is_active && !plan.start_date && { start_date: life.today };
    await update('nutritionPlans', plan, { is_active, ...start });
    return `${is_active ? 'activates' : 'deactivates'} ${titleOf(plan)}`;
  },

  'close or reopen a supplement plan': async (life, { pick }) => {
    const plan = choose(life.rows('supplement_plans'), pick);
    if (!plan) return null;
    // Any status other than 'active' leads back to 'active', so doing it twice to an active plan
    // restores it.
    const status = plan.status === 'active' ? 'completed' : 'active';
    await update('supplementPlans', plan, { status });
    return `marks the supplement plan of ${dateOnly(plan.assigned_at)} as ${status}`;
  },

  'switch a questionnaire off or on': async (life, { pick }) => {
    const survey = choose(life.rows('surveys'), pick);
    if (!survey) return null;
    await update('surveys', survey, { is_active: !survey.is_active });
    return `switches a questionnaire ${survey.is_active ? 'off' : 'on'}`;
  },

  "move a workout's weekday": async (life, { pick, days }) => {
    const workout = currentRow(life, 'workouts', pick);
    if (!workout) return null;
    // The rhythm comes from `days`, as `pick` has already chosen the workout: 5 days give the
    // second of the four rhythms.
    const rrule = choose(RHYTHMS, days);
    await update('workouts', workout, { rrule });
    return `moves a workout to ${choose(RHYTHMS, days)}`;
  },

  'delete a workout': async (life, { pick }) => {
    const workout = currentRow(life, 'workouts', pick);
    if (!workout) return null;
    unwrap(await ipc.entity('workouts').delete(workout.id));
    return `deletes the workout on ${workout.rrule}`;
  },

  'set another target': async (life, { pick, days }) => {
    const plan = choose(life.rows('nutrition_plans'), pick);
    if (!plan) return null;
    const calories = choose(KCAL, days);
    // The rest of the plan's data is kept. The calories stand last, so they win over the old ones.
    await update('nutritionPlans', plan, { data: { ...jsonRecord(plan.data), calories } });
    return `sets ${calories} kcal in ${titleOf(plan)}`;
  },

  'reschedule a habit': async (life, { pick, days }) => {
    const habit = currentRow(life, 'habits', pick);
    if (!habit) return null;
    // Odd numbers set a single weekday from 1 to 7: 9 leaves 2 and gives weekday 3. Even ones set
    // a rule, and as the list has four, that is its first or its third.
    const rhythm =
      days % 2 > 0
        ? { schedule_kind: 'weekdays', weekdays: arrayLiteral([1 + (days % 7)]) }
        : { schedule_kind: 'rrule', rrule_string: choose(RHYTHMS, days) };
    await update('habits', habit, rhythm);
    return `moves a habit to ${JSON.stringify(rhythm)}`;
  },

  'reschedule a questionnaire': async (life, { pick, days }) => {
    const survey = choose(life.rows('surveys'), pick);
    if (!survey) return null;
    await update('surveys', survey, { rrule_string: choose(RHYTHMS, days) });
    return `moves a questionnaire to ${choose(RHYTHMS, days)}`;
  },

  'take a questionnaire off its schedule': async (life, { pick }) => {
    const survey = choose(life.rows('surveys'), pick);
    // Covers a missing questionnaire and one that has no schedule to lose.
    if (!survey?.rrule_string) return null;
    await update('surveys', survey, { rrule_string: null });
    return `takes ${survey.name} off its schedule`;
  },

  'copy a questionnaire': async (life, { pick }) => {
    const [survey, clientContractId] = [choose(life.rows('surveys'), pick), contractOf(life)?.id];
    if (!survey || !clientContractId) return null;
    // The copy gets a name of its own, or both could stand on the phone under one name on the same
    // day.
    const copy = { ...copyOf(toSurveyDetail(survey)), name: life.newName('Check-in') };
    unwrap(await ipc.entity('surveys').create(newSurveyColumns({ ...copy, clientContractId })));
    return `copies ${survey.name}`;
  },

  'reschedule a supplement': async (life, { pick, days }) => {
    const item = currentRow(life, 'supplement_plan_items', pick);
    if (!item) return null;
    const rrule_string = choose(RHYTHMS, days);
    await update('supplementPlanItems', item, { rrule_string });
    return `moves a supplement to ${choose(RHYTHMS, days)}`;
  },

  'change a dose': async (life, { pick, days }) => {
    const item = currentRow(life, 'supplement_plan_items', pick);
    if (!item) return null;
    // One more than the dice, so the dose is at least 1.
    await update('supplementPlanItems', item, { amount: days + 1 });
    return `makes it ${days + 1} ${item.name}`;
  },

  'delete a supplement': async (life, { pick }) => {
    const item = currentRow(life, 'supplement_plan_items', pick);
    if (!item) return null;
    unwrap(await ipc.entity('supplementPlanItems').delete(item.id));
    return 'deletes a supplement';
  },

  'move an end': async (life, { pick, days }) => {
    // `pick` is spent on the kind of row, so it is the first current row of that table whose end
    // moves. The fallback satisfies the compiler, as the list isn't empty.
    const [table, entity] = choose(DATED, pick) ?? DATED[0];
    const row = currentRow(life, table, 0);
    // An end before the start is refused. ISO dates compare correctly as text, and a missing start
    // sorts before any date, so it doesn't stand in the way.
    if (!row || life.day(days) < (row.start_date ?? '')) return null;
    // 3, 7 and 11 take the end away altogether.
    const end_date = days % 4 === 3 ? null : life.day(days);
    await update(entity, row, { end_date });
    return `moves the end of one of the ${table} to ${end_date}`;
  },

  'switch something on elsewhere': async (life, { pick }) => {
    const table = choose(Object.keys(SWITCHED_ON) as (keyof typeof SWITCHED_ON)[], pick);
    const row = table && currentRow(life, table, 0);
    if (!row) return null;
    // Goes through `changeElsewhere` and not through `update`, which stands for what the trainer
    // does on the screens here.
    await life.changeElsewhere(table, row.id, SWITCHED_ON[table]);
    return `has one of the ${table} switched on in another application`;
  },

  'call off a coming nutrition plan': async (life, { pick, days }) => {
    // A plan without a start isn't coming, nor is one that begins today.
    const isComing = ({ start_date }: TableRow<'nutrition_plans'>) =>
      (start_date ?? '') > life.today;
    const plan = choose(life.rows('nutrition_plans').filter(isComing), pick);
    if (!plan) return null;
    // An odd number deletes the plan, an even one switches it off. Either way it should not come
    // into force.
    if (days % 2 > 0) unwrap(await ipc.entity('nutritionPlans').delete(plan.id));
    else await update('nutritionPlans', plan, { is_active: false });
    return `${days % 2 > 0 ? 'deletes' : 'deactivates'} the plan that begins on ${plan.start_date}`;
  },

  'accept the invitation': (life) => {
    const id = life.prepared;
    if (!id) return null;
    // Cleared so that the invitation can be accepted once. The id is handed on to the contract, so
    // rows that name the pending contract now belong to the running one.
    life.prepared = null;
    contract(life, life.today, { id, started_at: new Date().toISOString() });
    return 'becomes a client';
  },

  'adopt a program': async (life) => {
    const client_contract_id = contractOf(life)?.id;
    if (!client_contract_id) return null;
    const snapshot = await compileProgramTemplate(strengthFoundation, {
      operation_id: crypto.randomUUID(),
      locale: 'en',
      start_date: life.today,
      exercise_ids: exerciseIdsOf(strengthFoundation),
      activity_types: ACTIVITY_TYPES.map(({ key }) => key),
    });
    const rows = materializeProgramRows({
      ...{ id: '', user_id: CLIENT, company_id: COMPANY, client_contract_id },
      ...{ created_by: TRAINER, created_at: new Date().toISOString(), snapshot },
    });
    // The rows go into the tables directly, in the order in which PROGRAM_TABLES lists them.
    // Workouts are renamed, since adopting the program twice would otherwise put equal names on
    // one day.
    for (const table of PROGRAM_TABLES)
      for (const row of rows[table])
        life.add(table, { ...row, ...(table === 'workouts' && { name: life.newName('Workout') }) });
    return 'adopts a program';
  },

  'plan a phase': async (life, { pick, days }) => {
    // The start moves in steps of five days: a pick of 0 begins five days ago, 1 today, 2 in five
    // days. With a pick of 1 and 4 days the phase runs from today to day 9. A pick of 3 leaves it
    // open.
    const [start, end] = [life.day(pick * 5 - 5), pick === 3 ? null : life.day(pick * 5 + days)];
    const form = { ...emptyPhaseForm(start), name: 'Phase', endDate: end };
    unwrap(await ipc.entity('phases').create({ ...phaseColumns(form), user_id: CLIENT }));
    return `plans a phase from ${start} ${end ? `to ${end}` : 'on'}`;
  },

  'terminate the contract': async (life) => {
    // Both ends belong to the term, so a contract can still be terminated on its last day.
    const running = life.terms.find(({ start, end }) => start <= life.today && life.today <= end);
    if (!running) return null;
    await setContractStatus(running.id, 'terminated');
    // Today remains a day under contract; the days after it no longer are.
    running.end = life.today;
    return 'terminates the contract';
  },

  'reopen the contract': async (life) => {
    const last = life.terms.at(-1);
    const row = life.rows('client_contracts').find(({ id }) => id === last?.id);
    if (!last || row?.status !== 'terminated') return null;
    await setContractStatus(last.id, 'active');
    // Terminating had cut the term to today, so the agreed end is read back from the row. Without
    // one there, the term stays as it is.
    last.end = dateOnly(row.end_date) ?? last.end;
    return 'reopens the contract';
  },

  'take the renewal back': async (life, { pick }) => {
    const [before, next] = life.terms.slice(-2);
    // With a single term `next` is undefined. A renewal that has begun, even today, can't be taken
    // back.
    if (!before || !next || next.start <= life.today) return null;
    const status = pick % 2 > 0 ? 'terminated' : 'archived';
    await setContractStatus(next.id, status);
    life.terms.pop();
    // Read after the change of status, because that may have made the earlier contract active
    // again. If so, its term gets back the end that the renewal had cut; otherwise it stays cut.
    const row = life.rows('client_contracts').find(({ id }) => id === before.id);
    if (row?.status === 'active') before.end = dateOnly(row.end_date) ?? before.end;
    return `marks the renewal from ${next.start} as ${status}`;
  },

  'renew as agreed after all': async (life) => {
    const last = life.terms.at(-1);
    // The last term has a renewal only if that was taken back, as its own term would otherwise
    // come last.
    const row = last && renewalOf(life, last.id);
    const [start, end] = [dateOnly(row?.start_date), dateOnly(row?.end_date)];
    if (!row || !start || !end || start <= life.today) return null;
    await setContractStatus(row.id, 'active');
    // Terms must not overlap: if the renewal begins on 2026-04-10, the one before ends on
    // 2026-04-09.
    if (start <= last.end) last.end = addDays(start, -1);
    life.terms.push({ id: row.id, start, end });
    return `reopens the renewal from ${start}`;
  },

  "replace a day's workout": (life, { pick, days }) => {
    // Without a workout the empty plan id is not used, since the action then returns null.
    const workout = currentRow(life, 'workouts', pick);
    const planId = workout?.workout_plan_id ?? '';
    return workout
      ? replaceDay(life, 'workout', days, buildWorkoutReplacePayload(workout.id, planId))
      : null;
  },

  "replace a day's doses": (life, { pick, days }) => {
    const plan = currentRow(life, 'supplement_plans', pick);
    return plan ? replaceDay(life, 'supplement', days, { supplement_plan_id: plan.id }) : null;
  },

  "replace a day's check-in": (life, { pick, days }) => {
    const survey = currentRow(life, 'surveys', pick);
    return survey ? replaceDay(life, 'survey', days, { survey_id: survey.id }) : null;
  },

  "replace a day's nutrition": (life, { pick, days }) =>
    replaceDay(life, 'nutrition', days, {
      ...(pick % 2 === 0 && { day_template: REST_DAY }),
      ...(pick > 0 && { nutrition_plan_id: choose(life.rows('nutrition_plans'), days)?.id }),
      ...(pick === 3 && { adjust: { calories: 50 } }),
    }),

  'go on vacation': (life, { days }) => {
    // The last day is included, so 0 days skip today alone.
    const last = life.day(days);
    const client_contract_id = contractOf(life)?.id;
    for (const override_date of eachDay(life.today, last)) {
      for (const feature of DAY_OVERRIDE_FEATURES) {
        const of = { user_id: CLIENT, client_contract_id, feature, override_date };
        life.add('day_overrides', { ...of, mode: 'skip' });
      }
      // The rules read `excused` to know that nothing may be due on that day, so it has to match
      // the rows written above.
      life.excused.add(override_date);
    }
    return `skips all from ${life.today} to ${last}`;
  },

  'renew the contract': async (life, { pick, days }) => {
    const last = life.terms.at(-1);
    // A contract is renewed once. If its renewal was taken back, 'renew as agreed after all' is
    // the way on.
    if (!last || renewalOf(life, last.id)) return null;
    const next = laterDay(addDays(last.end, 1), life.today);
    // A pick of 0 starts today, in the middle of the old contract if that still runs. A pick of 1
    // leaves a gap of `days`: with the end on 2026-04-30 and 4 days, the new one starts on
    // 2026-05-05. Others follow without a gap, or today if the old end has passed.
    const start = pick === 0 ? life.today : addDays(next, pick === 1 ? days : 0);
    // A start on or before the old one would leave the old term with an end before its beginning.
    if (start <= last.start) return null;
    const { ended_at } = life.rows('client_contracts').find(({ id }) => id === last.id) ?? {};
    // A contract that had already ended keeps its time of ending.
    life.change('client_contracts', last.id, {
      status: 'archived',
      ended_at: ended_at ?? new Date().toISOString(),
    });
    if (start <= last.end) last.end = addDays(start, -1);
    contract(life, start, { renewed_from_id: last.id });
    return `renews the contract from ${start}`;
  },

  'shorten the contract': async (life, { days }) => {
    const running = life.terms.find(({ start, end }) => start <= life.today && life.today <= end);
    const end_date = life.day(days);
    // This may only shorten: with the end in 5 days, a throw of 5 or more does nothing.
    if (!running || running.end <= end_date) return null;
    unwrap(await ipc.entity('clientContracts').update(running.id, { end_date }));
    running.end = end_date;
    return `ends the contract on ${end_date}`;
  },
} satisfies Record<string, Action>;

export type ActionName = keyof typeof ACTIONS;

const BEGINNING = [
  'assign a workout plan',
  'assign a nutrition plan',
  'assign a supplement plan',
  'prescribe a habit',
  'send a questionnaire',
] as const;

/** A client with a plan of each kind, who may still be prepared for a contract. */
export async function beginLife(life: ClientLife, isPrepared = false): Promise<void> {
  // A pending contract gets no term, so `terms` stays empty until the invitation is accepted, and
  // until then `phoneFaults` has nothing to compare.
  if (isPrepared)
    life.prepared = life.add('client_contracts', { client_id: CLIENT, status: 'pending' });
  else contract(life, life.today);
  life.note(isPrepared ? 'is being prepared' : `begins a contract of ${CONTRACT_DAYS} days`);
  // Dice of 0 leave the starts empty and take the first of each list: 1800 kcal, and Monday and
  // Wednesday for the workout and the questionnaire.
  for (const name of BEGINNING) await act(life, name, { pick: 0, days: 0 });
}

/** Returns whether there was anything to do. */
export async function act(life: ClientLife, name: ActionName, dice: Dice): Promise<boolean> {
  const done = await ACTIONS[name](life, dice);
  // Time moves on even if the action found nothing to do; only the history leaves that out.
  life.letMinutesPass();
  if (done) life.note(done);
  return done !== null;
}
