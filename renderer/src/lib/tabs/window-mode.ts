/*
 * Reads from the URL fragment which tab a detached window shows; a fragment without the prefix,
 * the flag, an id or a type means the main window.
 */
import type { TabParams } from './tab';

export interface DetachedModeInfo {
  readonly isDetached: true;
  readonly tabId: string;
  readonly tabType: string;
  readonly tabParams: TabParams;
  readonly title: string;
}

export type WindowMode = DetachedModeInfo | { readonly isDetached: false };

const DETACHED_PREFIX = '#/detached?';
const MAIN_WINDOW: WindowMode = { isDetached: false };

/** Whether this page is the main window or a popped-out tab. It never changes while it lives. */
export function getWindowMode(fragment = window.location.hash): WindowMode {
  if (!fragment.startsWith(DETACHED_PREFIX)) return MAIN_WINDOW;
  const query = new URLSearchParams(fragment.slice(DETACHED_PREFIX.length));
  // What isn't named here becomes the tab's params:
  // `detached=true&tabId=client-7&tabType=client-detail&clientId=7` leaves `{ clientId: '7' }`.
  // Params therefore can't use these four names.
  const { detached, tabId, tabType, title, ...tabParams } = Object.fromEntries(query);
  if (detached !== 'true' || !tabId || !tabType) return MAIN_WINDOW;
  return { isDetached: true, tabId, tabType, tabParams, title: title ?? tabType };
}
