/*
 * Sets up supplement plans and the doses taken from them, along with cycle data. `fill` writes one
 * template, then gives the active ones among the first nine clients a plan made from the same
 * items; the first two of them also get a history of doses. The second client receives two more
 * plans, one from the phone and one long completed. Plans, items and doses are tied together by
 * ids derived from words, so the words must differ wherever one client has several rows of a kind.
 */
import { HOUR_MS, MINUTE_MS } from '@shared/days/civil-day';
import { formatTimeOfDay } from '@shared/days/time-of-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import { instantOf } from '../clock';
import { currentPhaseId } from './care.data';
import type { Client, DataContext } from './demo-data';
import { TIMEZONE } from './people';
import { between } from './seed';

/**
 * Apart from `times`, every field is spread into the rows of both the template and the plans, so a
 * field added here ends up in both tables.
 */
const ITEMS = [
  { name: 'Vitamin D3', dosage: '2000 IE', amount: 1, unit: 'capsules', times: ['08:00'] },
  { name: 'Magnesium', dosage: '300 mg', amount: 2, unit: 'capsules', times: ['21:00'] },
  { name: 'Kreatin', dosage: null, amount: 5, unit: 'g', times: ['08:00', '16:00'] },
] as const;

const DAILY = 'FREQ=DAILY';

