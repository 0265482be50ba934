/**
 * Pairs HTTP methods with path templates, so that calling code can name a route instead of
 * spelling it out. Small helpers take the method first and the path second, and their results are
 * gathered in one constant object, which `satisfies` checks against the entry type while keeping
 * its exact keys. Nothing here sends a request or fills in a path: entries leave with their
 * `:name` segments still in place. Some entries share a path and differ only in method, as the two
 * for dashboard preferences do, so a path alone doesn't identify a route.
 */
export interface ApiEndpoint {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Path from the server's origin; `:name` marks a placeholder, `:ns` the caller's silo. */
  readonly path: string;
}

/**
 * Fixes the method and returns a function that waits for the path: `by('PUT')('/a')` gives `{
 * method: 'PUT', path: '/a' }`. Neither parameter is generic, so `as const` only makes the members
 * readonly; their types stay the method union and `string`, and the compiler can't tell one
 * entry's path from another's.
 */
const by = (method: ApiEndpoint['method']) => (path: string) => ({ method, path }) as const;

/**
 * PATCH and DELETE get no shorthand like these three; the one entry for each calls `by` directly.
 */
const get = by('GET');
const post = by('POST');
const put = by('PUT');

/**
 * Prefix for routes keyed by the client's user id: `${client}/metric-daily` becomes
 * `/api/v2/staff/clients/:user_id/metric-daily`. Renaming the placeholder changes each route built
 * on it, so code that fills in `:user_id` has to change too. The profile route is written out
 * because it is keyed by `:contractId`.
 */
const client = '/api/v2/staff/clients/:user_id';

/** The server's routes that more than one module calls, or whose path the server may move. */
export const ApiEndpoints = {
  preCreateClient: post('/api/v1/clients/pre-create'),
  staffGetClientProfile: get('/api/v2/staff/clients/:contractId/profile'),
  v2StaffGetTrainerDashboardPreferences: get('/api/v2/staff/trainer-dashboard/preferences'),
  v2StaffSaveTrainerDashboardPreferences: put('/api/v2/staff/trainer-dashboard/preferences'),

  staffGetTemplateLibraryFolders: get('/api/v2/staff/template-libraries/:kind/folders'),
  staffChangeTemplateLibraryFolders: post('/api/v2/staff/template-libraries/:kind/folders'),

  nsPlanDictation: post('/api/v2/:ns/plan-dictation'),
  nsPlanDictationOutcome: post('/api/v2/:ns/plan-dictation/:draftId/outcome'),

  nsCreateDayOverride: post('/api/v2/:ns/day-overrides'),
  nsDeleteDayOverride: by('DELETE')('/api/v2/:ns/day-overrides/:id'),
  staffUpdateWorkoutExercise: put('/api/v2/staff/workout-exercises/:id'),
  staffUpdateWorkoutOccurrence: put('/api/v2/staff/workouts/:workoutId/occurrence'),
  workoutSessionExerciseSwap: post(
    '/api/v2/workout-sessions/:session_id/exercises/:exercise_id/swap',
  ),
  exerciseAlternativesGet: get('/api/v2/exercises/:id/alternatives'),
  nsPatchExerciseMetrics: by('PATCH')('/api/v2/:ns/exercises/:id/metrics'),

  staffListIntakeSubmissions: get('/api/v2/staff/intake-submissions'),
  staffSurveyPublicLinkQR: get('/api/v2/staff/survey-public-links/:id/qr'),

  foodSearch: get('/api/v2/food/search'),
  foodByIDs: get('/api/v2/food/by-ids'),
  staffSyncPersonalRecipes: get('/api/v2/staff/sync/personal-recipes'),

  staffInsightsTraining: get(`${client}/insights/training`),
  staffInsightsSummary: get(`${client}/insights/summary`),
  staffInsightsNutrition: get(`${client}/insights/nutrition`),
  staffInsightsAdherence: get(`${client}/insights/adherence`),
  staffInsightsCrossDomain: get(`${client}/insights/cross-domain`),
  staffClientErholung: get(`${client}/insights/recovery`),
  staffClientBehaviour: get(`${client}/insights/behaviour`),
  staffClientFitnessAlter: get(`${client}/insights/fitness-age`),
  staffClientActivityEnergy: get(`${client}/activity-energy`),
  staffPutClientActivityBasal: put(`${client}/activity-energy/basal`),
  staffClientPulseSettings: get(`${client}/training-pulse-settings`),
  staffSessionHeartRateSeries: get(`${client}/workout-sessions/:session_id/heart-rate-series`),
  staffSessionHeartRatePoint: get(`${client}/workout-sessions/:session_id/heart-rate-point`),
  staffClientMetricDaily: get(`${client}/metric-daily`),
  staffClientMetricDailyMirror: get(`${client}/metric-daily-mirror`),

  chatGetSetVideoReference: get('/api/v2/chat/messages/:id/set-video'),
  chatGetPresencePrivacy: get('/api/v2/chat/presence-privacy'),
  chatUpdatePresencePrivacy: put('/api/v2/chat/presence-privacy'),

  legalGetStatus: get('/api/v2/legal/status'),
  legalListAcceptances: get('/api/v2/legal/acceptances'),
  legalAccept: post('/api/v2/legal/acceptances'),
  legalWithdraw: post('/api/v2/legal/acceptances/:id/withdraw'),
  legalDownload: get('/api/v2/legal/acceptances/:id/record'),
  legalHealthErasureItems: get('/api/v2/legal/erasures/:id/items'),

  aIChatContext: post('/api/v2/ai-chat/context'),
  aIChatAccount: get('/api/v2/ai-chat/account'),
  aIChatConfigure: put('/api/v2/ai-chat/account'),
  aIChatCompletions: post('/api/v2/ai-chat/completions'),

  diagnosticSnapshot: post('/api/v2/diagnostics/sync/snapshots'),
  diagnosticEvents: post('/api/v2/diagnostics/sync/events'),
  diagnosticRequests: get('/api/v2/diagnostics/sync/requests'),
  diagnosticCase: post('/api/v2/diagnostics/sync/cases'),
} as const satisfies Record<string, ApiEndpoint>;
