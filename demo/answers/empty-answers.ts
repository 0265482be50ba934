/*
 * Holds a table from route name to the fixed body that the route answers with until another is
 * set. `Answers` makes one route of each key, sends null as 204 and anything else as JSON. A key
 * is matched as an exact string, including the method and the names of its parameters, and setting
 * an answer for a name that is not listed here throws. The bodies are shared between calls, so
 * they must not be changed in place.
 */
import type { RouteName } from '../http/routes';

/** Done, and nothing to tell: 204. */
const DONE = null;

/**
 * Shared by the two staff sync lists, for exercise metric overrides and personal recipes.
 * `has_more: false` tells a client that reads page by page to stop after the first.
 */
const PAGE = { data: [], cursor: '', next_cursor: '', has_more: false };

/**
 * Contains the method, so a suffix completes the key: `/goals/by-manager` gives `GET
 * /api/v1/analytics/staff/goals/by-manager`. Only reads can be built on it. The `.csv` keys answer
 * 204, while their JSON counterparts answer an empty list or object.
 */
const FIGURES = 'GET /api/v1/analytics/staff' as const;
/**
 * Contains the method too. Each key built on it answers an empty object, so a reader has to cope
 * with every field being absent.
 */
const INSIGHTS = 'GET /api/v2/staff/clients/:user_id/insights' as const;
/**
 * From here on, a constant without a method is a bare path, and each key puts its own method in
 * front. This one serves a single read, whose `rows` wrapper matches the program lists beside it.
 */
const PROGRAMS = '/api/v2/staff/clients/:contractId/program-instances' as const;
/**
 * The list is a bare array, not wrapped in an object. Creating, changing and publishing answer an
 * object, and deleting answers 204.
 */
const RECIPES = '/api/v2/staff/company-recipes' as const;
/**
 * Unlike the recipes, this list is wrapped in `items`. `/unread-count` would also fit the pattern
 * `/:id`; it stands before it in the table, and `Answers` hands its routes on in table order.
 */
const INTAKE = '/api/v2/staff/intake-submissions' as const;
/**
 * The list is a bare array, although the submissions next to it come wrapped. The `/qr` read
 * answers 204, so a client has to expect no image.
 */
const LINKS = '/api/v2/staff/survey-public-links' as const;
/**
 * The dashboard settings keys near the top of the table write this path out in full, so a change
 * here does not reach them.
 */
const CONTRACTS = '/api/v2/staff/contracts' as const;
/**
 * A path of its own, not one below `CONTRACTS`. The list is wrapped in `templates`.
 */
const TEMPLATES = '/api/v2/staff/contract-templates' as const;
/**
 * Covers the offers only; the purchases beside them spell out their own path.
 */
const OFFERS = '/api/v1/coaching/offers' as const;
/**
 * `FIGURES` repeats this path with a method in front, so the two have to change together.
 */
const ANALYTICS = '/api/v1/analytics' as const;
/**
 * The base of the two constants below, so a change here moves all three groups of keys. Nothing is
 * remembered between calls: after any PUT to `/presence-privacy`, the GET still answers
 * `contacts`.
 */
const CHAT = '/api/v2/chat' as const;
/**
 * Keys that go deeper name their second parameter `:userId`, which keeps it apart from `:id`.
 * Messages come wrapped with `has_more`, while participants are a bare array.
 */
const CONVERSATION = `${CHAT}/conversations/:id` as const;
/**
 * Only for a message that already has an id; sending one posts to `/messages` directly under
 * `CHAT`. Editing, deleting, pinning and reporting delivery answer 204, whereas adding a reaction
 * answers an object.
 */
const MESSAGE = `${CHAT}/messages/:id` as const;
/**
 * The status answer spells out its fields instead of being an empty object: no requirements, no
 * erasures and `enforcement` off. The lists of acceptances and erasure items are wrapped in
 * `items`.
 */
const LEGAL = '/api/v2/legal' as const;
/**
 * Contains the method, and calls its parameter `:client` where other keys say `:contractId` or
 * `:user_id`, so the name has to be copied exactly when an answer is set. In the heart rate
 * answer, `point: null` sits inside an object and is therefore sent as JSON, not as 204.
 */