/** A template, the plans of some clients, and what the two featured ones have taken. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  const template_id = seed.id('supplement-template');
  add(
    'supplement_templates',
    {
      id: template_id,
      name: 'Grundversorgung',
      description: 'Für den Winter',
      created_by: people.owner.id,
    },
    seed.instant(-150),
  );
  // Template items carry no times of day, so `times` is taken out before the spread. `addPlan`
  // stores it as `scheduled_times` instead.
  for (const { times: _, ...item } of ITEMS) {
    const id = seed.id('supplement-template-item', item.name);
    add(
      'supplement_template_items',
      { id, template_id, ...item, rrule_string: DAILY },
      seed.instant(-150),
    );
  }
  // The index counts inactive clients too, so "featured" means the first two places of the list
  // and not the first two active clients.
  for (const [index, client] of people.clients.slice(0, 9).entries()) {
    if (client.active) addPlan(context, client, template_id, index < 2);
  }
  for (const client of people.clients.slice(0, 2))
    if (client.gender === 'female') addCycle(context, client);
  const [, second] = people.clients;
  if (!second) return;
  addPhonePlan(context, second);
  addCompletedPlan(context, second);
}

function addPlan(context: DataContext, client: Client, template: string, featured: boolean): void {
  const { seed, add } = context;
  const plan_id = seed.id('supplement-plan', client.id);
  // The later of the two days: a client since day -30 starts then, one since day -400 starts at
  // -90.
  const first = Math.max(client.since, -90);
  const at = seed.instant(first, 7);
  add(
    'supplement_plans',
    {
      id: plan_id,
      user_id: client.id,
      client_contract_id: client.contractId,
      source_template_id: template,
      source_template_name: 'Grundversorgung',
      phase_id: featured ? currentPhaseId(context, client) : null,
      status: 'active',
      start_date: seed.day(first),
      assigned_by: client.trainerId,
      assigned_at: at,
    },
    at,
  );
  for (const { times, ...item } of ITEMS) {
    const plan_item_id = seed.id('supplement-item', client.id, item.name);
    add(
      'supplement_plan_items',
      {
        id: plan_item_id,
        plan_id,
        user_id: client.id,
        ...item,
        rrule_string: DAILY,
        scheduled_times: times,
      },
      at,
    );
    if (!featured) continue;
    // Each item has its own dice, so a new supplement leaves the doses of the others as they are.
    const dice = seed.dice('doses', client.name, item.name);
    for (let day = -89; day < 0; day += 1) {
      for (const scheduled_time of times) {
        const id = seed.id('dose', client.id, item.name, day, scheduled_time);
        const dose = {
          id,
          plan_id,
          plan_item_id,
          user_id: client.id,
          scheduled_date: seed.day(day),
          scheduled_time,
        };
        // Only the hour is read, '08:00' giving 8, so a time such as '08:30' would be due at 8.
        // The roll is made for every dose, taken or not.
        const [roll, hour] = [dice(), Number(scheduled_time.slice(0, 2))];
        // The hours count from the start of the day in TIMEZONE, unlike `seed.instant`, which
        // counts in UTC.
        const due = firstInstantOfDay(seed.day(day), TIMEZONE).getTime() + hour * HOUR_MS;
        // A few doses were skipped on purpose, and some more forgotten.
        if (roll < 0.04)
          add('supplement_completions', { ...dose, status: 'SKIPPED' }, instantOf(due));
        // Also ends the turn of a skipped dose, which has its row by now. A roll of 0.02 writes
        // SKIPPED, 0.10 writes nothing, and 0.50 goes on to a dose taken up to 40 minutes late.
        // That makes about 4, 11 and 85 in 100.
        if (roll < 0.15) continue;
        const completed_at = instantOf(due + between(dice, 0, 40) * MINUTE_MS);
        add('supplement_completions', { ...dose, status: 'COMPLETED', completed_at }, completed_at);
      }
    }
  }
}

/** A plan from the phone, without a contract and with every kind of schedule. */
function addPhonePlan({ seed, add }: DataContext, client: Client): void {
  const own = { user_id: client.id };
  const first = Math.max(client.since, -40);
  const at = seed.instant(first, 7);
  // The extra word keeps this plan apart from the one that `addPlan` may have written for the same
  // client.
  const plan_id = seed.id('supplement-plan', client.id, 'phone');
  add(
    'supplement_plans',
    {
      id: plan_id,
      ...own,
      source_template_name: 'Wettkampfphase',
      status: 'active',
      assigned_at: at,
      start_date: seed.day(first),
    },
    at,
  );
  // The schedules are twice a day, weekly on Saturday, every second day, and fixed dates, of which
  // two are past and one is five days ahead.
  const items = [
    {
      name: 'Caffeine',
      amount: 100,
      unit: 'mg',
      category: 'Training',
      rrule_string: DAILY,
      scheduled_times: ['07:00', '13:00'],
    },
    {
      name: 'Koffein + L-Theanin',
      amount: 1,
      unit: 'capsules',
      category: 'Training',
      comment: 'Je Kapsel 80 mg Koffein und 160 mg L-Theanin',
      rrule_string: 'FREQ=WEEKLY;BYDAY=SA',
      scheduled_times: ['10:00'],
    },
    {
      name: 'Iron',
      amount: 1,
      unit: 'tablets',
      dosage: '14 mg',
      rrule_string: 'FREQ=DAILY;INTERVAL=2',
      scheduled_times: ['19:00'],
    },
    {
      name: 'Melatonin',
      amount: 1,
      unit: 'tablets',
      dosage: '1 mg',
      comment: 'Nur auf Reisen',
      rrule_string: '',
      scheduled_times: ['22:00'],
      specific_dates: [-9, -8, 5].map((day) => seed.day(day)),
    },
  ];
  // The same words as in `addPlan`, so a name must not appear both here and in ITEMS, or two rows
  // would share an id.
  const idOf = (name: string) => seed.id('supplement-item', client.id, name);
  for (const item of items)
    add('supplement_plan_items', { id: idOf(item.name), plan_id, ...own, ...item }, at);
  // Only the caffeine has a history; the other items have a schedule but no completions.
  for (let day = first; day < 0; day += 1) {
    for (const hour of [7, 13]) {
      // The remainder of a negative number is negative or zero in JavaScript, so days -1, -5 and
      // -9 match, while a test for 3 never would.
      const isSkipped = hour === 13 && day % 4 === -1;
      // In UTC: the dose of 07:00 is confirmed at 06:10, which is 07:10 in a zone one hour ahead.
      // A skipped dose is stamped with this time too but gets no `completed_at`.
      const confirmedAt = seed.instant(day, hour - 1, 10);
      add(
        'supplement_completions',
        {
          id: seed.id('dose', client.id, 'Caffeine', day, hour),
          plan_item_id: idOf('Caffeine'),
          scheduled_date: seed.day(day),
          scheduled_time: formatTimeOfDay({ hour, minute: 0 }),
          ...(isSkipped
            ? { status: 'SKIPPED' }
            : { status: 'COMPLETED', completed_at: confirmedAt }),
          plan_id,
          ...own,
        },
        confirmedAt,
      );
    }
  }
}

