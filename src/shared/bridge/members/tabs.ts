import { event, message, request } from '../member';

/** One for each list page with a form of its own for a new item. */
export type CreateRequestKey =
  | 'workout-template'
  | 'nutrition-template'
  | 'supplement-template'
  | 'habit-template'
  | 'survey'
  | 'task-manual'
  | 'task-recurring'
  | 'recipe';

/** What a screen is to do once, as soon as it shows. */
export interface TabErrand {
  /** Show the form of a new item. */
  readonly create?: CreateRequestKey | undefined;
  /** Bring this panel of a client's workspace into view. */
  readonly panel?: string | undefined;
  /** In that panel, this day of one of the client's contracts. */
  readonly day?:
    | { readonly contractId: string; readonly date: string; readonly sourceId: string }
    | undefined;
  /** Bring this message of a conversation into view. */
  readonly messageId?: string | undefined;
}

/** A tab on its way to another window. */
export interface TabDescriptor {
  readonly id: string;
  readonly title: string;
  readonly type: string;
  readonly params: Readonly<Record<string, string>>;
  readonly titleKey?: string;
  readonly icon?: string;
  readonly errand?: TabErrand | undefined;
}

export interface ReattachedTab {
  readonly tabId: string;
  readonly tabType: string;
  readonly tabParams: Readonly<Record<string, string>>;
}

export interface DetachedTabInfo extends ReattachedTab {
  readonly windowId: number;
}

/** Tabs that move between windows. */
export const tabMembers = {
  /** Opens it in the window that shows it already, or else in the main one. */
  openTabInMain: request<[tab: TabDescriptor]>('window:openTabInMain'),
  onTabOpen: event<TabDescriptor>('tab:open'),
  /** The shell of this window listens to events now. */
  shellReady: message('window:shellReady'),
  detachTab: request<
    [tabId: string, tabType: string, tabParams: Readonly<Record<string, string>>],
    { readonly windowId: number }
  >('window:detachTab'),
  reattachTab: request<[windowId: number]>('window:reattachTab'),
  onTabReattach: event<ReattachedTab>('tab:reattach'),
  closeDetachedTab: request<[tabId: string]>('window:closeDetachedTab'),
  onTabClosed: event<{ readonly tabId: string }>('tab:closed'),
  getDetachedTabs: request<[], readonly DetachedTabInfo[]>('window:getDetachedTabs'),
  updateDetachedTabTitle: request<[tabId: string, title: string]>('window:updateDetachedTabTitle'),
  onTabTitleChanged: event<{ readonly tabId: string; readonly title: string }>('tab:titleChanged'),
  broadcastToAll: request<[event: string, payload: unknown]>('window:broadcastToAll'),
};
