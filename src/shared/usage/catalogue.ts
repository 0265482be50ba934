/**
 * Every name and value that usage reports may carry. Nothing else leaves the device, so no name,
 * id or typed text can.
 */
import { AI_CHAT_VIEW_KINDS } from '../ai/chat-vocabulary';
import { isText } from '../core/guards';
import { ownEntry } from '../core/own-entry';
import { FOLDER_OPS } from '../library/template-folders';
import { TASK_SCOPES } from '../tasks/vocabulary';
import { COUNT_BUCKETS } from './count-bucket';
import { DESKTOP_USAGE_SCREENS, type UsageScreen } from './screens';

/** Raise it with every change to the names or values. */
export const PRODUCT_USAGE_CATALOG_VERSION = 1;
/**
 * Applied by `sanitizeUsageProps` after unlisted props are dropped. The largest entries below name
 * three props, so the cap cuts nothing until an entry grows past eight.
 */
export const PRODUCT_USAGE_MAX_PROPS = 8;

export type UsageApp = 'desktop' | 'client' | 'trainer';
/**
 * Maps a prop to the complete list of its values. Values are strings, so a flag is written as
 * 'yes' or 'no' and a number has to become a bucket such as '2_5' first.
 */
export type AllowedProps = Readonly<Record<string, readonly string[]>>;

export interface UsageEntry {
  /** The applications that may send the name. */
  readonly apps: readonly UsageApp[];
  /**
   * An entry without this still has a valid name, but `allowedProps` then yields an empty object
   * and every prop sent with it is dropped.
   */
  readonly props?: AllowedProps;
}

/**
 * One list serves the runtime check and the type. `flow` puts it into each flow and several events
 * use it too, so a value added here becomes legal in all of them at once. Events that write out
 * their own shorter `outcome` list are unaffected.
 */
export const USAGE_OUTCOMES = [
  'ok',
  'local',
  'validation',
  'permission',
  'network',
  'error',
  'cancelled',
  'limit',
] as const;
export type UsageOutcome = (typeof USAGE_OUTCOMES)[number];

/**
 * Shared by three plan events and the `plan_create` flow. A list belongs to its entry, not to the
 * prop's name: `mode` takes these editor modes in `plan_saved`, but 'template', 'create' or 'copy'
 * in `plan_assigned`.
 */
const DOMAINS = ['workout', 'nutrition', 'supplement', 'habit'] as const;
const EDITOR_MODES = ['template', 'client_plan'] as const;
const INPUTS = ['speech', 'text'] as const;
const MEDIA_KINDS = ['photo', 'video', 'file'] as const;
const YES_NO = ['yes', 'no'] as const;
const ON_OFF = ['on', 'off'] as const;

const DESKTOP = ['desktop'] as const;
const STAFF_APPS = ['desktop', 'trainer'] as const;
const ALL_APPS = ['desktop', 'client', 'trainer'] as const;

/**
 * The `const` type parameter keeps lists written inline as literal tuples. Without it `['light',
 * 'dark', 'system']` would widen to `string[]`, and `UsageEventProps` would accept any string as a
 * theme.
 */
const event = <const Props extends AllowedProps>(props: Props) => ({ apps: DESKTOP, props });

/**
 * `outcome` is spread in last, so it replaces one given in `props`. `flow(STAFF_APPS, {})`
 * therefore still allows exactly one prop, `outcome`.
 */
const flow = <const Props extends AllowedProps>(apps: readonly UsageApp[], props: Props) => ({
  apps,
  props: { ...props, outcome: USAGE_OUTCOMES },
});

/**
 * Screens take no props, so each entry holds just its applications. `Object.fromEntries` loses the
 * literal names, which is why the exact type comes from `UsageScreen` rather than from the keys of
 * this object.
 */
export const PRODUCT_USAGE_SCREENS: Readonly<Record<string, UsageEntry>> = Object.fromEntries(
  DESKTOP_USAGE_SCREENS.map((screen) => [screen, { apps: DESKTOP }]),
);

