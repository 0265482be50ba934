import { BRAND_CONFIG } from '@shared/brand/brand-config';
import type { DetachedTabInfo, ReattachedTab } from '@shared/bridge/members/tabs';
import { desktop } from '../platform/current';
import type { DesktopWindow } from '../platform/desktop';
import { sendEvent } from '../services/broadcast';
import { bringForward } from './bring-forward';
import { attachContextMenu } from './edit-context-menu';
import { guardAppPage } from './external-links';
import { mainWindowRef } from './main-window';
import { relayPageConsole } from './page-console';
import { watchPageFailures } from './page-failures';
import { whenShellListens } from './shell-listeners';
import { appWindowDefaults } from './window-defaults';

/** The windows of popped-out tabs, in order of opening. */
const detachedWindows = new Map<DesktopWindow, ReattachedTab>();

/** Windows whose tab ends with them instead of returning. */
const closingTabs = new WeakSet<DesktopWindow>();

const windowTitle = (title: string): string =>
  title === BRAND_CONFIG.appName ? title : `${title} - ${BRAND_CONFIG.appName}`;

/** The page learns its tab from its own address. */
function describeTab({ tabId, tabType, tabParams: { title: given, ...params } }: ReattachedTab) {
  const title = given?.trim() && given !== tabType ? given : BRAND_CONFIG.appName;
  const query = new URLSearchParams({ detached: 'true', tabId, tabType, ...params, title });
  return { title, fragment: `/detached?${query}` };
}

function returnTab(window: DesktopWindow): void {
  const tab = detachedWindows.get(window);
  detachedWindows.delete(window);
  const main = mainWindowRef();
  if (!tab || !main) return;
  whenShellListens(main, () => {
    if (closingTabs.has(window)) sendEvent(main.page, 'onTabClosed', { tabId: tab.tabId });
    else sendEvent(main.page, 'onTabReattach', tab);
  });
}

/** `assertSameAccount` keeps a window that a sign-out has overtaken from staying behind. */
export async function openTabWindow(
  tab: ReattachedTab,
  assertSameAccount: () => void,
): Promise<DesktopWindow> {
  const { title, fragment } = describeTab(tab);
  const beneath = [...detachedWindows.keys()].at(-1) ?? mainWindowRef();
  const window = await desktop().windows.create({
    ...appWindowDefaults(),
    title: windowTitle(title),
    size: { width: 1000, height: 700 },
    minSize: { width: 600, height: 400 },
    position: beneath && { beside: beneath.bounds },
  });
  guardAppPage(window.page);
  attachContextMenu(window);
  watchPageFailures(window);
  relayPageConsole(window.page);
  detachedWindows.set(window, tab);
  window.on('closed', () => returnTab(window));
  try {
    await window.load({ kind: 'app', page: 'window', fragment });
    assertSameAccount();
    // Its tab has stayed in the main window, which must not take it out now.
    if (window.destroyed) throw new Error('The window was closed while it opened');
  } catch (error) {
    // First, or closing would return a tab that never left.
    detachedWindows.delete(window);
    window.destroy();
    throw error;
  }
  await bringForward(window);
  return window;
}

/** A page that holds a draft refuses for now, and closes itself once that is saved or discarded. */
export async function closeTabWindow(window: DesktopWindow): Promise<void> {
  closingTabs.add(window);
  await window.close();
}

export const tabOfWindow = (window: DesktopWindow): ReattachedTab | undefined =>
  detachedWindows.get(window);

export const windowOfTab = (tabId: string): DesktopWindow | undefined =>
  [...detachedWindows].find(([, tab]) => tab.tabId === tabId)?.[0];

export const listDetachedTabs = (): DetachedTabInfo[] =>
  [...detachedWindows].map(([window, tab]) => ({ windowId: window.id, ...tab }));

export async function retitleTabWindow(window: DesktopWindow, title: string): Promise<void> {
  const tab = detachedWindows.get(window);
  if (!tab) return;
  detachedWindows.set(window, { ...tab, tabParams: { ...tab.tabParams, title } });
  const main = mainWindowRef();
  if (main)
    whenShellListens(main, () =>
      sendEvent(main.page, 'onTabTitleChanged', { tabId: tab.tabId, title }),
    );
  await window.setTitle(windowTitle(title));
}

/** At the end of a session: closing these windows must not hand their tabs to the next account. */
export const forgetTabWindows = (): void => detachedWindows.clear();
