import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Questionnaires and their answers. */
export const surveys = {
  surveys: {
    columns: {
      uuid: 'company_id client_contract_id created_by',
      text: 'name description survey_type rrule_string',
      day: 'start_date',
      boolean: 'is_active',
      json: 'configuration scheduled_times specific_dates',
    },
    documents: 'configuration scheduled_times specific_dates',
    texts: 'name description rrule_string',
    asks: `configuration rrule_string scheduled_times specific_dates start_date is_active
      deleted_at`,
    access: access.coaching,
    scope: { contract: 'client_contract_id', sharedWithout: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update'],
    indexes: ['company_id name'],
  },
  survey_responses: {
    columns: {
      uuid: 'survey_id user_id company_id',
      text: 'notes',
      instant: 'submitted_at',
      number: 'duration_ms',
      json: 'answers metadata',
    },
    access: access.recorded,
    scope: { client: 'user_id' },
  },
  survey_completions: {
    columns: {
      uuid: 'survey_id user_id company_id response_id',
      text: 'status scheduled_time',
      day: 'scheduled_date',
      instant: 'completed_at',
    },
    access: access.recorded,
    indexes: ['user_id completed_at', 'user_id scheduled_date'],
    scope: { client: 'user_id' },
    references: { response_id: 'survey_responses' },
  },
} as const satisfies Record<string, TableDefinition>;
