/*
 * Declares, as plain data joined at module load, the tables for supplement templates, supplement
 * plans and cycle tracking. Templates hang together through template_id and carry no client scope,
 * while a plan names its client and contract and its items reach both through plan_id. Completions
 * point at the plan and the plan item, and also hold user_id themselves. The cycle tables stand
 * apart from the plans and are scoped by client and contract directly. Column lists are strings of
 * names separated by whitespace, so a renamed column has to change in each list that repeats it,
 * including the shared constants.
 */
import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/**
 * Text columns shared by template items and plan items, so both describe a product in the same
 * words. The amount is missing because both tables declare it under decimal; plan items append
 * category after a space, which keeps the last name and the new one apart.
 */
const product = 'name brand dosage unit comment rrule_string';
/** Five capsules a week must not become five a day, nor a dose of magnesium one of zinc. */
const dose = 'name brand amount unit dosage rrule_string';
/**
 * Extends the dose with the two json columns that plan items have and template items lack, which
 * is why template items use the shorter list. Plan items use it twice: as it stands for together,
 * and with deleted_at appended for asks, so a name added here reaches both.
 */
const datedDose = `${dose} scheduled_times specific_dates`;

/** Supplements, medication and the cycle. */
export const supplements = {
  supplement_templates: {
    columns: { uuid: 'company_id created_by', text: 'name description' },
    texts: 'name description',
    access: access.staff,
    indexes: ['company_id name'],
  },
  supplement_template_items: {
    columns: { uuid: 'template_id company_id created_by', text: product, decimal: 'amount' },
    texts: 'comment',
    together: dose,
    access: access.staff,
    indexes: ['template_id name'],
    references: { template_id: 'supplement_templates' },
    partOf: 'template_id',
  },
  supplement_plans: {
    columns: {
      uuid: `user_id company_id client_contract_id source_template_id phase_id assigned_by
        created_by`,
      text: 'source_template_name status notes',
      day: 'start_date end_date',
      instant: 'assigned_at archived_at',
    },
    words: { status: ['active', 'completed', 'archived'] },
    texts: 'notes end_date',
    since: { archived_at: 'status', end_date: 'status' },
    asks: 'status start_date end_date',
    access: access.coaching,
    indexes: ['user_id client_contract_id', 'user_id updated_at'],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
    embeds: { items: ['supplement_plan_items', 'plan_id'] },
  },
  supplement_plan_items: {
    columns: {
      uuid: 'plan_id user_id company_id created_by',
      text: `${product} category`,
      decimal: 'amount',
      json: 'scheduled_times specific_dates',
    },
    texts: 'comment',
    together: datedDose,
    asks: `${datedDose} deleted_at`,
    access: access.coaching,
    indexes: ['plan_id name', 'user_id'],
    scope: { parent: ['plan_id', 'supplement_plans'] },
  },
  supplement_completions: {
    columns: {
      uuid: 'plan_id plan_item_id user_id company_id',
      text: 'scheduled_time status notes',
      day: 'scheduled_date',
      instant: 'completed_at',
    },
    access: access.recorded,
    indexes: ['user_id scheduled_date'],
    scope: { client: 'user_id', parent: ['plan_id', 'supplement_plans'] },
    references: { plan_item_id: 'supplement_plan_items' },
    softDelete: false,
    silos: ['staff'],
    writes: ['create'],
  },
  cycle_periods: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      // The two lengths are numbers that travel as text.
      text: 'cycle_length period_length notes',
      day: 'start_date end_date',
      boolean: 'is_predicted',
    },
    access: access.recorded,
    indexes: ['user_id start_date'],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update', 'delete'],
  },
  cycle_logs: {
    columns: {
      uuid: 'user_id company_id client_contract_id created_by',
      text: 'flow_intensity symptoms mood basal_temperature cervical_mucus notes',
      day: 'log_date',
    },
    access: access.recorded,
    indexes: ['user_id log_date'],
    scope: { client: 'user_id', contract: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create'],
  },
  // Its further columns are the client app's own.
  cycle_settings: {
    access: access.recorded,
    scope: { client: 'user_id', contract: 'client_contract_id' },
  },
} as const satisfies Record<string, TableDefinition>;
