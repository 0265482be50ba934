/*
 * Tests the shell around the pages: when the page of a tab mounts, hides and goes, what it keeps
 * meanwhile, and how the activity bar, the sidebar and the library select follow the role, the
 * width and the open tab. The tests change the real stores and look at what the components make of
 * it, with a small mocked page for tasks. The account is reset after each test, as the stores
 * outlive a single one. Labels are looked up in German.
 */
import { AI_AVAILABILITY } from '@shared/ai/availability';
import { act, fireEvent, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { Dialog } from '@/components/ui/dialog';
import { openAiPage } from '@/features/ai/lib/open-ai-page';
import type { PageProps } from '@/features/contribution';
import { useEditorTabTitle } from '@/hooks/use-editor-tab-title';
import { resetConsentedReads } from '@/lib/query/consent-reset';
import { createQueryClient } from '@/lib/query/query-client';
import { layOutAhead } from '@/lib/tabs/lay-out-ahead';
import type { TabRequest } from '@/lib/tabs/tab';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { resetAccount } from '@/stores/account-reset';
import { anticipateTab, useAnticipatedTabStore } from '@/stores/anticipated-tab-store';
import { type PageRole, useAuthStore } from '@/stores/auth-store';
import { useChatStore } from '@/stores/chat-store';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { EditorHost } from '../tabs/editor-host';
import { resolveTabDrop } from '../tabs/tab-drop';
import { ActivityBar } from './activity-bar';
import { PageLibrarySelect } from './library-select';
import { Sidebar } from './sidebar';

/**
 * The task ids whose page was rendered, in the order of their first render. Later renders add
 * nothing, so the tests can tell which pages have mounted at all.
 */
const rendered = new Set<string | undefined>();

/**
 * The page behind each task tab. `params.state` selects its behaviour: `asking` opens a dialog,
 * `named` sets the tab's title and `broken` throws. The input is uncontrolled, so a draft lives in
 * the DOM and survives only as long as the page stays mounted.
 */
function TaskPage({ params }: PageProps) {
  const [isAsking, setAsking] = useState(params.state === 'asking');
  // The line break and the outer spaces must be gone in the tab, where the title is expected as
  // `Call Anna`.
  useEditorTabTitle(params.state === 'named' ? ' Call\nAnna ' : undefined);
  rendered.add(params.taskId);
  if (params.state === 'broken') throw new Error('A fault of this page');
  return (
    <>
      <input aria-label={params.taskId} />
      <Dialog open={isAsking} onClose={() => setAsking(false)}>
        <input aria-label="answer" />
      </Dialog>
    </>
  );
}

// The rest of the registry stays real, but the task page is the only page in it, and no sidebar
// has content.
vi.mock('@/features/registry', async (original) => ({
  ...(await original()),
  PAGE_COMPONENTS: { 'task-detail': (props: PageProps) => <TaskPage {...props} /> },
  SIDEBAR_COMPONENTS: {},
}));

/**
 * The id is also the tab's title and the label of the page's input, so one name finds all of them.
 */
const openTask = (taskId: string, state = '') =>
  act(() => openTab({ id: taskId, type: 'task-detail', title: taskId, params: { taskId, state } }));
/**
 * A query by role passes over hidden elements, so this finds only the input of the page in view.
 * Pages drawn out of sight are looked up by label instead.
 */
const field = (name: string) => screen.getByRole('textbox', { name });
const click = (name: string) => userEvent.click(screen.getByRole('button', { name }));

signedIn();
// `void` drops the return value, since Vitest would call a returned function as a cleanup.
beforeEach(() => void stubBridge());
afterEach(() => {
  act(resetAccount);
  rendered.clear();
  vi.restoreAllMocks();
});

describe('the pages of the tabs', () => {
  it('mount on their first visit, and keep their drafts until they are closed', async () => {
    for (const id of ['a', 'b', 'c']) openTask(id);
    render(<EditorHost />);
    // The tab opened last is the active one; `a` and `b` have not been drawn yet.
    expect([...rendered]).toEqual(['c']);
    await userEvent.type(field('c'), 'draft');
    await userEvent.click(screen.getByRole('tab', { name: 'a' }));
    openTask('c');
    expect(field('c')).toHaveValue('draft');
    // Showing `c` again adds nothing, and `b` was never visited.
    expect([...rendered]).toEqual(['c', 'a']);

    act(() => useLayoutStore.getState().closeTab('c'));
    openTask('c');
    // Closing the tab unmounted its page, so this is a new, empty input.
    expect(field('c')).toHaveValue('');
  });

  it('are drawn ahead for the tab that is probably opened next, and then only shown', async () => {
    openTask('a');
    render(<EditorHost />);
    const task: TabRequest = { id: 'b', type: 'task-detail', title: 'b', params: { taskId: 'b' } };
    // Draws the page without opening a tab: it is in the document but out of view, and the bar
    // still has one tab.
    await act(() => anticipateTab(task));
    const drawn = screen.getByLabelText('b');
    expect(drawn).not.toBeVisible();
    expect(field('a')).toBeVisible();
    expect(screen.getAllByRole('tab')).toHaveLength(1);

    // Late data must not cost the page its layout.
    layOutAhead(task.id);
    await act(() =>
      useAnticipatedTabStore.setState({
        tab: { ...task, title: 'late', dirty: false, pinned: false },
      }),
    );
    // An inline `display: none` would discard the layout made ahead, so the new title must not
    // bring one back.
    expect(drawn.closest<HTMLElement>('[data-keeps-layout]')?.style.display).toBe('');

    act(() => openTab(task));
    // The very same element, which shows that the page was not mounted a second time.
    expect(field('b')).toBe(drawn);
    act(() => useLayoutStore.getState().closeTab('b'));
    expect(screen.queryByLabelText('b')).not.toBeInTheDocument();

    // A page drawn ahead must also go when a consent is revoked, as what it shows may rest on that
    // consent.
    await act(() => anticipateTab(task));
    const updates = [{ id: 'consent', user_id: 'kim', revoked_at: '2026-01-01' }];
    act(() => resetConsentedReads(createQueryClient(), { inserts: [], updates, deletes: [] }));
    expect(screen.queryByLabelText('b')).not.toBeInTheDocument();
  });

  it('have their focus back when they are shown again, also with a press on their tab', async () => {
    for (const id of ['a', 'b']) openTask(id);
    render(<EditorHost />);
    const show = (id: string) => userEvent.click(screen.getByRole('tab', { name: id }));
    await userEvent.click(field('b'));
    await show('a');
    await userEvent.click(field('a'));
    // In the first round `b` is hidden when its tab is pressed. In the second it is already in
    // view, and the press must hand the focus back to the page.
    for (const _ of ['hidden', 'shown']) {
      await show('b');
      expect(field('b')).toHaveFocus();
    }
    // One step on from the last of the two tabs wraps round to `a`.
    act(() => useLayoutStore.getState().cycleTab(1));
    expect(field('a')).toHaveFocus();
    // Or the browser would paste there, on Linux, once this tab is closed by it.
    expect(fireEvent.mouseUp(screen.getByRole('tab', { name: 'a' }), { button: 1 })).toBe(false);
  });

  it('get nothing of the key that opened their tab', async () => {
    for (const id of ['a', 'b']) openTask(id);
    render(<EditorHost />);
    await userEvent.click(field('b'));
    await userEvent.click(screen.getByRole('tab', { name: 'a' }));
    screen.getByRole('tab', { name: 'b' }).focus();
    // Pressing the space bar opens the tab and moves the focus into its input. The rest of that
    // same key press must not type a space there.
    await userEvent.keyboard(' ');
    expect(field('b')).toHaveFocus();
    expect(field('b')).toHaveValue('');
  });

  it("name their tab, also after it was reopened under the opener's title", () => {
    render(<EditorHost />);
    openTask('a', 'named');
    // Opening it again passes the title `a` once more, which must not replace the name the page
    // has given.
    openTask('a', 'named');
    expect(screen.getByRole('tab')).toHaveAttribute('title', 'Call Anna');
  });

  it('say who has written, and of nobody else', async () => {
    const conversations = [
      { id: 'sabine', unreadCount: 2 },
      { id: 'jana', unreadCount: 0 },
    ];
    stubBridge({ chatGetAllConversations: async () => ok(conversations) });
    for (const { id } of conversations)
      openTab({ id, type: 'chat-conversation', title: id, params: { conversationId: id } });
    openTask('a');
    useChatStore.getState().setNewMessageIndicator(true);
    render(<EditorHost />, withCache());
    // This query fails on more than one match, so it also proves that neither the other
    // conversation nor the task has a dot.
    const dot = await screen.findByLabelText('Neue Nachricht');
    expect(screen.getByRole('tab', { name: 'sabine' })).toContainElement(dot);
  });

  it('fail one by one', async () => {
    // React logs errors that a boundary catches; this keeps the expected one out of the output.
    vi.spyOn(console, 'error').mockImplementation(() => {});
    render(<EditorHost />);
    openTask('a');
    await userEvent.type(field('a'), 'draft');
    openTask('b', 'broken');
    // Needs no `expect`, since the query throws if the panel in view has no button to try again.
    within(screen.getByRole('tabpanel')).getByRole('button', { name: 'Erneut versuchen' });
    openTask('a');
    expect(field('a')).toHaveValue('draft');
  });

  it('take their dialogs along when they are hidden', async () => {
    render(<EditorHost />);
    openTask('a', 'asking');
    await userEvent.type(field('answer'), 'half');
    openTask('b');
    expect(screen.queryByRole('dialog')).toBeNull();
    // The dialog is hidden with its page but still mounted. Escape must not reach it there, or the
    // half-written answer would be gone on return.
    fireEvent.keyDown(document.body, { key: 'Escape' });
    openTask('a');
    expect(field('answer')).toHaveValue('half');
    expect(field('answer')).toHaveFocus();
  });
});

// Tab `a` is dragged in each row. Over `c` it takes that place, unless it is more than 40 px off
// the bar: 40 still reorders, -41 pops it out. A drop on itself or on no tab changes nothing.
it.each([
  ['c', 40, ['b', 'c', 'a']],
  ['c', -41, 'pop-out'],
  ['a', 0, undefined],
  [undefined, 0, undefined],
])('treats the drop of tab a on %s, %i px off the bar, as %j', (overTabId, distanceY, outcome) => {
  expect(resolveTabDrop(['a', 'b', 'c'], { tabId: 'a', overTabId, distanceY })).toEqual(outcome);
});

it.each<[PageRole, string, number]>([
  ['trainer', 'admin-members', 9],
  ['owner', 'admin-overview', 10],
])('leads a %s to %s, and offers %i kinds of templates', async (role, company, kinds) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role });
  render(
    <>
      <ActivityBar />
      <Sidebar />
    </>,
    withCache(),
  );
  await click('Firma');
  expect(activeTabOf(useLayoutStore.getState())?.type).toBe(company);
  await click('Bibliothek');
  // Also checks that a single entry is marked, as the query throws on several.
  expect(screen.getByRole('button', { current: 'page' })).toHaveAccessibleName('Bibliothek');
  await userEvent.click(screen.getByRole('combobox'));
  expect(screen.getAllByRole('option')).toHaveLength(kinds);
});

