/*
 * Drives the real layout store through its own actions and compares the panes, written as text,
 * with the expected text. Each test starts with tabs a, b and c in one pane and c active, while a
 * plain record receives what the store saves. Tests of a restart or a popped-out window load the
 * store's module afresh, because it settles its window mode while loading.
 */
import type { StoredPageItem } from '@shared/bridge/members/page-storage';
import { toast } from 'sonner';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { i18n } from '@/i18n';
import type { TabRequest } from '@/lib/tabs/tab';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { resetAccount } from './account-reset';
import { openAccountStorage } from './account-storage';
import { type LayoutState, useLayoutStore } from './layout-store';

/**
 * The title equals the id, so setting the title "a" on tab a changes nothing.
 */
const tab = (id: string, more: Partial<TabRequest> = {}): TabRequest => ({
  id,
  type: 'task-detail',
  title: id,
  params: {},
  ...more,
});
const layout = useLayoutStore.getState;

/** The panes as text, with the active tab in brackets: "a [b] c". */
const shown = ({ panes } = layout()) =>
  panes
    .map((pane) => pane.tabs.map((id) => (id === pane.activeTabId ? `[${id}]` : id)).join(' '))
    .join(' | ');

/** What the mirror holds of this page's storage. */
let stored: Record<string, string>;
const pageStorage = {
  setPageItem: async ({ name, value }: StoredPageItem) => {
    // A missing value becomes an empty string, so the record holds strings only.
    stored = { ...stored, [name]: value ?? '' };
    return { success: true };
  },
};

/** The store of a page that loads now. */
async function reload(fragment = '') {
  // Must precede the import: the store reads the window mode just once, as its module loads.
  window.location.hash = fragment;
  // The imports below now yield new instances; the store imported at the top stays the old one.
  vi.resetModules();
  await (await import('@/i18n')).showLanguage('de');
  const { useLayoutStore: store } = await import('./layout-store');
  const { useAuthStore: auth } = await import('./auth-store');
  auth.getState().setAuth(ACCOUNT);
  // Comes after the store has loaded, since its listener restores the layout when the storage
  // opens.
  (await import('./account-storage')).openAccountStorage(ACCOUNT.userId, stored);
  return store.getState;
}

signedIn();
beforeEach(async () => {
  stored = {};
  stubBridge(pageStorage);
  openAccountStorage(ACCOUNT.userId, stored);
  for (const id of ['a', 'b', 'c']) layout().openTab(tab(id));
});
// The reset puts the layout back to its initial state, and without the hash a later reload is a
// main window again.
afterEach(() => {
  resetAccount();
  window.location.hash = '';
});

// The arrays merely run several actions in order within one expression. In "closing the others", a
// survives because it is pinned and b because it is named, so only c goes.
it.each<[string, (layout: LayoutState) => unknown, string]>([
  ['opening an open tab', (l) => l.openTab(tab('a')), '[a] b c'],
  ['closing the last', (l) => l.closeTab('c'), 'a [b]'],
  ['closing in the middle', (l) => [l.setActiveTab('main', 'b'), l.closeTab('b')], 'a [c]'],
  ['closing in the background', (l) => l.closeTab('a'), 'b [c]'],
  ['closing the others', (l) => [l.pinTab('a'), l.closeOtherTabs('b')], 'a [b]'],
  ['closing the others of an unknown tab', (l) => l.closeOtherTabs('x'), 'a b [c]'],
  ['closing all', (l) => [l.pinTab('b'), l.pinTab('c'), l.closeAllTabs()], '[b] c'],
  ['going on from the last', (l) => l.cycleTab(1), '[a] b c'],
  ['going back from the first', (l) => [l.cycleTab(1), l.cycleTab(-1)], 'a b [c]'],
  ['opening a popped-out tab', (l) => [l.detachTab('c'), l.openTab(tab('c'))], 'a [b]'],
  [
    'opening a popped-out tab whose record was closed',
    (l) => [l.detachTab('c'), l.closeOtherTabs('a'), l.openTab(tab('c'))],
    '[a]',
  ],
  ['returning', (l) => [l.detachTab('a'), l.reattachTab('a', 'help', {}, 'A')], 'b c [a]'],
  ['returning a tab that never left', (l) => l.reattachTab('a', 'help', {}, 'A'), '[a] b c'],
])('%s', (_, act, expected) => {
  act(layout());
  expect(shown()).toBe(expected);
});