const SENSORS = 'GET /api/v2/staff/clients/:client' as const;
/**
 * Snapshots and events are accepted with 204 and dropped, so the list of requests stays empty
 * however many arrive. Opening a case answers an object.
 */
const DIAGNOSTICS = '/api/v2/diagnostics/sync' as const;

/**
 * The routes that keep no state of their own, each with the empty answer of its shape. A test or
 * the demo's data set better ones.
 */
export const EMPTY_ANSWERS: Readonly<Partial<Record<RouteName, unknown>>> = {
  // Clients
  'POST /api/v1/clients/pre-create': {},
  'GET /api/v2/staff/clients/:contractId/profile': {},
  'GET /api/v2/staff/clients/by-custom-field': { matches: [] },
  'PUT /api/v2/staff/contracts/:contractId/dashboard-settings': {},
  'DELETE /api/v2/staff/contracts/:contractId/dashboard-settings': DONE,
  'POST /api/v2/staff/dashboard-settings/apply-to-all': { applied: 0 },
  'POST /api/v2/staff/clients/:clientId/phases/:phaseId/rollover-habits': DONE,

  // Libraries, tasks, dictation
  'GET /api/v2/staff/template-libraries/:kind/folders': {
    folders: [],
    placements: {},
    revision: 0,
  },
  'POST /api/v2/staff/template-libraries/:kind/folders': {
    folders: [],
    placements: {},
    revision: 0,
  },
  'POST /api/v2/staff/task-templates/:id/apply': {},
  'POST /api/v2/:ns/plan-dictation': { transcript: '', plan: null, warnings: [] },
  'POST /api/v2/:ns/plan-dictation/:draftId/outcome': DONE,
  'GET /api/v1/trigger-types': [],

  // Media and exercises
  'GET /api/v2/media/:id/annotations': { annotations: [] },
  'PUT /api/v2/media/:id/annotations/:annotationId': {},
  'DELETE /api/v2/media/:id/annotations/:annotationId': DONE,
  'GET /api/v2/staff/exercises/capabilities': { catalog_media_editable: false },
  'PUT /api/v2/staff/exercises/:id/thumbnail': DONE,

  // Training
  'PUT /api/v2/staff/workout-exercises/:id': {},
  'PUT /api/v2/staff/workouts/:workoutId/occurrence': {},
  'POST /api/v2/workout-sessions/:session_id/exercises/:exercise_id/swap': {},
  'GET /api/v2/exercises/:id/alternatives': { alternatives: [] },
  'PATCH /api/v2/:ns/exercises/:id/metrics': {},
  'POST /api/v2/staff/exercise-metric-overrides': DONE,
  'GET /api/v2/staff/sync/exercise-metric-overrides': PAGE,
  'POST /api/v2/staff/progression-history/:id/accept': DONE,
  'POST /api/v2/staff/progression-history/:id/dismiss': DONE,
  'POST /api/v2/staff/clients/:contractId/programs': {},
  'GET /api/v2/staff/clients/:contractId/programs': { rows: [] },
  'POST /api/v2/personal/programs': {},
  'GET /api/v2/personal/programs': { rows: [] },
  'GET /api/v2/staff/program-templates': { rows: [] },
  [`GET ${PROGRAMS}`]: { rows: [] },

  // Chat
  [`GET ${CHAT}/conversations`]: [],
  [`POST ${CHAT}/conversations`]: {},
  [`GET ${CONVERSATION}`]: {},
  [`PUT ${CONVERSATION}`]: {},
  [`DELETE ${CONVERSATION}`]: DONE,
  [`GET ${CONVERSATION}/messages`]: { messages: [], has_more: false },
  [`POST ${CONVERSATION}/read`]: DONE,
  [`POST ${CONVERSATION}/archive`]: DONE,
  [`POST ${CONVERSATION}/unarchive`]: DONE,
  [`POST ${CONVERSATION}/typing`]: DONE,
  [`GET ${CONVERSATION}/participants`]: [],
  [`POST ${CONVERSATION}/participants`]: { success: true, message: '' },
  [`DELETE ${CONVERSATION}/participants/:userId`]: DONE,
  [`POST ${CONVERSATION}/participants/:userId/promote`]: DONE,
  [`POST ${CONVERSATION}/participants/:userId/demote`]: DONE,
  [`POST ${CHAT}/messages`]: {},
  [`PUT ${MESSAGE}`]: DONE,
  [`DELETE ${MESSAGE}`]: DONE,
  [`POST ${MESSAGE}/delivered`]: DONE,
  [`POST ${MESSAGE}/pin`]: DONE,
  [`GET ${MESSAGE}/read-receipts`]: [],
  [`POST ${MESSAGE}/reactions`]: {},
  [`DELETE ${MESSAGE}/reactions/:reactionId`]: DONE,
  [`GET ${MESSAGE}/set-video`]: {},
  [`POST ${CHAT}/presence`]: DONE,
  [`GET ${CHAT}/presence`]: [],
  [`GET ${CHAT}/presence-privacy`]: { presence_visibility: 'contacts' },
  [`PUT ${CHAT}/presence-privacy`]: { presence_visibility: 'contacts' },
  [`POST ${CHAT}/broadcast`]: { recipients: [] },

  // Legal documents
  [`GET ${LEGAL}/status`]: {
    requirements: [],
    erasures: [],
    enforcement: false,
    health_epochs: {},
  },
  [`GET ${LEGAL}/acceptances`]: { items: [] },
  [`POST ${LEGAL}/acceptances`]: {},
  [`POST ${LEGAL}/acceptances/:id/withdraw`]: {},
  [`GET ${LEGAL}/acceptances/:id/record`]: {},
  [`GET ${LEGAL}/erasures/:id/items`]: { items: [], has_more: false, next_cursor: '' },

  // Food and recipes
  'GET /api/v2/staff/clients/:contractId/food-market': { country: 'DE', source: 'company' },
  'GET /api/v2/food/search': { results: [] },
  'GET /api/v2/food/by-ids': { results: [] },
  'POST /api/v2/food': {},
  [`GET ${RECIPES}`]: [],
  [`POST ${RECIPES}`]: {},
  [`PATCH ${RECIPES}/:id`]: {},
  [`POST ${RECIPES}/:id/publish`]: {},
  [`DELETE ${RECIPES}/:id`]: DONE,
  'GET /api/v2/staff/sync/personal-recipes': PAGE,
  'POST /api/v2/staff/clients/:contractId/recipes': {},

  // Intake
  [`GET ${LINKS}`]: [],
  [`POST ${LINKS}`]: {},
  [`PATCH ${LINKS}/:id`]: {},
  [`DELETE ${LINKS}/:id`]: DONE,
  [`GET ${LINKS}/:id/qr`]: DONE,
  [`GET ${INTAKE}`]: { items: [] },
  [`GET ${INTAKE}/unread-count`]: { count: 0 },
  [`GET ${INTAKE}/:id`]: {},
  [`POST ${INTAKE}/:id/adopt`]: {},
  [`POST ${INTAKE}/:id/reject`]: {},

  // Contracts and marketplace
  [`POST ${CONTRACTS}`]: {},
  [`POST ${CONTRACTS}/:id/renew`]: {},
  [`POST ${CONTRACTS}/:id/goals`]: {},
  [`DELETE ${CONTRACTS}/:id/goals/:goalId`]: DONE,
  [`GET ${CONTRACTS}/:id/goal-completion`]: {},
  [`PUT ${CONTRACTS}/:id/metrics/:metricId`]: {},
  [`GET ${TEMPLATES}`]: { templates: [] },
  [`POST ${TEMPLATES}`]: {},
  [`PUT ${TEMPLATES}/:id`]: {},
  [`DELETE ${TEMPLATES}/:id`]: DONE,
  [`POST ${TEMPLATES}/:id/apply`]: {},
  'GET /api/v1/connect/status': { onboarded: false },
  'POST /api/v1/connect/account': {},
  'POST /api/v1/connect/account-link': {},
  'POST /api/v1/connect/dashboard-link': {},
  [`GET ${OFFERS}`]: [],
  [`POST ${OFFERS}`]: {},
  [`PUT ${OFFERS}/:id`]: {},
  [`DELETE ${OFFERS}/:id`]: DONE,
  'GET /api/v1/coaching/purchases': [],
  'POST /api/v1/coaching/purchases/:id/refund': {},

  // Analytics, insights and health values
  [`${FIGURES}/goals/by-manager.csv`]: DONE,
  [`${FIGURES}/goals/by-trainer.csv`]: DONE,
  [`${FIGURES}/goals/completion-events.csv`]: DONE,
  [`${FIGURES}/goals/by-manager`]: [],
  [`${FIGURES}/goals/by-trainer`]: [],
  [`${FIGURES}/goals/by-client`]: [],
  [`${FIGURES}/goals/categories`]: [],
  [`${FIGURES}/goals/completion-events`]: [],
  [`${FIGURES}/contracts/renewals.csv`]: DONE,
  [`${FIGURES}/contracts/renewals`]: {},
  [`${FIGURES}/clients/:id/engagement-chain`]: { chain: [] },
  [`${FIGURES}/trainers`]: [],
  [`${FIGURES}/trainers/compare`]: [],
  [`${FIGURES}/trainers/:id`]: {},
  [`${FIGURES}/managers`]: [],
  [`${FIGURES}/managers/:id`]: {},
  [`GET ${ANALYTICS}/staff-activity`]: { rows: [] },
  [`GET ${ANALYTICS}/jobs`]: { jobs: [] },
  [`POST ${ANALYTICS}/jobs`]: {},
  [`GET ${ANALYTICS}/jobs/:id`]: {},
  [`DELETE ${ANALYTICS}/jobs/:id`]: DONE,
  [`GET ${ANALYTICS}/presets`]: { presets: [] },
  [`POST ${ANALYTICS}/presets`]: {},
  [`PUT ${ANALYTICS}/presets/:id`]: {},
  [`DELETE ${ANALYTICS}/presets/:id`]: DONE,
  'GET /api/v1/predictions/churn/company/:companyId': [],
  [`${INSIGHTS}/training`]: {},
  [`${INSIGHTS}/summary`]: {},
  [`${INSIGHTS}/nutrition`]: {},
  [`${INSIGHTS}/adherence`]: {},
  [`${INSIGHTS}/cross-domain`]: {},
  [`${INSIGHTS}/recovery`]: {},
  [`${INSIGHTS}/behaviour`]: {},
  [`${INSIGHTS}/fitness-age`]: {},
  'GET /api/v2/staff/clients/:user_id/activity-energy': {},
  'PUT /api/v2/staff/clients/:user_id/activity-energy/basal': {},
  'GET /api/v1/sync/health_samples': { data: [] },
  'GET /api/v2/staff/clients/:user_id/metric-daily': { series: {}, withheld: [] },
  [`${SENSORS}/metric-entries/window`]: { protocol: 'metric-window-v1', data: [], has_more: false },
  [`${SENSORS}/training-pulse-settings`]: {
    protocol: 'training-pulse-v1',
    automatic_prefetch: false,
    detail_read_allowed: false,
  },
  [`${SENSORS}/workout-sessions/:session/heart-rate-series`]: {
    points: [],
    detail_state: 'not_recorded',
  },
  [`${SENSORS}/workout-sessions/:session/heart-rate-point`]: {
    point: null,
    detail_state: 'not_recorded',
  },

  // In-app AI chat, sync diagnosis and telemetry
  'POST /api/v2/ai-chat/context': { revision: '0'.repeat(64) },
  'GET /api/v2/ai-chat/account': {
    accountEnabled: false,
    configured: false,
    reason: 'not_configured',
  },
  'PUT /api/v2/ai-chat/account': {
    accountEnabled: false,
    configured: false,
    reason: 'not_configured',
  },
  'POST /api/v2/ai-chat/completions': {},
  [`POST ${DIAGNOSTICS}/snapshots`]: DONE,
  [`POST ${DIAGNOSTICS}/events`]: DONE,
  [`GET ${DIAGNOSTICS}/requests`]: { requests: [] },
  [`POST ${DIAGNOSTICS}/cases`]: {},
  'POST /api/v1/product-analytics/events': DONE,
  'POST /api/v2/staff/activity/staff-time': DONE,
  'POST /api/v2/staff/activity/app-opened': DONE,
  'POST /api/v2/staff/activity/search-events': DONE,
};
