/*
 * Lists the tabs and client panels that a test can open, and finds in the demo's database the
 * parameters that a tab needs. The list is built once, on import, and holds functions instead of
 * ids: rows are looked up only when a caller hands the result of `recordsOf` to a screen's
 * `params`. A lookup that finds no fitting row throws, so a gap in the demo data shows when that
 * screen is opened, not on import.
 */
import type { TableName } from '@shared/sdk/schema/tables';
import { CLIENT_PANELS, isPanelVisible } from '@/lib/client-panels';
import { SETTINGS_SECTIONS } from '@/lib/tabs/settings-sections';
import type { TabParams } from '@/lib/tabs/tab';
import { TAB_TYPES, type TabType } from '@/lib/tabs/tab-types';
import type { Row } from '../../../demo/tables/stored-table';
import type { StaffRole, Workstation } from '../workstation';

/** What the tabs that show one record choose it from. */
export interface Records {
  readonly userId: string;
  readonly clientId: string;
  find(table: TableName, fits?: (row: Row) => boolean): Row;
}

/** The records of this client, when one is named, as the signed-in user sees them. */
export const recordsOf = (user: Workstation, role: StaffRole, client?: string): Records => ({
  userId: user.server.account(role).userId,
  clientId: client ? user.idOf(client) : '',
  // Several rows may fit; the first one the database returns is taken.
  find(table, fits) {
    const [row] = user.server.database.find(table, fits);
    if (!row) throw new Error(`The demo has no fitting row in ${table}`);
    return row;
  },
});

export interface TabScreen {
  readonly name: string;
  readonly type: TabType;
  readonly params: (records: Records) => TabParams;
  /** It shows one record, so a new company has no way to it. */
  readonly needsRecord: boolean;
}

const idOf = ({ id }: Row) => String(id);

/**
 * Tables name the client in `user_id` or in `client_id`. The first counts unless it is null or
 * absent, so a row with both belongs to its `user_id`.
 */
const ofClient = ({ find, clientId }: Records, table: TableName, fits = (_: Row) => true) =>
  find(table, (row) => (row.user_id ?? row.client_id) === clientId && fits(row));

const isActive = ({ status }: Row) => status === 'active';
const contractOf = (records: Records) => idOf(ofClient(records, 'client_contracts', isActive));
/**
 * A session without a recorded volume is passed over too, since neither null nor a missing value
 * becomes a number above 0.
 */
const sessionOf = (records: Records) =>
  ofClient(
    records,
    'workout_sessions',
    (row) => row.status === 'completed' && Number(row.total_volume_kg) > 0,
  );
/**
 * Found through a response of the client, so the survey shown has at least one answer.
 */
const surveyOf = (records: Records) => ({
  surveyId: String(ofClient(records, 'survey_responses').survey_id),
});
const template =
  (table: TableName) =>
  ({ find }: Records) => ({ templateId: idOf(find(table)) });

/**
 * A type without an entry is opened with empty parameters and counts as needing no record. A new
 * tab type that shows a record therefore belongs here.
 */
const RECORD_PARAMS: { readonly [Type in TabType]?: TabScreen['params'] } = {
  'client-detail': ({ clientId }) => ({ clientId }),
  'analytics-client': ({ clientId }) => ({ clientId }),
  'contract-detail': (records) => ({ id: contractOf(records) }),
  'workout-template': template('workout_templates'),
  'nutrition-template': template('nutrition_templates'),
  'supplement-template': template('supplement_templates'),
  'habit-template': template('company_habit_templates'),
  'phase-template': ({ find, userId }) => ({
    templateId: idOf(find('phases', (row) => row.is_template === true && row.user_id === userId)),
  }),
  'workout-session': (records) => ({
    sessionId: idOf(sessionOf(records)),
    clientId: records.clientId,
  }),
  'workout-occurrence': (records) => ({
    workoutId: String(sessionOf(records).workout_id),
    contractId: contractOf(records),
    date: '2031-01-06',
  }),
  'nutrition-plan': (records) => ({
    templateId: idOf(ofClient(records, 'nutrition_plans')),
    clientId: records.clientId,
    clientContractId: contractOf(records),
  }),
  'supplement-plan': (records) => ({
    planId: idOf(ofClient(records, 'supplement_plans', isActive)),
    clientId: records.clientId,
  }),
  recipe: ({ find }) => ({ recipeId: idOf(find('company_recipes')) }),
  'survey-builder': surveyOf,
  'survey-responses': surveyOf,
  'task-detail': ({ find, userId }) => ({
    taskId: String(find('task_assignments', (row) => row.assignee_id === userId).task_id),
  }),
  'chat-conversation': ({ find, userId }) => ({
    conversationId: String(
      find('chat_conversation_participants', (row) => row.user_id === userId).conversation_id,
    ),
  }),
};

/** Every tab type, and of the settings every section. */
export const TAB_SCREENS = TAB_TYPES.flatMap((type): TabScreen[] => {
  // Each section becomes a screen with its own name but the shared type: `about` would give
  // `settings-about` of type `settings`. Names must stay distinct, as the walk finds a screen by
  // its name.
  if (type === 'settings') {
    return SETTINGS_SECTIONS.map((section) => ({
      name: `settings-${section}`,
      type,
      params: () => ({ section }),
      needsRecord: false,
    }));
  }
  const params = RECORD_PARAMS[type];
  // `recipe` has an entry above, so it gets that function and `needsRecord: true`;
  // `analytics-churn` has none and gets `{}` and false.
  return [{ name: type, type, params: params ?? (() => ({})), needsRecord: !!params }];
});

/** No link leads these roles there, and the server refuses the content. */
const CLOSED: { readonly [Role in StaffRole]?: ReadonlySet<TabType> } = {
  manager: new Set(['analytics-churn', 'admin-payments']),
  trainer: new Set([
    'analytics-churn',
    'goals-rollup',
    'goals-timeline',
    'contract-templates',
    'admin-overview',
    'admin-invitations',
    'admin-payments',
  ]),
};

/**
 * A role without an entry in `CLOSED` keeps the whole list, because the optional call then yields
 * undefined.
 */
export const tabScreensOf = (role: StaffRole) =>
  TAB_SCREENS.filter(({ type }) => !CLOSED[role]?.has(type));

export const PANEL_IDS = CLIENT_PANELS.map(({ id }) => id).filter(isPanelVisible);
