/*
 * Builds the cache keys for workouts, exercises, habits, programs, nutrition, recipes and
 * medication. Rows the mirror holds go under 'entity' through entityKeys, so changes of their
 * tables reach them; other results start with a family name. Some groups mix both, so refreshing
 * nutrition.all(), for example, doesn't touch nutrition.plans().
 */
import { entityKeys, type Id, key } from './key';

const workoutTemplates = entityKeys('workoutTemplates');
const exerciseRows = entityKeys('exercises');
const habitTemplates = entityKeys('companyHabitTemplates');
const nutritionTemplates = entityKeys('nutritionTemplates');

/** Templates, plans and sessions are mirrored rows; what is computed from them is `workouts`. */
export const workouts = {
  all: entityKeys('workouts').all,
  // The argument is ignored: templates({ a: 1 }) and templates() are the same key, so queries
  // using it have to hold the same value.
  templates: (_params?: unknown) => workoutTemplates.all(),
  templateDetail: workoutTemplates.detail,
  plans: entityKeys('workoutPlans').all,
  sessions: entityKeys('workoutSessions').all,
  derived: () => key('workouts'),
  compliance: (contractId: Id, from: string, to: string) =>
    key('workouts', 'compliance', contractId, from, to),
  // The request is spread into single parts, so their number and order matter; an undefined one
  // stays in place as null.
  progression: (contractId: Id, ...request: readonly unknown[]) =>
    key('workouts', 'progression', contractId, ...request),
};

export const exercises = {
  ...exerciseRows,
  // The read part separates pages, details and names, which would otherwise share an entry for
  // equal scope and request.
  catalog: (read: 'page' | 'details' | 'names', scope: unknown, request: unknown) =>
    key(...exerciseRows.all(), 'catalog', read, scope, request),
  alternatives: (id: Id) => key(...exerciseRows.all(), 'alternatives', id),
};

export const exerciseMetricOverride = {
  all: () => key('exerciseMetricOverride'),
  ofClient: (clientId: Id) => key('exerciseMetricOverride', clientId),
};

export const catalogCapabilities = { all: () => key('catalogCapabilities') };

export const habits = {
  all: entityKeys('habits').all,
  templates: habitTemplates.all,
  templateDetail: habitTemplates.detail,
};

export const phases = entityKeys('phases');

export const programs = {
  all: () => key('programs'),
  catalog: () => key('programs', 'catalog'),
  adoptions: (actorScope: string, contractId: Id) =>
    key('programs', 'adoptions', actorScope, contractId),
  preview: (operationId: string) => key('programs', 'preview', operationId),
};

export const programStudio = {
  library: (actorId: Id, companyId: Id, list: 'templates' | 'pending') =>
    key('programStudio', 'library', actorId, companyId, list),
  decisions: (actorId: Id, companyId: Id, instanceId: Id) =>
    key('programStudio', 'decisions', actorId, companyId, instanceId),
  all: () => key('programStudio'),
  /** Without an owner it reaches all that only this device has, assigned programs' drafts as well. */
  drafts: (...owner: [actorId: Id, companyId: Id] | []) => key('programStudio', 'local', ...owner),
  targets: (actorId: Id, companyId: Id, clientId: Id) =>
    key('programStudio', 'targets', actorId, companyId, clientId),
  /** Where the client's calendar has an assigned program. */
  calendar: (actorId: Id, companyId: Id, instanceId: Id) =>
    key('programStudio', 'calendar', actorId, companyId, instanceId),
  instances: (actorId: Id, companyId: Id, scope: string, contractId: Id) =>
    key('programStudio', 'instances', actorId, companyId, scope, contractId),
  // drafts() without an owner gives 'programStudio', 'local'; actor and company follow in the same
  // order as in its owner tuple, so drafts(actorId, companyId) is a prefix of this key. The
  // revision comes last and gives each revision an entry of its own.
  localInstance: (
    actorId: Id,
    companyId: Id,
    scope: string,
    contractId: Id,
    instanceId: Id,
    revision: number,
  ) => key(...programStudio.drafts(), actorId, companyId, scope, contractId, instanceId, revision),
};

export const nutrition = {
  all: () => key('nutrition'),
  templates: nutritionTemplates.all,
  templateDetail: nutritionTemplates.detail,
  plans: entityKeys('nutritionPlans').all,
  // The defaults are filled in before the key is built, so foodSearch('egg', 20) and
  // foodSearch('egg', 20, 'DE') share one entry.
  foodSearch: (query: string, limit: number, country = 'DE', category = '') =>
    key('nutrition', 'food', query, limit, country, category),
  clientFoodMarket: (contractId: Id) => key('nutrition', 'clientFoodMarket', contractId),
};

export const recipes = {
  list: (companyId: Id, kind: 'company' | 'client') => key('recipes', companyId, kind),
};

type MedicationWindow = [userId: Id, companyId: Id, clientId: Id, from: string, to: string];

/**
 * Each of the three sits below its own table's entity, so a change of completions refreshes those
 * without matching plans or items.
 */
export const medication = {
  plans: (...window: MedicationWindow) =>
    key(...entityKeys('supplementPlans').all(), 'medication', ...window),
  items: (...window: MedicationWindow) =>
    key(...entityKeys('supplementPlanItems').all(), 'medication', ...window),
  completions: (...window: MedicationWindow) =>
    key(...entityKeys('supplementCompletions').all(), 'medication', ...window),
};
