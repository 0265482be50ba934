/*
 * Declares the tables for workout templates, client plans, the workouts and exercises inside them,
 * and progression. Scope climbs by parent links: an exercise leads through workout_id to its
 * workout, that through workout_plan_id to the plan, and the plan holds the client and contract. A
 * link that is renamed or dropped on the way would cut the levels below it off from that scope.
 * Progression rules hang on a plan as well, whereas history rows name their client directly.
 * Templates declare no scope and keep their content in a single json document, apart from the plan
 * tables.
 */
import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** A set is of one type, so each of its marks excludes the others. */
const setTypes = 'is_warmup is_amrap is_dropset is_failure is_rest_pause';
/**
 * Builds one entry for each set type, and each entry holds the full list, its own name included:
 * is_warmup maps to "is_warmup is_amrap is_dropset is_failure is_rest_pause", and so does
 * is_failure. Splitting on exactly one space means the list must stay on one line with single
 * spaces, or a key would come out empty or wrong. The five keys are not columns of
 * workout_exercises, the table that takes this map; workout_templates spells out a different one
 * of its own.
 */
const meanings = Object.fromEntries(setTypes.split(' ').map((type) => [type, setTypes]));

/** Workout templates, the plans made for clients, and how they progress. */
export const workouts = {
  workout_templates: {
    columns: {
      uuid: 'company_id created_by',
      text: 'name description',
      boolean: 'is_template',
      json: 'data',
    },
    documents: 'data',
    meanings: { exercise_id: 'prescription', activity_type: 'prescription' },
    texts: 'name description',
    access: access.staff,
    indexes: ['company_id name'],
  },
  workout_plans: {
    columns: {
      uuid: 'user_id company_id client_contract_id phase_id template_id created_by',
      text: 'name description notes',
      day: 'start_date end_date',
      instant: 'published_at archived_at',
      number: 'version_no',
      boolean: 'is_template is_active',
    },
    texts: 'name description notes end_date',
    since: { archived_at: 'is_active' },
    asks: 'published_at is_active archived_at start_date end_date',
    access: access.coaching,
    indexes: ['user_id client_contract_id'],
    scope: { client: 'user_id', contract: 'client_contract_id', sharedWhen: 'is_template' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  workouts: {
    columns: {
      uuid: 'workout_plan_id user_id company_id',
      text: 'name notes rrule scheduled_time',
      number: 'day_index order_in_day',
      json: 'specific_dates',
    },
    documents: 'specific_dates',
    texts: 'name notes rrule',
    computed: 'day_index order_in_day',
    asks: 'rrule specific_dates scheduled_time deleted_at',
    access: access.coaching,
    indexes: ['workout_plan_id user_id'],
    scope: { parent: ['workout_plan_id', 'workout_plans'] },
  },
  workout_exercises: {
    columns: {
      uuid: 'workout_id exercise_id equipment_variant_id user_id company_id created_by',
      text: 'kind activity_type display_name notes',
      number: 'order_index',
      json: 'prescription',
    },
    documents: 'prescription',
    meanings,
    texts: 'notes',
    // A machine may have levels in place of kilograms.
    together: 'prescription equipment_variant_id exercise_id activity_type',
    computed: 'order_index',
    access: access.coaching,
    scope: { parent: ['workout_id', 'workouts'] },
  },
  progression_rules: {
    columns: {
      uuid: 'workout_plan_id exercise_id company_id created_by',
      text: 'name type exercise_name',
      boolean: 'is_active',
      json: 'config',
    },
    documents: 'config',
    access: access.coaching,
    // A rule without a plan is one of the company's saved rule templates.
    scope: { parent: ['workout_plan_id', 'workout_plans'], sharedWithout: 'workout_plan_id' },
  },
  progression_history: {
    columns: {
      uuid: 'user_id company_id rule_id exercise_id workout_exercise_id',
      text: 'rule_name exercise_name action reasoning hold_reason',
      day: 'date',
      decimal: `old_weight new_weight old_reps new_reps old_sets new_sets weakest_set_reps
        target_reps`,
      boolean: 'was_accepted was_automatic',
    },
    access: access.computed,
    scope: { client: 'user_id' },
    indexes: ['workout_exercise_id created_at'],
    references: { rule_id: 'progression_rules' },
  },
} as const satisfies Record<string, TableDefinition>;
