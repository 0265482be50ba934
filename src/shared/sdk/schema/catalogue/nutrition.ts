/*
 * Defines the tables for nutrition templates, clients' plans, the diary, scheduled meals with
 * their completions, pantry items and recipes. Templates and plans both spread `diet`, so the
 * rules for their `data` document are kept in one place and a change to them reaches both. Access
 * differs by who writes: templates and recipes stay with staff, clients only read plans, clients
 * and staff both write the diary, meal schedules and pantry, and staff only view completions.
 * Diary entries list just 'create' and 'delete' as writes, while plans and meal schedules list
 * 'update' too.
 */
import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** The same kind of day has these targets under two sets of names. */
const energy = { protein: 4, protein_g: 4, carbs: 4, carbs_g: 4, fat: 9, fat_g: 9 } as const;

/**
 * Goes into `food` and from there into the `meanings` of `food_id`, `unit` and `quantity`, so a
 * name added here counts for all three, in templates and plans alike. It must stand above `food`,
 * whose text is built when the module loads. `fiber_g` belongs to the food but has no factor in
 * `energy`, so it adds nothing to the calories: 30 of protein, 40 of carbs and 10 of fat give 120
 * + 160 + 90 = 370, whatever the fiber.
 */
const nutrients = 'calories protein_g carbs_g fat_g fiber_g';
/** An amount says nothing of another food or unit, nor do its nutrients. */
const food = `food_id name brand source barcode unit quantity basis ${nutrients}`;

/** The meals and the targets of a plan's days. */
const diet = {
  documents: 'data',
  meanings: { type: 'days', food_id: food, unit: food, quantity: food },
  sums: { calories: energy },
} as const;

/** Nutrition templates and plans, meals and the client's diary. */
export const nutrition = {
  nutrition_templates: {
    columns: { uuid: 'company_id created_by', text: 'name description category', json: 'data' },
    ...diet,
    texts: 'name description',
    access: access.staff,
    indexes: ['company_id name', 'company_id category name'],
  },
  nutrition_plans: {
    columns: {
      uuid: 'user_id company_id client_contract_id source_template_id phase_id created_by',
      text: 'name description activity_allowance_mode rrule_string',
      day: 'start_date end_date schedule_start',
      number: 'activity_allowance_percent',
      boolean: 'is_active is_template',
      json: 'data scheduled_times specific_dates',
    },
    ...diet,
    texts: 'name description end_date',
    asks: 'is_active start_date end_date data activity_allowance_mode activity_allowance_percent',
    access: access.coaching,
    indexes: [
      'user_id client_contract_id',
      'client_contract_id created_at',
      'start_date',
      'is_active client_contract_id is_template',
    ],
    scope: { client: 'user_id', contract: 'client_contract_id', sharedWhen: 'is_template' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  nutrition_entries: {
    columns: {
      uuid: 'user_id company_id client_contract_id photo_media_id created_by',
      text: 'entry_time meal_type plan_meal_id food_id food_name barcode notes source photo_url',
      day: 'entry_date logged_date',
      instant: 'consumed_at',
      decimal: 'calories protein_g carbs_g fat_g fiber_g sugar_g',
      boolean: 'is_favorite',
      // Older rows hold a bare number of grams instead of a text with its unit.
      json: 'portion_size',
    },
    access: access.recorded,
    indexes: ['user_id entry_date'],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'delete'],
  },
  meal_schedules: {
    columns: {
      uuid: `user_id company_id client_contract_id recurrence_group_id meal_template_id
        created_by`,
      text: 'name meal_type scheduled_time recurrence_rule notes',
      day: 'scheduled_date',
      instant: 'completed_at',
      number: 'reminder_minutes_before',
      decimal: 'servings',
      boolean: 'is_completed reminder_enabled',
    },
    texts: 'name notes',
    since: { completed_at: 'is_completed' },
    access: access.recorded,
    indexes: ['user_id scheduled_date'],
    scope: { client: 'user_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  meal_schedule_completions: {
    columns: {
      uuid: 'meal_schedule_id user_id company_id',
      text: 'status notes',
      day: 'scheduled_date',
      instant: 'completed_at',
    },
    access: access.logged,
    indexes: ['user_id scheduled_date'],
    scope: { client: 'user_id' },
    silos: ['staff'],
    references: { meal_schedule_id: 'meal_schedules' },
  },
  pantry_items: { access: access.recorded, scope: { client: 'user_id' }, silos: ['staff'] },
  company_recipes: { access: access.staff, fullMirror: false },
} as const satisfies Record<string, TableDefinition>;
