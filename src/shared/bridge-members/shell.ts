/*
 * Covers what a page asks of its own shell: windows and tabs, language and theme, updates, logs
 * and measurements. The helper used for an entry matters: request, bareRequest, message and event
 * are given argument or payload types, whereas own is given the complete type of the member, which
 * need not be a function, as platform shows. State usually comes as a pair of a read and an event,
 * such as getUpdateStatus with onUpdateStatus, so a page reads once and then follows the changes.
 * The string given to own is not necessarily a full channel name: onWindowStateChange has only the
 * beginning 'window-'.
 */
import type { Language } from '../language';
import type { DesktopRendererPerformanceBatch } from '../performance/renderer-batch';
import { bareRequest, event, message, own, request, type Unsubscribe } from './member';

/**
 * There is no value for "follow the system", so a page has to settle on one of the two before it
 * calls setTheme. The theme is wrapped in an object by getTheme but arrives bare in
 * onThemeChanged.
 */
export type ResolvedTheme = 'dark' | 'light';
/**
 * Says nothing about fullscreen; that is found only in the WindowState that getWindowState
 * returns.
 */
export type WindowStateChange = 'maximized' | 'unmaximized';

export interface WindowState {
  readonly maximized: boolean;
  readonly fullscreen: boolean;
}

/** A tab on its way to another window. */
export interface TabDescriptor {
  readonly id: string;
  readonly title: string;
  readonly type: string;
  /**
   * Values are strings only, so a number has to be written as text, such as { page: '2' }, and
   * parsed again by the window that opens the tab.
   */
  readonly params: Readonly<Record<string, string>>;
  readonly titleKey?: string;
  readonly icon?: string;
}

/**
 * Carries neither title nor icon, unlike TabDescriptor, so the receiving window has to work them
 * out from the type and the params.
 */
export interface ReattachedTab {
  readonly tabId: string;
  readonly tabType: string;
  readonly tabParams: Readonly<Record<string, string>>;
}

export interface DetachedTabInfo extends ReattachedTab {
  /**
   * The number that detachTab returned and reattachTab takes. To bring back a tab known only by
   * its id, look it up in getDetachedTabs and pass on this field.
   */
  readonly windowId: number;
}

/** Words of the two dialogs that the main process shows for a page that is gone or hangs. */
export type CrashDialogText = Readonly<
  Record<
    | 'rendererCrashedTitle'
    | 'rendererCrashedMessage'
    | 'rendererCrashedReload'
    | 'rendererCrashedQuit'
    | 'unresponsiveTitle'
    | 'unresponsiveMessage'
    | 'unresponsiveWait'
    | 'unresponsiveReload',
    string
  >
>;

/** Decides whether a staff notification may show, and with sound. Times are local `HH:MM`. */
export interface NotificationGateState {
  /**
   * All five fields are required, so setNotificationGate sends the whole state each time: to turn
   * off just the sound, a page repeats the quiet hours as well.
   */
  readonly enabled: boolean;
  readonly sound: boolean;
  readonly quietHoursEnabled: boolean;
  /**
   * Must be filled even while quietHoursEnabled is false, so test that switch before using the two
   * times.
   */
  readonly quietHoursFrom: string;
  readonly quietHoursTo: string;
}

/**
 * Each read and event delivers a complete status, so replace the old one. Merging would keep, say,
 * the percent of a finished download.
 */
export interface UpdateCheckStatus {
  /**
   * Does not narrow the optional fields for the compiler: even with 'update-downloaded' or
   * 'error', latestVersion and error may be undefined by type.
   */
  readonly status:
    | 'unconfigured'
    | 'up-to-date'
    | 'checking'
    | 'update-available'
    | 'downloading'
    | 'update-downloaded'
    | 'error';
  readonly currentVersion: string;
  readonly latestVersion?: string;
  /** False when the user can only be offered a link. */
  readonly canInstall?: boolean;
  readonly percent?: number;
  readonly downloadUrl?: string;
  readonly error?: string;
  /**
   * This and the next three fields stand apart from status, so outdated can be true together with
   * 'up-to-date' or 'error'. Undefined is not the same as a check that answered false.
   */
  readonly policyChecked?: boolean;
  readonly outdated?: boolean;
  readonly recommendedVersion?: string;
  readonly recommendedDownloadUrl?: string;
}

