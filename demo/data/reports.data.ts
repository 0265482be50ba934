/*
 * Creates the past from which company reports are computed: goals, studio sessions, personal
 * records, invitations, tasks and screen time. The exported function walks the roster once and
 * lets index and joining date decide what each client gets, then adds the parts that belong to no
 * client in particular. Remainders of the index produce the differences between clients, so
 * shifting the roster reshuffles who is neglected, overdue or gone. Rows go through `add`, except
 * screen time, which is booked straight into the documents.
 */
import { AREA_LABELS } from '@shared/analytics/trainer-reports';
import { sum } from '@shared/core/numbers';
import { instantOf } from '../clock';
import { bookSpans } from '../reports/staff-time';
import type { Client, DataContext } from './demo-data';
import { EXERCISES, exerciseId } from './exercises.data';
import { addHistory } from './measurements.data';
import { loadOn, WEEK } from './plans.data';
import { between, pick } from './seed';
import { TYPED } from './series';

/** Title, category and unit. `Weight` is a category from before the fixed list. */
const GOALS = [
  ['Zehn Klimmzüge', 'training', 10, 'Wdh.'],
  ['Fünf Kilometer am Stück', 'training', 5, 'km'],
  ['Vier Kilo abnehmen', 'Weight', 4, 'kg'],
  ['Fünf Zentimeter weniger Taille', 'progress', 5, 'cm'],
  ['30 Tage Ernährungstagebuch', 'nutrition', 30, 'Tage'],
  ['Acht Wochen ohne Rückenschmerz', 'health', 8, 'Wochen'],
] as const;

/** Title, and the days until it is due. */
const LEADS_TASKS = [
  ['Monatszahlen durchsehen', -2],
  ['Mietvertrag des Studios prüfen', 0],
  ['Urlaubsplan abstimmen', 1],
  ['Preise fürs neue Jahr festlegen', 5],
  ['Bewerbungsgespräch führen', 9],
  ['Teamrunde vorbereiten', 4],
] as const;

/** The clients before these have stories of their own in other files. */
const FIRST_WITH_GOALS = 6;
/**
 * Clients from `FIRST_WITH_GOALS` up to this index receive goals at most, but no sessions,
 * weigh-ins or invitations from here.
 */
const FIRST_WITH_SESSIONS = 20;
/** They weigh in daily, have reached all their goals and keep setting records. */
const KEEN = [21, 33, 41];
/** More would only slow the large company down. */
const LAST_WITH_HISTORY = 500;

/**
 * A copy of the body-weight series with its interval set to one day; the shared `TYPED` list stays
 * as it is.
 */
const WEIGH_INS = TYPED.filter(({ key }) => key === 'body_weight').map((series) => ({
  ...series,
  every: 1,
}));

/** Their trainer has not entered anything for weeks. */
const isLeftAlone = (index: number) => index % 3 === 0;

/** The history that the company's reports are computed from. */
export function fill(context: DataContext): void {
  for (const [index, client] of context.people.clients.slice(0, LAST_WITH_HISTORY).entries()) {
    // The 30 days leave room for the draw in `addGoals`: at -31 the earliest day is -24, still
    // before the -20 that ends the range for a neglected client.
    if (index >= FIRST_WITH_GOALS && client.since < -30) addGoals(context, client, index);
    if (index < FIRST_WITH_SESSIONS) continue;
    // One client in six has no sessions. The indexes in `KEEN` must avoid this remainder, or their
    // records would disappear.
    if (index % 6 !== 1) addSessions(context, client, index);
    // No weigh-in may predate the client, so somebody who joined 40 days ago gets 40 days instead
    // of 60.
    if (KEEN.includes(index)) addHistory(context, client, WEIGH_INS, Math.min(60, -client.since));
    // Clients of less than a year only. The invitation goes out five days before they join and is
    // accepted three days before.
    if (client.since > -365) invite(context, client.email, client.trainerId, client.since - 5);
  }
  addLostInvitations(context);
  addScreenTime(context);
  addLeadsTasks(context);
}

