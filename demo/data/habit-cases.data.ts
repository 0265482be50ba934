/*
 * Adds the rarer cases that the ordinary habit data leave out. Staff get phase templates, and the
 * second client gets habits with unusual schedules and states, a workout plan for an earlier
 * phase, and a record of doses for one habit. Everything hangs together by ids derived from the
 * seed, so no row has to be looked up.
 */
import type { UnknownRecord } from '@shared/core/guards';
import type { Client, DataContext } from './demo-data';

const SYSTEM_HABITS = {
  system_take_supplements: 'Take supplements',
  system_log_meals: 'Log meals',
  system_complete_workout: 'Complete the workout',
  system_log_weight: 'Log weight',
  system_drink_water: 'Drink water',
};

const PHASE_TEMPLATES = [
  ['Definitionsphase', 'cut', { 'Körpergewicht (kg)': -4, 'Taille (cm)': -3.5 }],
  ['Maximalkraft', 'strength', { 'Kniebeuge (kg)': 10, 'Bankdrücken (kg)': 5 }],
  ['Aktive Erholung', 'recovery', {}],
] as const;

/** What the usual habits and phases don't show. */
export function fill(context: DataContext): void {
  addPhaseTemplates(context);
  const [, client] = context.people.clients;
  if (client) addHabitCases(context, client);
}

function addPhaseTemplates({ seed, add, people }: DataContext): void {
  const { owner, manager, trainers } = people;
  // Each member of staff gets a full set of their own, which is why the user's id is part of the
  // template's id.
  for (const { id: user_id } of [owner, manager, ...trainers]) {
    for (const [place, [name, intent, target_outcomes]] of PHASE_TEMPLATES.entries()) {
      add(
        'phases',
        {
          id: seed.id('phase-template', user_id, name),
          user_id,
          created_by: user_id,
          name,
          intent,
          target_outcomes,
          is_template: true,
          start_date: seed.day(-90),
        },
        seed.instant(-90 + place),
      );
    }
  }
}

/** Habits with every schedule and in every state, some of a phase that has ended. */
function addHabitCases(context: DataContext, client: Client): void {
  const { seed, add } = context;
  const ofClient = {
    user_id: client.id,
    client_contract_id: client.contractId,
    created_by: client.trainerId,
  };
  // The given columns come last and replace the defaults, as when 'Weniger Süßes' turns kind from
  // 'build' into 'limit'. The id is made from the name, so names have to differ within a client.
  const addHabit = (name: string, since: number, columns: UnknownRecord) => {
    const id = seed.id('habit', client.id, name);
    add(
      'habits',
      {
        id,
        name,
        start_date: seed.day(since),
        ...ofClient,
        kind: 'build',
        schedule_kind: 'daily',
        timezone: 'Europe/Berlin',
        is_system: false,
        is_active: true,
        ...columns,
      },
      seed.instant(since),
    );
    return id;
  };

  // Derived rather than looked up: its parts have to match those under which the phase itself is
  // added.
  const phase_id = seed.id('phase', client.id, 'Grundlagen');
  const times = ['08:00', '20:00'];
  // The array is joined by commas inside the braces, giving the array literal {08:00,20:00}. The
  // same array goes to addDoses, so the doses fall on the scheduled times.
  const habit_id = addHabit('Atemübung', -120, { phase_id, scheduled_times: `{${times}}` });
  addHabit('Mobilität für die Hüfte', -119, {
    phase_id,
    schedule_kind: 'weekly_target',
    weekly_target_count: 3,
  });
  // Due every other day, and today lies inside its pause, which began two days ago and runs until
  // eleven days from now.
  addHabit('Kalt duschen', -60, {
    schedule_kind: 'rrule',
    rrule_string: 'FREQ=DAILY;INTERVAL=2',
    paused_from: seed.day(-2),
    paused_until: seed.day(11),
  });
  addHabit('Weniger Süßes', -110, {
    kind: 'limit',
    is_active: false,
    archived_at: seed.instant(-30),
  });
  for (const [system_slug, name] of Object.entries(SYSTEM_HABITS))
    addHabit(name, -1, { is_system: true, system_slug });
  add(
    'workout_plans',
    {
      id: seed.id('plan', phase_id),
      name: 'Mobilität',
      phase_id,
      is_template: false,
      published_at: seed.instant(-140),
      ...ofClient,
    },
    seed.instant(-140),
  );

  addDoses(context, client, habit_id, times);
}

function addDoses(
  { seed, add }: DataContext,
  client: Client,
  habit_id: string,
  times: readonly string[],
): void {
  // Keyed by name, not id: ids differ from demo to demo, and the rolls would differ with them.
  const dice = seed.dice('doses', client.name);
  // Runs from day -40 to yesterday, two doses a day and so 80 rows. Today stays open.
  for (let day = -40; day < 0; day += 1) {
    for (const scheduled_time of times) {
      const roll = dice();
      // One roll decides among three outcomes: below 0.6 is completed, from there to below 0.75
      // frozen, the rest missed. A roll of 0.7 is thus frozen.
      const status = roll < 0.6 ? 'completed' : roll < 0.75 ? 'frozen' : 'missed';
      // The time is part of the id, since the two doses of a day would otherwise share one.
      add(
        'habit_completions',
        {
          id: seed.id('dose', habit_id, day, scheduled_time),
          habit_id,
          user_id: client.id,
          scheduled_date: seed.day(day),
          scheduled_time,
          status,
        },
        seed.instant(day, 21),
      );
    }
  }
}
