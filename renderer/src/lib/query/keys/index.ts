import { analytics } from './analytics';
import * as clients from './clients';
import * as company from './company';
import { entity } from './entity';
import { intakeKeys } from './intake-keys';
import * as training from './training';
import * as work from './work';

export type { QueryKey } from './key';

/**
 * Every key of the query cache, so that a refresh finds all queries it concerns:
 * - queries of mirrored rows begin with `entity` and the entity's name, others with their family;
 * - one key holds one shape of value; a second view of the same value is a `select`;
 * - whatever a query takes from its surroundings is part of its key.
 */
export const queryKeys = {
  entity,
  analytics,
  intake: intakeKeys,
  ...clients,
  ...company,
  ...training,
  ...work,
};
