/*
 * Binds the calls for windows and tabs, the theme, page storage and the language to bridge members
 * by name. Reads that a page needs in order to draw itself have a usable fallback, such as the
 * dark theme or `en`. `oneWay` members send without giving a response to wait for.
 */
import { empty, event, nothing, oneWay, request } from './bridge-calls';

/**
 * `getState` falls back to the bare state, not wrapped by `empty`, so its fields are read
 * directly.
 */
export const win = {
  minimize: request('minimizeWindow'),
  maximize: request('maximizeWindow'),
  close: request('closeWindow'),
  getState: request('getWindowState', { maximized: false, fullscreen: false }),
  onStateChange: event('onWindowStateChange'),
  setResizable: request('setResizable', nothing),
  setSize: request('setSize', nothing),
  openTabInMain: request('openTabInMain'),
  onTabOpen: event('onTabOpen'),
  shellReady: oneWay('shellReady'),
  updateDetachedTabTitle: request('updateDetachedTabTitle'),
  onTabTitleChanged: event('onTabTitleChanged'),
  detachTab: request('detachTab'),
  reattachTab: request('reattachTab', nothing),
  closeDetachedTab: request('closeDetachedTab', nothing),
  onTabClosed: event('onTabClosed'),
  getDetachedTabs: request('getDetachedTabs', empty([])),
  broadcastToAll: request('broadcastToAll', nothing),
  onTabReattach: event('onTabReattach'),
  setTimezone: request('setTimezone', nothing),
  openMicrophoneSettings: request('openMicrophoneSettings'),
};

/** The resolved theme: what "system" means on this machine is settled before it is sent. */
export const theme = {
  get: request('getTheme', empty({ theme: 'dark' })),
  set: request('setTheme', nothing),
  onChange: event('onThemeChanged'),
};

export const pageStorage = {
  get: request('getPageItems', empty({})),
  set: request('setPageItem'),
  onChange: event('onPageItemChanged'),
};

/**
 * `get` answers a bare string. A missing member gives `en`, but a member that fails makes the call
 * reject, so a caller has to handle that.
 */
export const language = {
  get: request('getLanguage', 'en'),
  set: oneWay('setLanguage'),
  setCrashDialogText: oneWay('setCrashDialogText'),
  onChange: event('onLanguageChange'),
};