function addGoals({ seed, add, people }: DataContext, client: Client, index: number): void {
  const dice = seed.dice('past-goals', index);
  // Even indexes have reached one goal, odd ones two.
  const reached = 1 + (index % 2);
  // Only running contracts can have an overdue goal. Client 11, if active, gets 2 + 1 = 3 goals.
  const overdue = client.active && index % 4 === 3 ? 1 : 0;
  for (let number = 0; number < reached + overdue; number += 1) {
    // Neighbouring entries are used, so a client's goals, three at most, differ from each other.
    // Client 11 takes entries 5, 0 and 1.
    const [title, category, target_value, unit] =
      GOALS[(index + number) % GOALS.length] ?? GOALS[0];
    const id = seed.id('past-goal', index, number);
    const isDone = number < reached;
    // Stays at least a week after joining. For a neglected client it ends 20 days before the last
    // day, so that nothing recent shows up.
    const day = between(dice, client.since + 7, client.until - (isLeftAlone(index) ? 20 : 1));
    const at = seed.instant(day, between(dice, 8, 18), between(dice, 0, 59));
    // A reached goal has its full value and a deadline a week after completion. An overdue one
    // stands at half, with a deadline up to ten days past.
    const goal = {
      id,
      user_id: client.id,
      contract_id: client.contractId,
      title,
      category,
      unit,
      status: isDone ? 'completed' : 'active',
      start_value: 0,
      current_value: isDone ? target_value : target_value / 2,
      target_value,
      entry_date: seed.day(client.since),
      deadline: seed.day(isDone ? day + 7 : -between(dice, 1, 10)),
      completed_at: isDone ? at : null,
      linked_metric_keys: '[]',
      reducer: 'latest',
      goal_kind: 'standard',
      is_primary_race: false,
      created_by: client.trainerId,
      created_at: seed.instant(client.since),
    };
    add('client_goals', goal, at);
    if (!isDone) continue;
    // Completion also leaves a trace in the audit log under the same time and goal id. Every
    // seventh client's is credited to the owner, so trainers aren't the only ones named.
    const entry = {
      id: seed.id('past-goal-completed', index, number),
      table_name: 'client_goals',
      primary_key: { id },
      action: 'UPDATE',
      row_old: { status: 'active' },
      row_new: { status: 'completed' },
      changed_by: index % 7 === 0 ? people.owner.id : client.trainerId,
      changed_at: at,
    };
    add('audit_log', entry, at);
  }
}

/** Sessions in the studio, of which the trainer notes only length, effort and rating. */
function addSessions(context: DataContext, client: Client, index: number): void {
  const { seed, add } = context;
  const dice = seed.dice('studio-sessions', index);
  // Drawn once per client, which gives each a steady rhythm in days.
  const every = between(dice, 2, 6);
  // Every fifth has stopped coming.
  const last = index % 5 === 0 ? Math.min(client.until, -35) : client.until;
  // Covers at most twelve weeks and stops before the last day, so nothing falls on today. With
  // `last` at 0 and a rhythm of 3, the sessions run from -84 to -3.
  for (let day = Math.max(client.since + 1, last - 84); day < last; day += every) {
    const start = seed.time(day, between(dice, 7, 17));
    const duration_minutes = between(dice, 45, 70);
    const completed_at = instantOf(start + duration_minutes * 60_000);
    // Sessions of a neglected client are entered by the client, otherwise the trainer would appear
    // to have been active.
    const session = {
      id: seed.id('studio-session', index, day),
      user_id: client.id,
      client_contract_id: client.contractId,
      name: 'Personal Training',
      status: 'completed',
      scheduled_date: seed.day(day),
      started_at: instantOf(start),
      completed_at,
      duration_minutes,
      overall_rpe: between(dice, 6, 9),
      overall_rating: between(dice, 3, 5),
      pause_periods: [],
      created_by: isLeftAlone(index) ? client.id : client.trainerId,
    };
    const isKeen = KEEN.includes(index);
    // False for all others, and spreading false adds no column.
    const volume = isKeen && { total_volume_kg: topSetsVolume(client, day) };
    // About 15 in 100 are cancelled. Keen clients never cancel, and for them the dice aren't even
    // thrown.
    const isCancelled = !isKeen && dice() < 0.15;
    const cancelled = { status: 'cancelled', overall_rating: null, overall_rpe: null };
    // The cancelled values must come last, because they replace the status and clear both ratings.
    add('workout_sessions', { ...session, ...volume, ...(isCancelled && cancelled) }, completed_at);
    if (isKeen) addTopSets(context, client, session, day, day - every);
  }
}

/**
 * The exercises of the first planned day, used for every session whatever its weekday.
 */
const TOP_SETS = WEEK[0]?.exercises ?? [];

/**
 * Repetitions times load, summed over one set per exercise; a missing load counts as zero. For a
 * man on day -14 that is 540 + 460 + 252 + 840 = 2092 kg.
 */
const topSetsVolume = (client: Client, day: number) =>
  sum(TOP_SETS.map((exercise) => exercise.reps * (loadOn(day, client, exercise) ?? 0)));

/** The heaviest set of each exercise, with loads that keep rising. */
function addTopSets(
  context: DataContext,
  client: Client,
  session: { readonly id: string; readonly completed_at: string },
  day: number,
  previousDay: number,
): void {
  const { seed, add } = context;
  const { completed_at } = session;
  const done = { user_id: client.id, status: 'completed', completed_at };
  for (const [order_index, exercise] of TOP_SETS.entries()) {
    const { key, reps } = exercise;
    const id = seed.id('studio-exercise', session.id, key);
    add(
      'workout_session_exercises',
      {
        id,
        workout_session_id: session.id,
        exercise_id: exerciseId(seed, key),
        exercise_snapshot: { name: EXERCISES[key].en },
        order_index,
        ...done,
      },
      completed_at,
    );
    const set = {
      id: seed.id('studio-set', id),
      workout_session_exercise_id: id,
      set_number: 1,
      actual_reps: reps,
      actual_weight_kg: loadOn(day, client, exercise),
      is_warmup: false,
    };
    add('workout_session_sets', { ...set, ...done }, completed_at);
    // Loads rise only every 14 days, so most sessions bring no record. One on day -12 after one on
    // -15 does, because the step falls on -14.
    if (set.actual_weight_kg !== loadOn(previousDay, client, exercise))
      addRecord(context, client, key, set, completed_at);
  }
}

