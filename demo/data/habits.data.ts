/*
 * Adds the company's habit templates and gives habits made from them to active clients among the
 * first fourteen. The first two of the list are the featured ones, with several habits and a past
 * of daily completions; the others get a single habit without any. A template is addressed by its
 * place in the list, which also goes into the ids and dice.
 */
import { currentPhaseId } from './care.data';
import type { Client, DataContext } from './demo-data';
import { between } from './seed';

/**
 * Defaults that each template spreads first and then overrides; '{}' is an empty array literal.
 */
const BASE = {
  kind: 'build',
  schedule_kind: 'daily',
  weekdays: '{}',
  scheduled_times: '{}',
  measurable: false,
  streak_freezes_per_week: 1,
};

const TEMPLATES = [
  {
    ...BASE,
    name: 'Zwei Liter Wasser trinken',
    icon: 'droplet',
    measurable: true,
    metric_key: 'daily_water_ml',
    metric_target_value: 2000,
    metric_target_direction: 'at_least',
  },
  { ...BASE, name: 'Zehn Minuten dehnen', icon: 'stretching', scheduled_times: '{07:00}' },
  { ...BASE, name: 'Kein Bildschirm nach 22 Uhr', icon: 'moon', kind: 'quit' },
  {
    ...BASE,
    name: 'Spaziergang in der Mittagspause',
    icon: 'walk',
    schedule_kind: 'weekdays',
    weekdays: '{1,2,3,4,5}',
  },
] as const;

/** The company's habits, and those that clients live by, with 90 days of the two featured ones. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  for (const template of TEMPLATES) {
    add(
      'company_habit_templates',
      { id: seed.id('habit-template', template.name), created_by: people.owner.id, ...template },
      seed.instant(-200),
    );
  }
  for (const [index, client] of people.clients.slice(0, 14).entries()) {
    if (!client.active) continue;
    for (let place = 0; place < (index < 2 ? 3 : 1); place += 1) {
      // Neighbours start at different templates: client 0 gets places 0, 1 and 2, client 1 gets 1,
      // 2 and 3, and client 5 only place 1.
      addHabit(context, client, (index + place) % TEMPLATES.length, index < 2 ? 90 : 0);
    }
  }
}

function addHabit(context: DataContext, client: Client, place: number, days: number): void {
  const { seed, add } = context;
  const template = TEMPLATES[place];
  if (!template) return;
  const habit_id = seed.id('habit', client.id, place);
  // A habit starts when the client did, but at most 100 days ago.
  const first = Math.max(client.since, -100);
  add(
    'habits',
    {
      id: habit_id,
      user_id: client.id,
      client_contract_id: client.contractId,
      phase_id: days > 0 ? currentPhaseId(context, client) : null,
      timezone: 'Europe/Berlin',
      is_system: false,
      is_active: true,
      start_date: seed.day(first),
      created_by: client.trainerId,
      ...template,
    },
    seed.instant(first),
  );
  if (days === 0) return;

  // Keyed by the client's name, so that two demos with different ids still draw the same history.
  const dice = seed.dice('habit', client.name, place);
  for (let day = -days; day <= -1; day += 1) {
    const weekday = new Date(seed.time(day)).getUTCDay();
    // A weekday habit gets no row at all on Sunday (0) and Saturday (6), rather than a missed one.
    if (template.schedule_kind === 'weekdays' && (weekday === 0 || weekday === 6)) continue;
    const done = dice() < 0.82;
    const at = seed.instant(day, between(dice, 6, 20), between(dice, 0, 59));
    // A missed day still gets a row, with neither completion time nor value. Values are drawn in
    // hundreds: 23 becomes 2300, to be read against the target of 2000.
    add(
      'habit_completions',
      {
        id: seed.id('habit-completion', client.id, place, seed.day(day)),
        habit_id,
        user_id: client.id,
        scheduled_date: seed.day(day),
        status: done ? 'completed' : 'missed',
        completed_at: done ? at : null,
        value_number: done && template.measurable ? between(dice, 18, 28) * 100 : null,
      },
      at,
    );
  }
}
