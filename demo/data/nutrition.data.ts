import { sum } from '@shared/core/numbers';
import { dayTemplatesFor, legacyMenuFor, menuFor, weeklyPlanData } from '../nutrition/menus';
import { currentPhaseId } from './care.data';
import type { Client, DataContext } from './demo-data';
import { between, pick } from './seed';

interface Food {
  readonly name: string;
  readonly grams: number;
  /** Calories, protein, carbohydrates, fat and fibre of that portion. */
  readonly values: readonly [number, number, number, number, number];
}

const MEALS: readonly (readonly [
  type: string,
  name: string,
  time: string,
  foods: readonly Food[],
])[] = [
  [
    'breakfast',
    'Frühstück',
    '07:30',
    [
      { name: 'Haferflocken mit Beeren', grams: 320, values: [430, 18, 62, 11, 10] },
      { name: 'Vollkornbrot mit Ei', grams: 180, values: [380, 21, 36, 15, 6] },
      { name: 'Skyr mit Nüssen', grams: 260, values: [340, 28, 20, 15, 3] },
    ],
  ],
  [
    'lunch',
    'Mittagessen',
    '12:30',
    [
      { name: 'Hähnchen mit Reis und Brokkoli', grams: 480, values: [640, 48, 72, 14, 7] },
      { name: 'Linsensuppe', grams: 450, values: [520, 27, 68, 12, 16] },
      { name: 'Lachs mit Kartoffeln', grams: 430, values: [690, 41, 48, 34, 6] },
    ],
  ],
  [
    'dinner',
    'Abendessen',
    '19:00',
    [
      { name: 'Omelett mit Gemüse', grams: 340, values: [460, 31, 12, 30, 5] },
      { name: 'Vollkornnudeln mit Linsenbolognese', grams: 420, values: [610, 29, 88, 13, 15] },
      { name: 'Salat mit Feta', grams: 350, values: [420, 18, 16, 31, 6] },
    ],
  ],
  [
    'other',
    'Pre-Workout',
    '16:00',
    [
      { name: 'Apfel mit Mandeln', grams: 180, values: [240, 6, 24, 14, 6] },
      { name: 'Eiweißshake', grams: 330, values: [190, 30, 9, 3, 1] },
    ],
  ],
];

const TARGETS = { calories: 2300, protein: 150, carbs: 250, fat: 75, fiber: 30, water: 2.5 };

const TEMPLATES = [
  ['Ausgewogen abnehmen', 'Weight Loss', 1900],
  ['Muskelaufbau', 'Muscle Gain', 2900],
  ['Viel Eiweiß', 'High Protein', 2300],
  ['Grundplan 2024', 'General', 2100],
] as const;

/** Still in the format of an older editor. */
const LEGACY_TEMPLATE = TEMPLATES[3][0];

/** Templates, the plans of some clients, and 90 days of two diaries. */
export function fill(context: DataContext): void {
  const { seed, add, people } = context;
  for (const [name, category, calories] of TEMPLATES) {
    const carbs_g = Math.round((calories - 4 * 150 - 9 * 70) / 4);
    const macros = { calories, protein_g: 150, carbs_g, fat_g: 70 };
    const id = seed.id('nutrition-template', name);
    const idOf = (...parts: (string | number)[]) => seed.id(id, ...parts);
    const data =
      name === LEGACY_TEMPLATE
        ? { macros, meals: legacyMenuFor(calories, idOf) }
        : {
            macros,
            meals: menuFor(calories, idOf),
            day_templates: dayTemplatesFor(calories, idOf),
          };
    add(
      'nutrition_templates',
      { id, created_by: people.owner.id, name, category, description: null, data },
      seed.instant(-220),
    );
  }
  const planned = people.clients.filter(({ active }) => active).slice(0, 10);
  const weekly = planned.findLast(({ trainerId }) => trainerId === planned[0]?.trainerId);
  for (const client of planned) addPlan(context, client, client === weekly);
  for (const client of people.clients.slice(0, 2)) {
    addDiary(context, client);
    addSchedules(context, client);
  }
  // One client gave the diary up last week.
  const lapsed = people.clients[4];
  if (lapsed) addDiary(context, lapsed, -27, -6);
}

const mealId = ({ seed }: DataContext, client: Client, type: string) =>
  seed.id('meal', client.id, type);

