/*
 * Plays the life of detached tabs in a whole main process: moving out and back, renaming, closing,
 * crashes, another launch and the end of the session. The tests share one app and run in order.
 * Those that destroy the main window put its successor into main, on which the later ones depend.
 * A page keeps the events it has received, so some tests compare with a count taken at their
 * start.
 */
import { StandInWindow } from '@main/platform/testing/stand-in-windows';
import { type RunningMain, runMain } from '@main/testing/running-main';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';

let app: RunningMain;
let main: StandInWindow;

beforeAll(async () => {
  app = await runMain();
  main = await app.signIn('trainer');
});
afterAll(() => app.release());

const askFrom = (window: StandInWindow, channel: string, ...args: unknown[]) =>
  app.desktop.requests.invokeFrom(window, `window:${channel}`, ...args);
const refusal = (error: string) => ({ success: false, error });

/**
 * Detaches a tab the way the main page does and returns its window, already listening.
 */
async function popOut(tabId: string, title: string): Promise<StandInWindow> {
  await askFrom(main, 'detachTab', tabId, 'client-detail', { title, clientId: '7' });
  // A new window is the last in the list. If none has opened, the last may be the main window,
  // which the next line catches.
  const window = app.desktop.windows.all().at(-1);
  if (!window || window === main) throw new Error('No window has opened');
  // Stands for the page's message that it listens. Without it, events for this window would be
  // held back.
  app.desktop.requests.tellFrom(window, 'window:shellReady');
  return window;
}

it('carries a tab into its window, and back under its latest title', async () => {
  const window = await popOut('a', 'Anna Roth');
  expect(window.title).toBe('Anna Roth - Quorvandel');
  // The tab travels in the address: its params join the query, with the title last and its space
  // written as a plus.
  expect(window.page.url.split('#')[1]).toBe(
    '/detached?detached=true&tabId=a&tabType=client-detail&clientId=7&title=Anna+Roth',
  );
  await askFrom(window, 'updateDetachedTabTitle', 'a', ' Anna Nowak ');
  // The title arrives trimmed, and the main window hears of it while the tab is still outside.
  expect(main.page.received('tab:titleChanged')).toEqual([{ tabId: 'a', title: 'Anna Nowak' }]);

  // Acts like a page with unsaved changes, so the close is refused and the tab must still be
  // listed.
  window.page.refusesUnload = true;
  expect(await askFrom(window, 'reattachTab', window.id)).toEqual(
    refusal('Window close was prevented by unsaved changes'),
  );
  expect(await askFrom(main, 'getDetachedTabs')).toMatchObject({ data: [{ windowId: window.id }] });
  window.page.refusesUnload = false;
  await askFrom(window, 'reattachTab', window.id);
  // Comes back with the new title in its params, not with the one it was detached under.
  expect(main.page.received('tab:reattach')).toEqual([
    { tabId: 'a', tabType: 'client-detail', tabParams: { clientId: '7', title: 'Anna Nowak' } },
  ]);
});

it('opens the first window beside the main one, and each further one beside the last', async () => {
  const first = await popOut('h', 'Hanna');
  const second = await popOut('i', 'Ida');
  // Positions are given relative to another window: the first takes the main window's bounds, the
  // second those of the first.
  expect(first.options.position).toEqual({ beside: main.bounds });
  expect(second.options.position).toEqual({ beside: first.bounds });
  // Removes both, so that they don't remain as the last window for the tests that follow.
  for (const window of [first, second]) window.destroy();
});

it('lets a window act for its own tab only, and opens other tabs in the main window', async () => {
  const window = await popOut('b', 'Ben');
  const tab = { id: 'help', title: 'Help', type: 'help', params: {}, titleKey: 'nav.help' };
  const notTheOwner = refusal('Authenticated owning detached window required');
  // The five refusals, in order: a window id that isn't the sender's, a tab id that isn't the
  // sender's, a title with a line break, a tab without a window asked for by the main window, and
  // a param that isn't a string.
  expect([
    await askFrom(main, 'reattachTab', window.id),
    await askFrom(window, 'updateDetachedTabTitle', 'other', 'Title'),
    await askFrom(window, 'updateDetachedTabTitle', 'b', 'Two\nlines'),
    await askFrom(main, 'openTabInMain', tab),
    await askFrom(window, 'openTabInMain', { ...tab, params: { id: 1 } }),
  ]).toEqual([
    notTheOwner,
    notTheOwner,
    refusal('Invalid tab title'),
    refusal('Detached window required'),
    refusal('Invalid tab'),
  ]);

  // Has the id of the detached tab, so it belongs in that window. The errand is unknown to the
  // schema and must arrive all the same.
  const again = { ...tab, id: 'b', errand: { create: 'survey' } };
  await askFrom(main, 'openTabInMain', again);
  await askFrom(window, 'openTabInMain', tab);
  // Each window has exactly one event, so neither tab was also opened in the other place and the
  // refused requests sent nothing.
  expect(window.page.received('tab:open')).toEqual([again]);
  expect(main.page.received('tab:open')).toEqual([tab]);
  window.destroy();
});

