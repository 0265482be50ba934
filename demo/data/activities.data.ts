import type { Client, DataContext } from './demo-data';
import { WEEK, workoutId } from './plans.data';

/** Each is planned for one day, counted from the last Saturday. */
const ACTIVITIES = [
  { name: 'Lockerer Lauf', type: 'running', day: -7, minutes: 40, fate: 'recorded' },
  { name: 'Radrunde', type: 'cycling', day: -14, minutes: 75, fate: 'ticked' },
  { name: 'Schwimmen', type: 'swimming', day: 14, minutes: 30, fate: 'open' },
] as const;

type Activity = (typeof ACTIVITIES)[number];

/** The featured clients' endurance plan, what became of it, and a workout that they broke off. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  const saturday = -1 - new Date(seed.time(0)).getUTCDay();
  for (const client of people.clients.slice(0, 2)) {
    const plan = {
      id: seed.id('activity-plan', client.id),
      user_id: client.id,
      client_contract_id: client.contractId,
      name: 'Wochenende draußen',
      start_date: seed.day(saturday - 21),
      end_date: seed.day(saturday + 28),
      // Before the strength plan, which stays the client's newest.
      published_at: seed.instant(-99),
      is_template: false,
      is_active: true,
      created_by: client.trainerId,
    };
    add('workout_plans', plan, plan.published_at);
    for (const activity of ACTIVITIES)
      addActivity(context, client, plan.id, activity, saturday + activity.day);
    addAbandoned(context, client, saturday - 4);
  }
}

function addActivity(
  { seed, add }: DataContext,
  client: Client,
  workout_plan_id: string,
  activity: Activity,
  day: number,
): void {
  const { name, type: activity_type, minutes, fate } = activity;
  const idOf = (what: string) => seed.id(`activity-${what}`, client.id, name);
  const [user_id, workout_id, planned] = [client.id, idOf('workout'), seed.instant(-99)];
  add(
    'workouts',
    {
      id: workout_id,
      workout_plan_id,
      user_id,
      name,
      day_index: ACTIVITIES.indexOf(activity),
      order_in_day: 0,
      specific_dates: [seed.day(day)],
    },
    planned,
  );
  const prescription = { sets: [{ duration_seconds: minutes * 60, hr_zone: 2 }] };
  add(
    'workout_exercises',
    {
      id: idOf('entry'),
      workout_id,
      user_id,
      kind: 'activity',
      activity_type,
      order_index: 0,
      prescription,
    },
    planned,
  );
  if (fate !== 'open') addRecording({ seed, add }, client, activity, day, idOf);
}

/** The sensor's recording, and the session that the client ticked off with it. */
function addRecording(
  { seed, add }: Pick<DataContext, 'seed' | 'add'>,
  client: Client,
  { name, type: activity_type, minutes, fate }: Activity,
  day: number,
  idOf: (what: string) => string,
): void {
  const user_id = client.id;
  const [started_at, end] = [seed.instant(day, 9), seed.instant(day, 9, minutes)];
  const recording = {
    id: idOf('recording'),
    user_id,
    title: name,
    activity_type,
    source_type: 'health_connect',
    started_at,
    ended_at: end,
    duration_s: minutes * 60,
  };
  if (fate === 'recorded') {
    add(
      'external_workouts',
      { ...recording, matched_entry_id: idOf('entry'), distance_m: 6800, avg_hr: 141 },
      end,
    );
    return;
  }
  const done = { user_id, status: 'completed', started_at, completed_at: end };
  add(
    'workout_sessions',
    {
      id: idOf('session'),
      client_contract_id: client.contractId,
      workout_id: idOf('workout'),
      scheduled_date: seed.day(day),
      duration_minutes: minutes,
      ...done,
    },
    end,
  );
  add(
    'workout_session_exercises',
    {
      id: idOf('tick'),
      workout_session_id: idOf('session'),
      planned_exercise_id: idOf('entry'),
      exercise_snapshot: { name },
      order_index: 0,
      ...done,
    },
    end,
  );
  add(
    'external_workouts',
    {
      ...recording,
      matched_session_id: idOf('session'),
      distance_m: 28_400,
      elevation_gain_m: 210,
    },
    end,
  );
}

function addAbandoned(context: DataContext, client: Client, day: number): void {
  const { seed, add } = context;
  add(
    'workout_sessions',
    {
      id: seed.id('abandoned-session', client.id),
      user_id: client.id,
      client_contract_id: client.contractId,
      workout_id: WEEK[0] && workoutId(context, client, WEEK[0]),
      status: 'abandoned',
      started_at: seed.instant(day, 17),
      duration_minutes: 6,
      notes: 'Das Knie hat schon beim Aufwärmen gezwickt.',
    },
    seed.instant(day, 17, 6),
  );
}
