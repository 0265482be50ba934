/*
 * Joins the member tables of all families into one object and derives from it both the type of
 * `desktopApi` and the list of request channels. The families are spread flat, so their member
 * names must be unique: of two equal names the later spread wins without an error. Only `ai` stays
 * a nested table, which is why both the type and the channel walk are recursive. Each tells a
 * member from a table at every level, the type by the shape of `BridgeMember` and the walk by
 * `isMember`.
 */
import { type BridgeMember, type CallOf, isMember, type MemberTable } from './member';
import { aiMembers } from './members/ai';
import { alertRuleMembers } from './members/alert-rules';
import { analyticsMembers } from './members/analytics';
import { analyticsJobMembers } from './members/analytics-jobs';
import { appearanceMembers } from './members/appearance';
import { auditTrailMembers } from './members/audit-trail';
import { chatMembers } from './members/chat';
import { clientActivityMembers } from './members/client-activity';
import { clientGroupMembers } from './members/client-groups';
import { clientMediaMembers } from './members/client-media';
import { clientSettingsMembers } from './members/client-settings';
import { clientMembers } from './members/clients';
import { companySettingsMembers } from './members/company-settings';
import { contractMembers } from './members/contracts';
import { courseMembers } from './members/courses';
import { dayOverrideMembers } from './members/day-overrides';
import { exerciseMembers } from './members/exercises';
import { featureFlagMembers } from './members/feature-flags';
import { fileMembers } from './members/files';
import { habitMembers } from './members/habits';
import { insightMembers } from './members/insights';
import { intakeMembers } from './members/intake';
import { invitationMembers } from './members/invitations';
import { legalMembers } from './members/legal';
import { notificationMembers } from './members/notifications';
import { pageStorageMembers } from './members/page-storage';
import { paymentMembers } from './members/payments';
import { planDictationMembers } from './members/plan-dictation';
import { profileMembers } from './members/profiles';
import { programStudioMembers } from './members/program-studio';
import { programMembers } from './members/programs';
import { progressionMembers } from './members/progression';
import { recipeMembers } from './members/recipes';
import { searchMembers } from './members/search';
import { sessionMembers } from './members/session';
import { staffAnalyticsMembers } from './members/staff-analytics';
import { syncMembers } from './members/sync';
import { tabMembers } from './members/tabs';
import { taskMembers } from './members/tasks';
import { telemetryMembers } from './members/telemetry';
import { templateFolderMembers } from './members/template-folders';
import { trainerDashboardMembers } from './members/trainer-dashboard';
import { updateMembers } from './members/updates';
import { videoAnnotationMembers } from './members/video-annotations';
import { windowMembers } from './members/window';
import { workoutSessionMembers } from './members/workout-sessions';

/**
 * Every member of `desktopApi`, through which pages reach the main process. The bridge script
 * builds its object from this table, the pages' typed client calls it, and subclasses of
 * `BaseIpcHandler` serve it: a new request or event is one line in its family.
 */
export const bridgeMembers = {
  ...alertRuleMembers,
  ...analyticsJobMembers,
  ...analyticsMembers,
  ...appearanceMembers,
  ...chatMembers,
  ...clientActivityMembers,
  ...clientGroupMembers,
  ...clientMediaMembers,
  ...clientMembers,
  ...clientSettingsMembers,
  ...companySettingsMembers,
  ...contractMembers,
  ...courseMembers,
  ...dayOverrideMembers,
  ...exerciseMembers,
  ...featureFlagMembers,
  ...auditTrailMembers,
  ...fileMembers,
  ...habitMembers,
  ...insightMembers,
  ...intakeMembers,
  ...invitationMembers,
  ...legalMembers,
  ...notificationMembers,
  ...pageStorageMembers,
  ...paymentMembers,
  ...planDictationMembers,
  ...profileMembers,
  ...programMembers,
  ...programStudioMembers,
  ...progressionMembers,
  ...recipeMembers,
  ...searchMembers,
  ...sessionMembers,
  ...staffAnalyticsMembers,
  ...syncMembers,
  ...tabMembers,
  ...taskMembers,
  ...telemetryMembers,
  ...templateFolderMembers,
  ...trainerDashboardMembers,
  ...updateMembers,
  ...videoAnnotationMembers,
  ...windowMembers,
  ...workoutSessionMembers,
  ai: aiMembers,
};

/** The object that pages see, as the table describes it. */
type ApiOf<Table> = {
  /**
   * An entry with the shape of a `BridgeMember` becomes its call signature; anything else is taken
   * for a nested table and mapped again. So `ai.chat.cancel`, declared as `request<[contextId?:
   * string]>`, turns into `(contextId?: string) => Promise<IpcResponse<void>>` after two steps
   * down.
   */
  readonly [Name in keyof Table]: Table[Name] extends BridgeMember
    ? CallOf<Table[Name]>
    : ApiOf<Table[Name]>;
};

/**
 * Inferred from the object, which therefore has no annotation: declared as a `MemberTable`, it
 * would lose its exact names and the signature of each call.
 */
export type BridgeMembers = typeof bridgeMembers;
/**
 * `Window.desktopApi` is declared with this type, so renaming or removing a member shows up as a
 * compile error wherever typed page code calls it.
 */
export type DesktopApi = ApiOf<BridgeMembers>;

/**
 * Walks the table depth first and returns one flat list in table order. Equal channels are not
 * merged, and the list is built anew on each call.
 */
const channelsOf = (table: MemberTable): readonly string[] =>
  Object.values(table).flatMap((entry) => {
    // A nested table has no `kind` string, so its own channels are collected and `flatMap` splices
    // them in. Without this step everything under `ai` would be missing.
    if (!isMember(entry)) return channelsOf(entry);
    // The empty list makes `flatMap` drop messages, events, topics and `own` members, even though
    // they have a channel too. From `ai` come 15 channels, 8 of its own and 7 from `chat`, and
    // none for its two events.
    return entry.kind === 'request' ? [entry.channel] : [];
  });

/** Every request channel that a page can reach by name. */
export const requestChannels = () => channelsOf(bridgeMembers);
