/*
 * Moves tabs into windows of their own and back, and routes requests to open, rename or close a
 * tab to the window that holds it. Rights follow from the window that sent the request, compared
 * with the tab it holds, and not from the ids in the request. Events for a window go through
 * shellReady and its queue where the page may not be listening yet. A refusal ends the handler at
 * once, so the steps after a check can rely on it.
 */
import { z } from 'zod';
import { logger } from '../../../logger';
import { bringForward } from '../../../windows/bring-forward';
import { mainWindowRef } from '../../../windows/main-window';
import { inMainWindow, shellReady, whenShellListens } from '../../../windows/shell-listeners';
import {
  closeTabWindow,
  listDetachedTabs,
  openTabWindow,
  retitleTabWindow,
  tabOfWindow,
  windowOfTab,
} from '../../../windows/tab-windows';
import { sendEvent } from '../../broadcast';
import { BaseIpcHandler } from '../base-ipc-handler';
import { refuse, unlabelled } from '../failure';
import type { RequestTable } from '../request-table';

/**
 * Serves as the schemas' message too, so an id of the wrong type gets the same answer as an id of
 * another window.
 */
const NOT_THE_OWNER = 'Authenticated owning detached window required';

const params = z.record(z.string(), z.string());
/**
 * Loose, so that fields not listed here, such as titleKey, reach the window that opens the tab.
 * All params must be strings.
 */
const tabSchema = z.looseObject({ id: z.string(), title: z.string(), type: z.string(), params });
// biome-ignore lint/suspicious/noControlCharactersInRegex: a window title must not contain them
const VALID_TITLE = /^[^\u0000-\u001f\u007f]{1,512}$/;

function fail(error: string): never {
  return refuse({ success: false, error });
}

/** Tabs that move between the main window and windows of their own. */
export class TabsIpcHandler extends BaseIpcHandler {
  readonly requests: RequestTable = {
    detachTab: {
      label: 'Detach tab',
      args: z.tuple([z.string().min(1), z.string().min(1), params]),
      run: async ([tabId, tabType, tabParams], { account }) => {
        // Opening is awaited, so the account could change meanwhile; assertSame goes along to
        // check that it hasn't.
        const { id } = await openTabWindow({ tabId, tabType, tabParams }, account.assertSame);
        logger.info('[WindowIPC] Tab detached:', { tabId, tabType, windowId: id });
        return { windowId: id };
      },
      failure: unlabelled('[WindowIPC] Failed to detach tab:'),
    },
    reattachTab: {
      label: 'Reattach tab',
      args: z.tuple([z.number(NOT_THE_OWNER)]),
      run: async ([windowId], { window }) => {
        // The id must be that of the asking window. Even the main window can't send back a tab
        // that is shown elsewhere.
        if (window.id !== windowId) fail(NOT_THE_OWNER);
        if (!tabOfWindow(window)) fail('Window not found');
        // Only closes the window; no event is sent from here, as the tab's return is part of the
        // closing. If the page refuses to unload, the tab stays where it is.
        const outcome = await window.close();
        if (outcome === 'refused') fail('Window close was prevented by unsaved changes');
      },
      failure: unlabelled('[WindowIPC] Failed to reattach tab:'),
    },
    closeDetachedTab: {
      label: 'Close tab',
      args: z.tuple([z.string()]),
      run: async ([tabId], { window }) => {
        const own = windowOfTab(tabId);
        // A tab without a window counts as closed, so asking twice does no harm.
        if (!own) return;
        // The main window may close any tab's window, a tab's window only itself.
        if (window !== own && window !== mainWindowRef()) fail(NOT_THE_OWNER);
        await closeTabWindow(own);
      },
    },
    openTabInMain: {
      label: 'Open tab',
      // safeParse leaves data undefined for a bad tab, and fail then refuses with a plain message
      // in place of the schema's. Params of { id: 1 } end here, as 1 isn't a string.
      args: ([tab]) => [tabSchema.safeParse(tab).data ?? fail('Invalid tab')],
      run: async ([tab], { window }) => {
        const own = windowOfTab(tab.id);
        if (own) {
          // A tab that has a window is opened there, whoever asks. The event waits until that page
          // listens, while the window comes forward straight away.
          whenShellListens(own, () => sendEvent(own.page, 'onTabOpen', tab));
          return bringForward(own);
        }
        // The main window opens its own tabs itself, so it is refused here unless the tab has a
        // window.
        if (!tabOfWindow(window)) fail('Detached window required');
        await inMainWindow(({ page }) => sendEvent(page, 'onTabOpen', tab));
      },
    },
    shellReady: { label: 'Tell what has waited', run: (_, { window }) => shellReady(window) },
    updateDetachedTabTitle: {
      label: 'Rename tab',
      args: z.tuple([z.string(NOT_THE_OWNER), z.string('Invalid tab title')]),
      run: ([tabId, title], { window }) => {
        // A window without a tab gives undefined, which equals no id, so it is refused as well.
        if (tabOfWindow(window)?.tabId !== tabId) fail(NOT_THE_OWNER);
        // Tests the title as it was sent: a line break at the end is refused, although trimming
        // would remove it. The first test catches titles of spaces only, which the pattern would
        // let through.
        if (!title.trim() || !VALID_TITLE.test(title)) fail('Invalid tab title');
        return retitleTabWindow(window, title.trim());
      },
    },
    getDetachedTabs: { label: 'List detached tabs', run: listDetachedTabs },
    // No event is safe for one page to send to all the others, so none is relayed.
    broadcastToAll: {
      label: 'Broadcast',
      args: z.tuple([z.string(), z.unknown()]),
      run: ([channel]) => {
        logger.warn('[WindowIPC] Rejected broadcast to non-allowlisted channel:', channel);
        fail('Channel not allowed');
      },
    },
  };
}