/**
 * Ran from day -120 to day -100, so it is over before the 90 days of the other plans begin. Its
 * one item has no times of day, and no doses are written for it.
 */
function addCompletedPlan({ seed, add }: DataContext, client: Client): void {
  const own = { user_id: client.id };
  const past = seed.id('supplement-plan', client.id, 'completed');
  add(
    'supplement_plans',
    {
      id: past,
      ...own,
      client_contract_id: client.contractId,
      source_template_name: 'Zinkkur',
      status: 'completed',
      start_date: seed.day(-120),
      end_date: seed.day(-100),
    },
    seed.instant(-100),
  );
  add(
    'supplement_plan_items',
    {
      id: seed.id('supplement-item', client.id, 'Zinc'),
      plan_id: past,
      ...own,
      name: 'Zinc',
      amount: 1,
      unit: 'tablets',
      dosage: '10 mg',
      rrule_string: DAILY,
    },
    seed.instant(-120),
  );
}

function addCycle({ seed, add }: DataContext, client: Client): void {
  const who = { user_id: client.id, client_contract_id: client.contractId, created_by: client.id };
  // The starts are 28 days apart, matching `cycle_length`, and the predicted period at day 26
  // continues the row from -2. Moving one of them means moving them all.
  for (const start of [-86, -58, -30, -2]) {
    // Both ends count, so start + 4 makes five days: -30 to -26. The period that began two days
    // ago isn't over yet and has no end.
    add(
      'cycle_periods',
      {
        id: seed.id('period', client.id, start),
        ...who,
        start_date: seed.day(start),
        end_date: start < -5 ? seed.day(start + 4) : null,
        cycle_length: '28',
        period_length: '5',
        is_predicted: false,
      },
      seed.instant(start, 9),
    );
    add(
      'cycle_logs',
      {
        id: seed.id('cycle-log', client.id, start),
        ...who,
        log_date: seed.day(start),
        flow_intensity: 'medium',
        mood: 'neutral',
      },
      seed.instant(start, 9),
    );
  }
  const lengths = { cycle_length: '28', period_length: '5' };
  const at = seed.instant(-2, 9);
  add('cycle_settings', { id: seed.id('cycle-settings', client.id), ...who, ...lengths }, at);
  add(
    'cycle_periods',
    {
      id: seed.id('period', client.id, 26),
      ...who,
      start_date: seed.day(26),
      end_date: seed.day(30),
      is_predicted: true,
      ...lengths,
    },
    at,
  );
  // Symptoms come in two notations, a JSON array and a plain list with commas. These days must
  // differ from the period starts above, because both kinds of log derive their id from the day.
  const logs = [
    [
      -1,
      {
        flow_intensity: 'heavy',
        mood: 'tired',
        symptoms: '["cramps","fatigue"]',
        basal_temperature: '36.4',
        notes: 'Heute nur spazieren gewesen',
      },
    ],
    [-5, { mood: 'irritable', symptoms: 'bloating, cravings', basal_temperature: '36.9' }],
    [-16, { mood: 'energetic', basal_temperature: '36.6' }],
  ] as const;
  for (const [day, log] of logs) {
    const id = seed.id('cycle-log', client.id, day);
    add('cycle_logs', { id, ...who, log_date: seed.day(day), ...log }, seed.instant(day, 9));
  }
}