/**
 * The first argument of rendererLog, ahead of the tag; there are no levels for debug or info, so
 * such lines have to use 'log'.
 */
export type RendererLogLevel = 'log' | 'warn' | 'error';

/** Windows, tabs, language, theme, updates, logs and measurements. */
export const shellMembers = {
  platform: own<string>(''),
  getAppVersion: bareRequest<[], string>('app:getVersion'),
  openMicrophoneSettings: request('app:openMicrophoneSettings'),

  minimizeWindow: request('window:minimize'),
  maximizeWindow: request('window:maximize'),
  closeWindow: request('window:close'),
  setResizable: request<[resizable: boolean]>('window:setResizable'),
  setSize: request<[width: number, height: number]>('window:setSize'),
  getWindowState: bareRequest<[], WindowState>('window:getState'),
  onWindowStateChange:
    own<(listener: (state: WindowStateChange) => void) => Unsubscribe>('window-'),

  openTabInMain: request<[tab: TabDescriptor]>('window:openTabInMain'),
  onTabOpen: event<TabDescriptor>('tab:open'),
  detachTab: request<
    [tabId: string, tabType: string, tabParams: Readonly<Record<string, string>>],
    { readonly windowId: number }
  >('window:detachTab'),
  reattachTab: request<[windowId: number]>('window:reattachTab'),
  onTabReattach: event<ReattachedTab>('tab:reattach'),
  getDetachedTabs: request<[], readonly DetachedTabInfo[]>('window:getDetachedTabs'),
  updateDetachedTabTitle: request<[tabId: string, title: string]>('window:updateDetachedTabTitle'),
  onTabTitleChanged: event<{ readonly tabId: string; readonly title: string }>('tab:titleChanged'),
  broadcastToAll: request<[event: string, payload: unknown]>('window:broadcastToAll'),

  getLanguage: bareRequest<[], Language>('get-language'),
  setLanguage: message<[language: Language]>('set-language'),
  onLanguageChange: event<Language>('language-changed'),
  setCrashDialogText: message<[text: CrashDialogText]>('set-crash-dialog-text'),

  getTheme: request<[], { readonly theme: ResolvedTheme }>('window:getTheme'),
  setTheme: request<[theme: ResolvedTheme]>('window:setTheme'),
  onThemeChanged: event<ResolvedTheme>('theme:changed'),

  getUpdateStatus: bareRequest<[], UpdateCheckStatus>('update:getStatus'),
  checkForUpdate: request<[], UpdateCheckStatus>('update:checkNow'),
  /** True when the application restarts into a downloaded update. */
  quitAndInstall: request<[], boolean>('update:quitAndInstall'),
  onUpdateStatus: event<UpdateCheckStatus>('update:status'),

  setNotificationGate: message<[gate: NotificationGateState]>('notifications:setGate'),
  /** Arrives as one record of `level`, `tag` and `args`. */
  rendererLog:
    own<(level: RendererLogLevel, tag: string, ...values: unknown[]) => void>('renderer:log'),

  desktopPerformanceGetEnabled: own<() => Promise<boolean>>('performance:get-enabled'),
  desktopPerformanceSignal:
    own<(batch: DesktopRendererPerformanceBatch) => void>('performance:signal'),
  productUsageGetSetting: bareRequest<
    [],
    { readonly available: boolean; readonly enabled: boolean }
  >('product-usage:setting:get'),
  productUsageSetSetting: bareRequest<[enabled: boolean], unknown>('product-usage:setting:set'),
  productUsageSignal: bareRequest<[signal: unknown], unknown>('product-usage:signal'),
  enqueueScreenTimeEvents: request<[events: readonly unknown[]], { readonly queued: number }>(
    'screen-time:enqueue',
  ),
  onScreenTimeIdle: event<boolean>('screen-time:idle'),
};
