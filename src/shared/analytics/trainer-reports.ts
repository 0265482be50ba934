/** What a trainer did for each client, and where the time went. Windows translate by key. */

export const ACTION_LABELS = {
  workout_session: 'Sessions',
  workout_plan: 'Workout plans',
  nutrition_plan: 'Nutrition plans',
  supplement_plan: 'Supplement plans',
  goal_update: 'Goals',
  note_added: 'Notes',
  message_sent: 'Messages',
  progress_reviewed: 'Measurements',
} as const;
export type ActionType = keyof typeof ACTION_LABELS;
export const ACTION_TYPES = Object.keys(ACTION_LABELS) as readonly ActionType[];

export const AREA_LABELS = {
  session_delivery: 'Sessions',
  plan_management: 'Planning',
  nutrition_management: 'Nutrition',
  communication: 'Chat',
  analytics: 'Analytics',
  goals: 'Goals',
  progress_review: 'Progress',
  admin: 'Admin',
} as const;
export type FeatureArea = keyof typeof AREA_LABELS;

export const isFeatureArea = (value: string): value is FeatureArea =>
  Object.hasOwn(AREA_LABELS, value);

/** A client under contract is neglected after more days than this without an action. */
export const NEGLECT_DAYS = 14;

export interface ActionCount {
  readonly type: ActionType;
  readonly label: string;
  readonly count: number;
  readonly count30d: number;
}

export interface ClientActionSummary {
  readonly clientId: string;
  readonly clientName: string;
  readonly totalActions: number;
  readonly totalActions30d: number;
  readonly daysSinceLastAction: number | null;
}

export interface TrainerActionsReport {
  readonly totalActions30d: number;
  readonly byType: readonly ActionCount[];
  readonly perClient: readonly ClientActionSummary[];
  readonly neglectedClients: readonly ClientActionSummary[];
}

export interface Minutes {
  readonly totalMinutes: number;
  readonly totalMinutes30d: number;
}

export interface TimeAllocation extends Minutes {
  readonly area: FeatureArea;
  readonly label: string;
  readonly percentOfTotal: number;
}

export interface ClientTimeAllocation extends Minutes {
  readonly clientId: string;
  /** Empty: the windows know the names. */
  readonly clientName: string;
  readonly breakdown: readonly TimeAllocation[];
}

/** Of the last 30 days, in whole minutes, the largest first. */
export interface TrainerTimeReport extends Minutes {
  readonly trainerId: string;
  readonly lastUpdated: string;
  readonly byArea: readonly TimeAllocation[];
  readonly perClient: readonly ClientTimeAllocation[];
  readonly sessionDeliveryMinutes: number;
  readonly communicationMinutes: number;
  /** Measured screen time; null in an estimate. */
  readonly trackedMinutes: number | null;
}
