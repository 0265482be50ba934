/*
 * Builds the cache keys for client data: workspace, activity feed, calendar, media, groups and
 * activity energy. Keys run from the general to the particular, and a refresh by a shorter key
 * reaches the longer ones that begin with it. The position of a part thus decides what a refresh
 * finds, and moving one changes that without a type error. Client groups are built on entityKeys
 * and so follow their mirrored rows; the others begin with plain family names.
 */
import { entityKeys, type Id, key } from './key';

/** What one client's workspace and the roster read. The client's id always comes third. */
export const clients = {
  all: () => key('clients'),
  detail: (clientId: Id) => key('clients', 'detail', clientId),
  contracts: (clientId: Id) => key('clients', 'contracts', clientId),
  activeContract: (clientId: Id) => key('clients', 'activeContract', clientId),
  courseProgress: (clientId: Id) => key('clients', 'courseProgress', clientId),
  notes: (clientId: Id) => key('clients', 'notes', clientId),
  goals: (clientId: Id) => key('clients', 'goals', clientId),
  dashboardPreset: (clientId: Id) => key('clients', 'dashboardPreset', clientId),
  files: (clientId: Id) => key('clients', 'files', clientId),

  // Prefix of the history, latest and logPermission keys below, which insert their word after the
  // client's id; refreshing it covers all three for that client.
  progress: (clientId: Id) => key('clients', 'progress', clientId),
  // The caller has to sort the metric keys: ['a', 'b'] and ['b', 'a'] would be two cache entries
  // for the same history.
  progressHistory: (clientId: Id, companyId: Id, userId: Id, sortedKeys: readonly string[]) =>
    key('clients', 'progress', clientId, 'history', companyId, userId, sortedKeys),
  progressLatest: (clientId: Id, companyId: Id, userId: Id, metricKey: string) =>
    key('clients', 'progress', clientId, 'latest', companyId, userId, metricKey),
  progressLogPermission: (clientId: Id, companyId: Id, userId: Id, metricKey: string) =>
    key('clients', 'progress', clientId, 'logPermission', companyId, userId, metricKey),
  // healthPanel('a') ends in null rather than stopping at the id, so it names the entry without a
  // request and doesn't match those that have one.
  healthPanel: (clientId: Id, request?: unknown) =>
    key('clients', 'healthPanel', clientId, request),

  insightsTraining: (clientId: Id, selection: string) =>
    key('clients', 'insightsTraining', clientId, selection),
  insightsSummary: (clientId: Id, selection: string) =>
    key('clients', 'insightsSummary', clientId, selection),
  insightsNutrition: (clientId: Id, selection: string) =>
    key('clients', 'insightsNutrition', clientId, selection),
  insightsAdherence: (clientId: Id, selection: string) =>
    key('clients', 'insightsAdherence', clientId, selection),
  insightsCrossDomain: (clientId: Id, selection: string) =>
    key('clients', 'insightsCrossDomain', clientId, selection),
  insightsErholung: (clientId: Id, days: number) =>
    key('clients', 'insightsErholung', clientId, days),
  insightsBehaviour: (clientId: Id) => key('clients', 'insightsBehaviour', clientId),
  insightsFitnessAge: (clientId: Id) => key('clients', 'insightsFitnessAge', clientId),
  insightsPillars: (clientId: Id) => key('clients', 'insightsPillars', clientId),
  /** Of all clients: whatever outdates the pillars of one reaches it in the same step. */
  engagementOverview: (actorId: Id, companyId: Id) =>
    key('clients', 'insightsPillars', 'portfolio', actorId, companyId),

  preparationAssignments: (clientId: Id, contractId: Id, userId: Id, companyId: Id) =>
    key('clients', 'preparationAssignments', clientId, contractId, userId, companyId),
  // The third part here is a trainer's id, and in the next three keys a company's, so a refresh by
  // one client's id doesn't reach them.
  trainerClients: (trainerId: Id) => key('clients', 'trainerClients', trainerId),
  coaching: (companyId: Id) => key('clients', 'coaching', companyId),
  adminOverview: (companyId: Id) => key('clients', 'adminOverview', companyId),
  contractSummary: (companyId: Id) => key('clients', 'contractSummary', companyId),

  roster: (userId: Id, companyId: Id, role: Id, request: unknown) =>
    key('clients', 'roster', userId, companyId, role, request),
  rosterAssignments: (companyId: Id) => key('clients', 'rosterAssignments', companyId),
  rosterContracts: (companyId: Id) => key('clients', 'rosterContracts', companyId),
  rosterGroups: (companyId: Id) => key('clients', 'rosterGroups', companyId),
  rosterGroupMemberships: (companyId: Id) => key('clients', 'rosterGroupMemberships', companyId),
};