// The last value is the number of selects expected: one in the library, none for a client.
it.each<[string, Record<string, string>, number]>([
  ['the library', {}, 1],
  ['a client', { clientId: 'anna' }, 0],
])(
  'leads from the programmes of %s to other templates while the list is hidden: %j',
  (_, params, ways) => {
    useLayoutStore.getState().toggleSidebar();
    openTab({ id: 'studio', type: 'program-studio', title: 'Programme', params });
    render(<PageLibrarySelect />);
    expect(screen.queryAllByRole('combobox')).toHaveLength(ways);
  },
);

it('marks the entry of the AI settings, also when they were opened for one client', () => {
  // Changed in place because the imported object is shared. `onTestFinished` restores it even if
  // an expectation fails.
  Object.assign(AI_AVAILABILITY, { mcp: true });
  onTestFinished(() => void Object.assign(AI_AVAILABILITY, { mcp: false }));
  openAiPage('anna');
  render(<ActivityBar />, withCache());
  expect(screen.getByRole('button', { current: 'page' })).toHaveAccessibleName('KI-Verbindungen');
});

it('goes on marking what this window shows when the chosen page has a window of its own', async () => {
  stubBridge({ openTabInMain: async () => ok(null) });
  const { detachTab } = useLayoutStore.getState();
  openTab({ id: 'client-list', type: 'client-list', title: 'Clients', params: {} });
  // Moves the list of clients to a window of its own. Choosing it then leaves the task as the page
  // of this window, so the mark stays on the tasks.
  detachTab('client-list');
  openTask('a');
  render(<ActivityBar />, withCache());
  await click('Klienten');
  expect(screen.getByRole('button', { current: 'page' })).toHaveAccessibleName('Aufgaben');
});

// The limit lies at 1000 px: from there a section brings the sidebar back, one pixel below it
// stays hidden.
it.each([
  [1000, true],
  [999, false],
])('at %i px brings a hidden sidebar back with a section: %s', async (width, visible) => {
  vi.stubGlobal('innerWidth', width);
  useLayoutStore.getState().toggleSidebar();
  render(<ActivityBar />, withCache());
  await click('Aufgaben');
  expect(useLayoutStore.getState().sidebarVisible).toBe(visible);
});

it('outlives a window made narrow while the sidebar has the focus', () => {
  act(() => openTab({ id: 'anna', type: 'client-detail', title: 'Anna', params: {} }));
  render(<Sidebar />, withCache());
  const hide = screen.getByRole('button', { name: 'Seitenleiste ausblenden' });
  act(() => hide.focus());
  vi.stubGlobal('innerWidth', 800);
  // Replacing `innerWidth` fires no event by itself, so the resize is sent by hand.
  fireEvent(window, new Event('resize'));
  expect(hide).not.toBeVisible();
});