/** Something that was done once. */
export const PRODUCT_USAGE_EVENTS = {
  plan_editor_opened: event({
    domain: DOMAINS,
    mode: EDITOR_MODES,
    source: ['blank', 'copy', 'template', 'existing'],
  }),
  plan_saved: event({ domain: DOMAINS, mode: EDITOR_MODES, outcome: USAGE_OUTCOMES }),
  plan_assigned: event({ domain: DOMAINS, mode: ['template', 'create', 'copy'] }),
  exercise_target_edited: event({
    field: ['reps', 'weight', 'rpe', 'rir', 'tempo', 'custom', 'set_type', 'rest_pause'],
  }),
  dictation_started: event({ input: INPUTS }),
  dictation_structured: event({ input: INPUTS, outcome: USAGE_OUTCOMES }),
  dictation_applied: event({ input: INPUTS, mode: EDITOR_MODES, complete: ['no'] }),
  exercise_swapped: event({ by: ['staff'], context: ['session'] }),
  video_annotation_saved: event({ type: ['comment', 'visual_cue'], outcome: ['ok', 'error'] }),
  trainer_session_viewed: event({}),
  template_folder_used: event({ op: FOLDER_OPS }),
  client_prepared: event({ outcome: USAGE_OUTCOMES }),
  client_invite_sent: event({
    role: ['client', 'trainer', 'manager'],
    prepared: YES_NO,
    outcome: USAGE_OUTCOMES,
  }),
  invitation_revoked: event({}),
  client_group_created: event({}),
  client_setup_guide_step: event({
    step: [
      'access',
      'profile',
      'workout_plan',
      'nutrition_plan',
      'supplement_plan',
      'habits',
      'surveys',
      'goals',
      'knowledge_base',
      'first_week',
      'client_start',
    ],
    op: ['open', 'omit', 'review', 'finish'],
  }),
  client_feature_toggled: event({
    feature: [
      'exercise_library',
      'workout',
      'nutrition',
      'meal_schedule',
      'supplements',
      'habits',
      'cycle_tracking',
      'analytics',
      'steroid_plotter',
    ],
    state: ON_OFF,
  }),
  vacation_mode_set: event({ state: ['on'] }),
  contract_saved: event({ kind: ['new', 'renew', 'modify'], from_template: YES_NO }),
  intake_adopted: event({ mode: ['create', 'existing'] }),
  intake_rejected: event({}),
  intake_link_created: event({}),
  survey_published: event({ state: ON_OFF }),
  survey_responses_viewed: event({}),
  kb_assigned: event({}),
  medication_panel_used: event({ op: ['search', 'add', 'chart'] }),
  calendar_quicklink: event({ target: ['session', 'workout', 'plan', 'panel'] }),
  coach_tour_step: event({
    step: ['today', 'clients', 'planning', 'calendar', 'feedback', 'tasks', 'more'],
    status: ['next', 'back', 'paused', 'complete'],
  }),
  task_created: event({ recurring: ['no'], scope: TASK_SCOPES, for_client: YES_NO }),
  task_completed: event({ scope: TASK_SCOPES }),
  chat_message_sent: event({
    kind: ['text', 'voice', 'image', 'video', 'document'],
    context: ['direct', 'group'],
    set_video_reply: YES_NO,
  }),
  broadcast_sent: event({ recipients: COUNT_BUCKETS }),
  chat_group_created: event({}),
  ai_chat_message: event({
    context: AI_CHAT_VIEW_KINDS,
    result: [
      'ok',
      'error',
      'budget_limit',
      'account_disabled',
      'not_configured',
      'unsaved',
      'cancelled',
      'source_unavailable',
      'disabled',
    ],
  }),
  ai_draft_applied: event({
    kind: ['workout_plan', 'nutrition_plan', 'supplement_plan', 'schedule_change', 'other'],
  }),
  theme_changed: event({ theme: ['light', 'dark', 'system'] }),
  update_prompt: event({ action: ['shown', 'later', 'install'] }),
  support_mail_opened: event({}),
  offline_writes_drained: event({ pending: COUNT_BUCKETS, outcome: ['ok', 'error'] }),
  sign_in: event({ method: ['password', 'otp', 'magic_link'] }),
  media_upload_finished: event({ kind: MEDIA_KINDS, outcome: USAGE_OUTCOMES }),
};

/** Something that takes several steps, and is completed, fails or is abandoned. */
export const PRODUCT_USAGE_FLOWS = {
  plan_create: flow(ALL_APPS, { domain: DOMAINS }),
  client_invite: flow(STAFF_APPS, {}),
  client_prepare: flow(STAFF_APPS, {}),
  media_upload: flow(ALL_APPS, { kind: MEDIA_KINDS }),
  coach_tour: flow(DESKTOP, {}),
  dictation: flow(STAFF_APPS, { input: INPUTS }),
};

/**
 * Works because the object has no type annotation. Declaring it as `Record<string, UsageEntry>`
 * would turn this into plain `string`, and misspelt names would compile.
 */
export type UsageEventName = keyof typeof PRODUCT_USAGE_EVENTS;
export type UsageFlowName = keyof typeof PRODUCT_USAGE_FLOWS;

/**
 * Indexing a list with `[number]` gives the union of its values: for `theme_changed` the result is
 * `{ theme?: 'light' | 'dark' | 'system' }`.
 */
type PropsOf<Entry extends { readonly props: AllowedProps }> = {
  /**
   * Every prop may be left out, and the explicit `undefined` lets a caller pass a value it doesn't
   * have, even under `exactOptionalPropertyTypes`.
   */
  readonly [Name in keyof Entry['props']]?: Entry['props'][Name][number] | undefined;
};

/** With these types a misspelt prop fails to compile instead of being dropped from the report. */
export type UsageEventProps<Name extends UsageEventName> = PropsOf<
  (typeof PRODUCT_USAGE_EVENTS)[Name]
>;
export type UsageFlowProps<Name extends UsageFlowName> = PropsOf<
  (typeof PRODUCT_USAGE_FLOWS)[Name]
>;

type Catalogue = Readonly<Record<string, UsageEntry>>;

/**
 * Text is checked first because the value comes in as `unknown`. A name without an entry ends in
 * `false` through `?? false`, and so does one whose `apps` lack 'desktop': 'plan_saved' passes
 * among the events but has no entry among the flows.
 */
const isDesktopName = (catalogue: Catalogue, value: unknown): boolean =>
  isText(value) && (ownEntry(catalogue, value)?.apps.includes('desktop') ?? false);

/**
 * The type claim holds because the catalogue's keys and `UsageScreen` both come from
 * `DESKTOP_USAGE_SCREENS`.
 */
export const isUsageScreen = (value: unknown): value is UsageScreen =>
  isDesktopName(PRODUCT_USAGE_SCREENS, value);

export const isUsageEventName = (value: unknown): value is UsageEventName =>
  isDesktopName(PRODUCT_USAGE_EVENTS, value);

/**
 * `UsageFlowName` covers the flows of every application, while this check takes desktop ones. A
 * flow listed without 'desktop' would keep its place in the type and still be refused here.
 */
export const isUsageFlowName = (value: unknown): value is UsageFlowName =>
  isDesktopName(PRODUCT_USAGE_FLOWS, value);
