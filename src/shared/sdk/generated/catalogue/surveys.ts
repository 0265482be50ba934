import { access } from '../access';
import type { TableDefinition } from '../table-definition';

/** Questionnaires and their answers. */
export const surveys = {
  surveys: {
    access: access.coaching,
    scope: { contract: 'client_contract_id', sharedWithout: 'client_contract_id' },
    silos: ['staff'],
    writes: ['create', 'update'],
  },
  survey_responses: { access: access.recorded, scope: { client: 'user_id' } },
  survey_completions: { access: access.recorded, scope: { client: 'user_id' } },
} as const satisfies Record<string, TableDefinition>;