// Index 0 puts a ahead of c, and main, having lost its active tab, falls back to b.
it('moves a tab to another pane, which becomes the active one', () => {
  const other = { id: 'other', tabs: ['c'], activeTabId: 'c' };
  useLayoutStore.setState({ panes: [{ id: 'main', tabs: ['a', 'b'], activeTabId: 'a' }, other] });
  layout().moveTab('a', 'main', 'other', 0);
  expect([shown(), layout().activePaneId]).toEqual(['[b] | [a] c', 'other']);
});

it('refreshes a reopened tab but keeps its marks, and lets the section follow', () => {
  layout().openTab(tab('a', { titleKey: 'nav.tasks', icon: 'flag' }));
  layout().pinTab('a');
  // Has no icon, so the earlier one stays, while the client in its params moves the section.
  const again = tab('a', { title: 'New', params: { clientId: '1' } });
  layout().openTab(again);
  expect(layout().tabs.a).toEqual({ ...again, icon: 'flag', pinned: true, dirty: false });
  expect(layout().activeSection).toBe('clients');
});

it('has a popped-out tab back with what its window has shown last', () => {
  stubBridge({ ...pageStorage, openTabInMain: async () => ({ success: true }) });
  layout().detachTab('a');
  // While a is detached this only updates its record and forwards the request, hence the extra
  // bridge method. The empty params on return then don't replace client 2.
  layout().openTab(tab('a', { params: { clientId: '2' } }));
  layout().reattachTab('a', 'task-detail', {}, 'a');
  expect(layout().tabs.a?.params).toEqual({ clientId: '2' });
});

it('makes no new state for an unchanged title', () => {
  const before = layout();
  layout().setTabTitle('a', 'a');
  // Identity matters here: a new state object would notify every subscriber.
  expect(layout()).toBe(before);
});

describe('after a restart', () => {
  it('has its tabs, clean, and can open one that was popped out', async () => {
    layout().setTabDirty('a', true);
    layout().pinTab('a');
    layout().detachTab('b');
    // Saving reaches the bridge asynchronously, so the restart has to wait for the layout without
    // b.
    await vi.waitFor(() => expect(stored['quorvandel-layout']).toContain('"tabs":["a","c"]'));
    const restored = await reload();
    expect(restored().tabs.a).toMatchObject({ pinned: true, dirty: false });
    // Detached ids aren't saved, so b opens here instead of being forwarded.
    restored().openTab(tab('b'));
    expect(shown(restored())).toBe('a c [b]');
  });

  it('is empty when the stored layout is damaged', async () => {
    // Valid JSON of the wrong shape, so parsing alone wouldn't reject it.
    stored = { 'quorvandel-layout': '{"panes":7}' };
    expect((await reload())().tabs).toEqual({});
  });
});

it("in a popped-out window forwards tabs and leaves the main window's layout alone", async () => {
  // The refusal makes unwrapping throw, which leads to the toast awaited at the end.
  const openTabInMain = vi.fn(async () => ({ success: false }));
  stubBridge({ ...pageStorage, openTabInMain });
  const error = vi.spyOn(toast, 'error');
  const detached = await reload('#/detached?detached=true&tabId=a&tabType=help');
  detached().openTab(tab('d'));
  detached().toggleSidebar();
  expect(openTabInMain).toHaveBeenCalledWith(tab('d'));
  expect(detached().tabs).toEqual({});
  // Had this window saved its layout, the toggle would have stored false.
  expect(stored['quorvandel-layout']).toContain('"sidebarVisible":true');
  const sentence = i18n.t('errors.generic');
  await vi.waitFor(() => expect(error).toHaveBeenCalledWith(sentence, expect.anything()));
});