function addPlan(context: DataContext, client: Client, isWeekly: boolean): void {
  const { seed, add, people } = context;
  const meals = MEALS.map(([type, name, time, [food]]) => {
    const [calories, protein_g, carbs_g, fat_g, fiber_g] = food?.values ?? [];
    return {
      id: mealId(context, client, type),
      name,
      time,
      calories,
      protein_g,
      carbs_g,
      fat_g,
      fiber_g,
    };
  });
  const featured = people.clients.indexOf(client) < 2;
  const first = Math.max(client.since, -95);
  const weekly = isWeekly && {
    name: 'Defizit im Wochenrhythmus',
    description: 'Moderates Defizit, Eiweiß auf vier Mahlzeiten verteilt',
    source_template_id: null,
    data: weeklyPlanData(seed.day(9), (...parts) => seed.id('meal', client.id, ...parts)),
  };
  add(
    'nutrition_plans',
    {
      id: seed.id('nutrition-plan', client.id),
      user_id: client.id,
      client_contract_id: client.contractId,
      source_template_id: seed.id('nutrition-template', TEMPLATES[2][0]),
      phase_id: featured ? currentPhaseId(context, client) : null,
      name: 'Viel Eiweiß',
      is_active: true,
      is_template: false,
      start_date: seed.day(first),
      activity_allowance_mode: 'off',
      activity_allowance_percent: 100,
      data: { type: 'single-day', ...TARGETS, meals },
      created_by: client.trainerId,
      ...weekly,
    },
    seed.instant(first),
  );
}

/** What a client logged. The same for every caller, so that summaries can follow the diary. */
export function* diaryOf({ seed }: DataContext, client: Client, first = -89, last = 0) {
  const dice = seed.dice('diary', client.name);
  for (let day = first; day <= last; day += 1) {
    const meals = MEALS.flatMap(([meal_type, , entry_time, foods]) => {
      const hour = Number(entry_time.slice(0, 2));
      if (dice() < 0.12 || seed.time(day, hour) > seed.now.getTime()) return [];
      const food = pick(dice, foods);
      return {
        day,
        meal_type,
        entry_time,
        food,
        at: seed.instant(day, hour, between(dice, 0, 59)),
      };
    });
    // A day with every meal logged comes close to the target; the others fall short.
    const aim = TARGETS.calories + between(seed.dice('appetite', client.name, day), -90, 90);
    const size =
      meals.length < MEALS.length ? 1 : aim / sum(meals.map(({ food }) => food.values[0]));
    yield* meals.map((meal) => ({ ...meal, food: resized(meal.food, size) }));
  }
}

function resized(
  { name, grams, values: [kcal, protein, carbs, fat, fibre] }: Food,
  size: number,
): Food {
  const of = (amount: number) => Math.round(amount * size);
  return { name, grams: of(grams), values: [of(kcal), of(protein), of(carbs), of(fat), of(fibre)] };
}

function addDiary(context: DataContext, client: Client, first?: number, last?: number): void {
  const { seed, add } = context;
  for (const { day, meal_type, entry_time, food, at } of diaryOf(context, client, first, last)) {
    const [calories, protein_g, carbs_g, fat_g, fiber_g] = food.values;
    add(
      'nutrition_entries',
      {
        id: seed.id('diary', client.id, day, meal_type),
        user_id: client.id,
        client_contract_id: client.contractId,
        entry_date: seed.day(day),
        entry_time,
        meal_type,
        plan_meal_id: mealId(context, client, meal_type),
        food_name: food.name,
        portion_size: `${food.grams}g`,
        ...{ calories, protein_g, carbs_g, fat_g, fiber_g },
        source: 'manual',
        is_favorite: false,
        created_by: client.id,
      },
      at,
    );
  }
}

function addSchedules({ seed, add }: DataContext, client: Client): void {
  const meal_schedule_id = seed.id('meal-schedule', client.id);
  add(
    'meal_schedules',
    {
      id: meal_schedule_id,
      user_id: client.id,
      client_contract_id: client.contractId,
      scheduled_date: seed.day(-30),
      scheduled_time: '10:00',
      recurrence_rule: 'FREQ=DAILY',
      name: 'Shake nach dem Training',
      meal_type: 'snack',
      servings: 1,
      is_completed: false,
      reminder_enabled: true,
    },
    seed.instant(-30),
  );
  for (let day = -29; day < 0; day += 2) {
    const at = seed.instant(day, 10, 20);
    const id = seed.id('meal-completion', client.id, day);
    add(
      'meal_schedule_completions',
      {
        id,
        meal_schedule_id,
        user_id: client.id,
        status: 'completed',
        scheduled_date: seed.day(day),
        completed_at: at,
      },
      at,
    );
  }
}