it('closes a tab with its window, also when a draft delays that, and for no other tab', async () => {
  const [window, other] = [await popOut('d', 'Dora'), await popOut('e', 'Emil')];
  // Earlier tests have already returned tabs, so only the difference counts.
  const returned = main.page.received('tab:reattach').length;
  // A tab's window is neither the owner of another tab nor the main window.
  expect(await askFrom(other, 'closeDetachedTab', 'd')).toMatchObject({ success: false });
  await askFrom(other, 'closeDetachedTab', 'e');
  window.page.refusesUnload = true;
  await askFrom(main, 'closeDetachedTab', 'd');
  // "e" is gone at once, while "d" is held by its draft although the main window asked for the
  // closing.
  expect([window.destroyed, other.destroyed]).toEqual([false, true]);

  window.page.refusesUnload = false;
  // An ordinary close, without a new request. That it still counts as closing the tab shows that
  // the earlier request was remembered.
  await window.close();
  // In the order in which the windows went: "e" first, then "d" when its page let go.
  expect(main.page.received('tab:closed')).toEqual([{ tabId: 'e' }, { tabId: 'd' }]);
  // Closed tabs must not come back to the main window as well.
  expect(main.page.received('tab:reattach')).toHaveLength(returned);
});

it('leaves a tab in place whose window is closed while it opens', async () => {
  // Destroys the window in the middle of its loading. The replacement holds for one load only, and
  // is a plain function because it needs the window as its this.
  vi.spyOn(StandInWindow.prototype, 'load').mockImplementationOnce(async function (
    this: StandInWindow,
  ) {
    this.destroy();
  });
  const response = await askFrom(main, 'detachTab', 'f', 'client-detail', { title: 'Finn' });
  // A success here would make the main window give up a tab that has no window.
  expect(response).toMatchObject({ success: false });
});

it.each([
  ['only a tab has a window', false],
  ['the last window has just been closed', true],
])('opens the main window again at another launch while %s', async (_, closesTab) => {
  const window = await popOut('g', 'Gina');
  // Destroyed without asking the page, so nothing can delay it.
  main.destroy();
  if (closesTab) window.destroy();
  // Counts main windows only. In the first case the tab's window is still open, and must not pass
  // for one.
  expect(app.windowsOf('window')).toHaveLength(0);
  app.desktop.app.launchAgain();
  // The new window takes the old one's place for the tests that follow.
  main = await app.shown('window');
});

it('opens the main window for a tab, which that gets as soon as it listens', async () => {
  const window = await popOut('h', 'Hanna');
  main.destroy();
  const tab = { id: 'help', title: 'Help', type: 'help', params: {} };
  // The answer is already a success once the window is on its way; the tab itself is delivered
  // later.
  expect(await askFrom(window, 'openTabInMain', tab)).toEqual({ success: true });
  main = await app.shown('window');
  // Shown isn't yet listening: an event sent now would be lost, so it has to be held back.
  expect(main.page.received('tab:open')).toEqual([]);
  app.desktop.requests.tellFrom(main, 'window:shellReady');
  // Delivery follows the message asynchronously, hence the wait.
  await vi.waitFor(() => expect(main.page.received('tab:open')).toEqual([tab]));
});

it('tells the main window after a reload what it has missed since it crashed', async () => {
  const [window, other] = [await popOut('r', 'Rita'), await popOut('s', 'Sam')];
  // A function, because the count is read again at several points below.
  const returned = () => main.page.received('tab:reattach').length;
  const before = returned();
  main.page.crashed = true;
  // The first loss: the tab returns while the main page is crashed and can't receive it.
  await askFrom(window, 'reattachTab', window.id);
  main.page.crashed = false;
  await main.page.reload();
  // The second case: the page has been reloaded but hasn't said that it listens, so this tab must
  // wait, too.
  await askFrom(other, 'reattachTab', other.id);
  expect(returned()).toBe(before);
  app.desktop.requests.tellFrom(main, 'window:shellReady');
  // Both tabs, "r" from the crash and "s" from the reload, arrive with the one message.
  expect(returned()).toBe(before + 2);
});

it('closes the windows of a session that ends, and returns none of their tabs', async () => {
  const window = await popOut('c', 'Clara');
  const { handleAuthenticationFailure } = await import('../../../session/sign-out');
  // Set up only now, so tabs returned by earlier tests don't count.
  const send = vi.spyOn(main.page, 'send');
  // So that it is still there when the tab's window closes.
  main.page.refusesUnload = true;
  // Ends the session as a failed authentication does, without a request from a page.
  await handleAuthenticationFailure();
  expect(window.destroyed).toBe(true);
  // The main window is still there to receive the tab, so the missing event is due to the end of
  // the session.
  expect(send).not.toHaveBeenCalledWith('tab:reattach', expect.anything());
});
