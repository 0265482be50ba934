import { event, request } from '../member';

/** A tab on its way to another window. */
export interface TabDescriptor {
  readonly id: string;
  readonly title: string;
  readonly type: string;
  readonly params: Readonly<Record<string, string>>;
  readonly titleKey?: string;
  readonly icon?: string;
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
  openTabInMain: request<[tab: TabDescriptor]>('window:openTabInMain'),
  onTabOpen: event<TabDescriptor>('tab:open'),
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