/** Sessions are added oldest first, so a heavier set replaces the record before it. */
function addRecord(
  { seed, add }: DataContext,
  client: Client,
  key: keyof typeof EXERCISES,
  set: { readonly actual_weight_kg: number | null; readonly actual_reps: number },
  achieved_at: string,
): void {
  // Without a load there is no weight to hold as a record.
  if (set.actual_weight_kg === null) return;
  // The id names client and exercise but not the day, which is what lets a later record take the
  // place of the earlier one.
  const record = {
    id: seed.id('record', client.id, key),
    user_id: client.id,
    exercise_id: exerciseId(seed, key),
    max_weight_kg: set.actual_weight_kg,
    reps_at_max: set.actual_reps,
    achieved_at,
  };
  add('client_personal_records', record, achieved_at);
}

/** Their dashboards list their own tasks, and those about clients go to trainers. */
function addLeadsTasks({ seed, add, people: { owner, manager } }: DataContext): void {
  for (const [index, [title, dueIn]] of LEADS_TASKS.entries()) {
    const id = seed.id('lead-task', index);
    const at = seed.instant(-12, 9);
    // Tasks at index 2 and 5 go to the manager, the other four to the owner.
    const assignee_id = index % 3 === 2 ? manager.id : owner.id;
    // Creator and assignee are the same person, in keeping with the personal scope. The row dates
    // from 12 days ago, before the earliest due date.
    const task = {
      id,
      title,
      description: '',
      status: 'todo',
      priority: 'medium',
      task_scope: 'personal',
      due_date: seed.day(dueIn),
      is_automated: false,
      tags: [],
      creator_id: assignee_id,
    };
    add('tasks', task, at);
    // The assignee is stored in a table of its own, so each task needs this second row.
    add(
      'task_assignments',
      { id: seed.id('lead-task-assignee', index), task_id: id, assignee_id, assigned_at: at },
      at,
    );
  }
}

function invite(
  { seed, add, people }: DataContext,
  email: string,
  trainerId: string,
  day: number,
  status = 'accepted',
): void {
  // The id depends on the address alone, so there is one invitation per address. It expires 14
  // days after sending; an accepted one was answered after two.
  const invitation = {
    id: seed.id('client-invitation', email),
    company_id: people.companyId,
    invited_by: people.owner.id,
    invited_email: email,
    invited_role: 'client',
    status,
    invitation_message: '',
    assigned_trainer_ids: [trainerId],
    assigned_to_manager: null,
    numeric_code: String(between(seed.dice('invitation-code', email), 100_000, 999_999)),
    expires_at: instantOf(seed.time(day + 14, 8)),
    accepted_at: status === 'accepted' ? seed.instant(day + 2) : null,
    sent_count: 1,
  };
  add('invitation_tokens', invitation, seed.instant(day));
}

/** People who never accepted, and people who accepted but signed nothing. */
function addLostInvitations(context: DataContext): void {
  const dice = context.seed.dice('lost-invitations');
  // Numbers 3, 6, 9 and 12 accepted, the other eight expired. The latest was sent 23 days ago, so
  // even its 14 days have run out.
  for (let number = 1; number <= 12; number += 1) {
    const trainer = pick(dice, context.people.trainers);
    const status = number % 3 === 0 ? 'accepted' : 'expired';
    invite(context, `anfrage${number}@mail.example`, trainer.id, -10 - number * 13, status);
  }
}

/**
 * Leads usually have no clients of their own, so their time goes to the three general areas and
 * carries no client id.
 */
function addScreenTime({ seed, documents, people }: DataContext): void {
  const areas = Object.keys(AREA_LABELS);
  for (const [index, { id }] of [people.owner, people.manager, ...people.trainers].entries()) {
    const dice = seed.dice('screen-time', index);
    const clients = people.clients.filter((client) => client.active && client.trainerId === id);
    // Four spans a day for 30 days, from yesterday backwards, at 8, 10, 12 and 14 o'clock. None
    // exceeds 45 minutes, so they cannot overlap. Time in `admin` is never tied to a client.
    const spans = Array.from({ length: 30 * 4 }, (_, number) => {
      const feature_area = pick(dice, clients.length > 0 ? areas : ['analytics', 'admin', 'goals']);
      const isOfClient = clients.length > 0 && feature_area !== 'admin';
      return {
        feature_area,
        client_id: isOfClient ? pick(dice, clients).id : null,
        started_at: seed.instant(-1 - Math.floor(number / 4), 8 + 2 * (number % 4)),
        duration_seconds: between(dice, 300, 2700),
      };
    });
    bookSpans(documents, id, spans);
  }
}
