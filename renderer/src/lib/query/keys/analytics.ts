/*
 * Builds the cache keys of computed analytics: arrays beginning with 'analytics', then a family,
 * then whatever the figures depend on. Refreshing works by prefix, so a shorter key such as
 * client(id) reaches the longer ones that start with the same parts. The order of the parts
 * therefore matters, and absent arguments keep their place because key writes them as null.
 */
import { type Id, key } from './key';

/** Computed figures. Changes of the tables they are computed from refresh the first three roots. */
export const analytics = {
  all: () => key('analytics'),
  clients: () => key('analytics', 'client'),
  client: (clientId: Id) => key('analytics', 'client', clientId),
  // clientId stands directly after the family so that client(clientId) is a prefix; the other ids,
  // the options and the identity follow, and a difference in one of them gives a separate entry.
  clientScoped: (
    clientId: Id,
    userId: Id,
    companyId: Id,
    sessionCompanyId: Id,
    options: unknown,
    identity: string,
  ) => key('analytics', 'client', clientId, userId, companyId, sessionCompanyId, options, identity),
  highlights: (clientId: Id, identity: string) =>
    key('analytics', 'client', clientId, 'highlights', identity),
  portfolios: () => key('analytics', 'portfolio'),
  portfolio: (trainerId: Id, companyId: Id) => key('analytics', 'portfolio', trainerId, companyId),
  portfolioScoped: (trainerId: Id, companyId: Id, options: unknown, identity: string) =>
    key('analytics', 'portfolio', trainerId, companyId, options, identity),
  // Lies below portfolios(), with the word rollup where portfolio has the trainer's id, so
  // refreshing all portfolios takes the rollups along but refreshing one trainer's doesn't.
  rollup: (kind: string, companyId: Id, userId: Id, options: unknown) =>
    key('analytics', 'portfolio', 'rollup', kind, companyId, userId, options),
  trainerActions: (trainerId: Id, companyId: Id) =>
    key('analytics', 'portfolio', 'trainer-actions', trainerId, companyId),
  trainerTime: (trainerId: Id, companyId: Id) =>
    key('analytics', 'portfolio', 'trainer-time', trainerId, companyId),
  // A family of its own: parts are compared whole, so portfolios() doesn't reach
  // 'portfolio-exercises'.
  portfolioExerciseLists: () => key('analytics', 'portfolio-exercises'),
  portfolioExercises: (trainerId: Id, companyId: Id, identity: string) =>
    key('analytics', 'portfolio-exercises', trainerId, companyId, identity),
  surveyMetrics: (clientId: Id, companyId: Id) =>
    key('analytics', 'survey-metrics', clientId, companyId),
  // Without days the key ends in null, so surveyPortfolio('c') and surveyPortfolio('c', 30) are
  // two entries and neither is a prefix of the other.
  surveyPortfolio: (companyId: Id, days?: number) =>
    key('analytics', 'survey-metrics', 'portfolio', companyId, days),

  churn: (companyId: Id, limit?: number) => key('analytics', 'churn', companyId, limit),
  staffActivity: (filters: unknown) => key('analytics', 'staff', 'activity', filters),
  staffComparison: (days: number) => key('analytics', 'staff', 'comparison', days),
  staffManagers: (days: number) => key('analytics', 'staff', 'managers', days),
  staffJob: (jobType: string, config: unknown) => key('analytics', 'staff', 'job', jobType, config),
  connectivity: () => key('analytics', 'connectivity'),

  goalProgressBridge: (clientId: Id, companyId: Id) =>
    key('analytics', 'goal-progress', clientId, companyId),
  goalRollups: () => key('analytics', 'goals'),
  goalCategories: () => key('analytics', 'goals', 'categories'),
  goalsByManager: (filters: unknown) => key('analytics', 'goals', 'manager', filters),
  goalsByTrainer: (filters: unknown, managerId?: Id) =>
    key('analytics', 'goals', 'trainer', filters, managerId),
  goalsByClient: (filters: unknown, trainerId?: Id) =>
    key('analytics', 'goals', 'client', filters, trainerId),
  goalCompletionEvents: (filters: unknown, scope: unknown, limit: number) =>
    key('analytics', 'goals', 'events', filters, scope, limit),

  jobs: () => key('analytics', 'jobs'),
  // Has 'job' as its second part, not 'jobs', so a refresh by jobs() leaves it alone.
  scopedJob: (jobId: Id, userId: Id, companyId: Id, role: Id, expectedClientId: Id) =>
    key('analytics', 'job', jobId, userId, companyId, role, expectedClientId),
  presets: () => key('analytics', 'presets'),
};