export const clientActivity = {
  all: () => key('clientActivity'),
  feed: (clientId: Id, contractId: Id, types: unknown, scope: unknown) =>
    key('clientActivity', 'feed', clientId, contractId, types, scope),
  // Absent parts keep their place as null: detail('a', 'meal', 'k', undefined, 'de') ends in 'k',
  // null, 'de', so a language is never taken for a meal slot.
  detail: (clientId: Id, rowType: string, rowKey: string, mealSlot?: string, language?: string) =>
    key('clientActivity', 'detail', clientId, rowType, rowKey, mealSlot, language),
  statusRail: (clientId: Id, contractId: Id, today?: string) =>
    key('clientActivity', 'statusRail', clientId, contractId, today),
  comparisonRail: (clientId: Id, contractId: Id, selection: unknown) =>
    key('clientActivity', 'comparisonRail', clientId, contractId, selection),
  periodGroups: (clientId: Id, contractId: Id, selection: unknown) =>
    key('clientActivity', 'periodGroups', clientId, contractId, selection),
  planned: (clientId: Id, contractId: Id, request: unknown) =>
    key('clientActivity', 'planned', clientId, contractId, request),
  sessionHistory: (clientId: Id, limit: number | undefined) =>
    key('clientActivity', 'sessionHistory', clientId, limit),
  // Carries no client id, so a refresh narrowed to one client doesn't find it;
  // clientActivity.all() does.
  nextTarget: (sessionId: Id, sessionExerciseId: Id) =>
    key('clientActivity', 'nextTarget', sessionId, sessionExerciseId),
  nightStages: (clientId: Id, night: string) =>
    key('clientActivity', 'nightStages', clientId, night),
  metricDetail: (clientId: Id, metricKey: Id, timeframe: string, offset: number) =>
    key('clientActivity', 'metricDetail', clientId, metricKey, timeframe, offset),
  // Shares the metricDetail family, with 'tile' where the timeframe stands. A refresh by client
  // and metric reaches tile and detail alike, while the missing offset keeps the tile's key one
  // part shorter than a detail's.
  metricTile: (clientId: Id, metricKey: Id) =>
    key('clientActivity', 'metricDetail', clientId, metricKey, 'tile'),
  metricBands: (clientId: Id, metricKeys: readonly string[], days?: number) =>
    key('clientActivity', 'metricBands', clientId, metricKeys, days),
  sessionHeartRate: (clientId: Id, sessionId: Id, axis: unknown) =>
    key('clientActivity', 'sessionHeartRate', clientId, sessionId, axis),
  sessionHeartRatePoint: (clientId: Id, sessionId: Id, axis: unknown, atMs: number | null) =>
    key('clientActivity', 'sessionHeartRatePoint', clientId, sessionId, axis, atMs),
};

export const calendar = {
  all: () => key('calendar'),
  /** Apart from the plans, so that a new measurement doesn't refetch those. */
  facts: (clientId: Id, from: string, to: string) => key('calendar', 'facts', clientId, from, to),
  plans: (clientId: Id) => key('calendar', 'plans', clientId),
  occurrence: (contractId: Id, workoutId: Id, day: Id) =>
    key('calendar', 'occurrence', contractId, workoutId, day),
};

/**
 * The identity comes second, ahead of the view, so all(identity) covers the list and images of
 * that identity and leaves those of another.
 */
export const clientMedia = {
  all: (identity: string) => key('clientMedia', identity),
  list: (identity: string) => key('clientMedia', identity, 'list'),
  image: (identity: string, mediaId: string, size: string) =>
    key('clientMedia', identity, 'image', mediaId, size),
};

const groups = entityKeys('clientGroups');

export const clientGroups = {
  ...groups,
  // Built on the entity root, giving ['entity', 'clientGroups', 'sizes'], so that a change of the
  // group rows refreshes the sizes too, as it does members and assignment.
  sizes: () => key(...groups.all(), 'sizes'),
  members: (groupId: Id) => key(...groups.all(), 'members', groupId),
  assignment: (clientId: Id) => key(...groups.all(), 'assignment', clientId),
};

/** The health consent of a client resets these by the client's id, which comes third. */
export const activityEnergy = {
  all: () => key('activity-energy'),
  // The key doesn't follow the parameter order: userId moves ahead of actorId and role to be
  // third. Company 'c', actor 'a', role 'r' and user 'u' give 'activity-energy', 'c', 'u', 'a',
  // 'r'.
  planDay: (companyId: Id, actorId: Id, role: Id, userId: Id, contractId: Id, day: string) =>
    key('activity-energy', companyId, userId, actorId, role, contractId, day),
  // Begins with 'clients', so clients.all() reaches it and all() above doesn't.
  planContract: (companyId: Id, actorId: Id, role: Id, userId: Id, contractId: Id) =>
    key('clients', 'activity-energy-contract', companyId, actorId, role, userId, contractId),
};
