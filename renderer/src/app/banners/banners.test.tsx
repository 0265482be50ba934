/*
 * Pins down what the banners show and what their buttons do, mostly by rendering them over a
 * stubbed bridge and the real stores. Pure rules, such as the reason for a refusal or the version
 * to announce, run as tables of inputs and results. The other cases follow a press or a bridge
 * event through the store or call and back to the visible text. Stores and the window hash outlive
 * a case, so cases that change them put them back. Most expected texts are German; the invitations
 * are in English.
 */
import type { UnsentChangeSummary } from '@shared/bridge/members/sync';
import type { UpdateCheckStatus } from '@shared/bridge/members/updates';
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { noticeVersion, updateAddress } from '@/features/settings/lib/update-offer';
import { i18n, showLanguage } from '@/i18n';
import { registerPendingEditorWrite } from '@/lib/editors/pending-editor-writes';
import { refuseStrayPresses } from '@/lib/input/double-click';
import { activeTabOf } from '@/lib/tabs/tab-layout';
import { resetAccount } from '@/stores/account-reset';
import { openTab, useLayoutStore } from '@/stores/layout-store';
import { useLookupStore } from '@/stores/lookup-store';
import { offerLostWords, offerWords, useUnsavedWords } from '@/stores/unsaved-words';
import { stubBridge } from '@/test/page-bridge';
import { withCache } from '@/test/with-cache';
import { PendingInvitationsBanner } from './pending-invitations-banner';
import { UnsavedWordsBanner } from './unsaved-words-banner';
import { resendChange, unsentReasonKey } from './unsent-change';
import { UnsentChangeRow } from './unsent-change-row';
import { UpdateBanner } from './update-banner';
import { UpdateNotice } from './update-notice';

// Cases that may end with words still in useUnsavedWords also empty that store themselves, through
// onTestFinished.
afterEach(resetAccount);

// One code can have several explanations: a permission reason decides first, and with null the
// code alone does. The last row takes a name that every plain object inherits, so a lookup that
// finds inherited members would return a function instead of falling through to the unknown
// reason.
it.each([
  ['permission_denied', 'consent_missing', 'sync.unsent.reasonConsentMissing'],
  ['permission_denied', 'client_lost', 'sync.unsent.reasonClientLost'],
  ['permission_denied', null, 'errors.forbidden'],
  ['conflict_not_found', null, 'errors.notFound'],
  ['conflict_stale', null, 'errors.conflict'],
  ['constructor', null, 'sync.unsent.reasonUnknown'],
])('explains the unsent change %s (%s) with %s', (reasonCode, permissionReason, key) => {
  expect(unsentReasonKey({ reasonCode, permissionReason })).toBe(key);
});

/**
 * As it stands this is a missing template: unsentKind looks at the table and conflict_not_found
 * before it looks at kind. Cases about other kinds of change therefore replace the table as well,
 * or they would get the template's reason and buttons.
 */
const change: UnsentChangeSummary = {
  id: 'entry',
  table: 'workout_templates',
  rowId: 'old',
  operation: 'update',
  reasonCode: 'conflict_not_found',
  reasonMessage: null,
  firstFailedAt: '',
  parkedAt: '2027-03-15T08:00:00Z',
  changedAt: '2027-01-03T16:00:00Z',
  attempts: 1,
  kind: 'unsent',
  conflictFields: [],
  permissionReason: null,
  label: null,
  clientName: null,
  exerciseId: null,
  setNumber: null,
  differences: [],
};

it('names the fields of a lost change as their form does, each once, and the day of the edit', () => {
  // Three columns lead to two expected labels, because the row passes the labels through a Set
  // before joining them.
  const conflictFields = ['deadline', 'linked_metric_keys', 'reducer'];
  render(
    <UnsentChangeRow
      change={{ ...change, table: 'client_goals', kind: 'conflict', conflictFields }}
    />,
    withCache(),
  );
  // The date is that of changedAt, 3 January, and not that of parkedAt in March.
  expect(screen.getByRole('listitem')).toHaveTextContent(
    /^Ziel.*03\.01\.2027.*: Frist, Verknüpfte Messwerte/,
  );
});

it('asks whether to delete or keep what others have changed instead of letting it be deleted', () => {
  // Neither value is enough alone: unsentKind answers 'deletion' for a delete whose kind is
  // 'conflict', and that answer selects both the reason and the two button texts.
  const deletion = { ...change, table: 'workout_session_sets', operation: 'delete' };
  render(<UnsentChangeRow change={{ ...deletion, kind: 'conflict' }} />, withCache());
  expect(screen.getByRole('listitem')).toHaveTextContent(/Noch da, denn/);
  const names = screen.getAllByRole('button').map((each) => each.textContent);
  expect(names).toEqual(['Trotzdem löschen', 'Behalten']);
});

it('shows both versions of what two people have changed', () => {
  // Of this path only the item and the last field are named. The column is dropped because more
  // follows it, and "sets" because its word goes to the item, which gives "Satz 2 · Gewicht".
  const set = [{ field: 'prescription' }, { field: 'sets' }, { item: 2 }];
  const differences = [
    { path: [...set, { field: 'weight_kg' }], own: 62.5, latest: 65 },
    { path: [{ field: 'actual_metrics' }, { field: 'distance' }], own: 5000, latest: 5200 },
  ];
  render(
    <UnsentChangeRow
      change={{ ...change, table: 'workout_exercises', kind: 'conflict', differences }}
    />,
    withCache(),
  );
  // A row's accessible name joins its cells with spaces: place, own value, latest value. The
  // numbers are expected in German notation.
  for (const name of ['Satz 2 · Gewicht 62,5 65', 'Distanz 5.000 5.200'])
    expect(screen.getByRole('row', { name })).toBeVisible();
});

it('tells which set of an exercise two people have logged', () => {
  const set = { table: 'workout_session_sets', label: 'Kniebeuge', setNumber: 3 };
  render(<UnsentChangeRow change={{ ...change, ...set }} />, withCache());
  expect(screen.getByText('Kniebeuge · Satz 3')).toBeVisible();
});

it('writes the days, moments, words and people of both versions as their screens do', () => {
  const staff = [
    { id: 'sofia', first_name: 'Sofia' },
    { id: 'till', first_name: 'Till' },
  ];
  // The changes carry only ids of people, so the names must be in the lookup store before the rows
  // are rendered.
  useLookupStore.getState().updateProfiles(staff);
  // Each pair is the user's own value, then the latest. The moment is built from local time and
  // then turned into ISO text, so 00:30 on 1 January is expected in whatever time zone the test
  // runs. The null beside it has to appear as a dash.
  const values = {
    trainer_id: ['sofia', 'till'],
    due_date: ['2026-12-31', '2027-01-04'],
    completed_at: [null, new Date(2027, 0, 1, 0, 30).toISOString()],
    status: ['in_progress', 'done'],
  };
  const differences = Object.entries(values).map(([field, [own, latest]]) => ({
    path: [{ field }],
    own,
    latest,
  }));
  render(
    <UnsentChangeRow change={{ ...change, table: 'tasks', kind: 'conflict', differences }} />,
    withCache(),
  );
  const rows = screen.getAllByRole('row').map(({ textContent }) => textContent);
  // The first row is the table's head. textContent puts cells together without a space, hence
  // "SofiaTill"; the patterns are tied to the end only and leave the row's label open.
  expect(rows.slice(1)).toEqual([
    expect.stringMatching(/SofiaTill$/),
    expect.stringMatching(/31\.12\.202604\.01\.2027$/),
    expect.stringMatching(/—01\.01\.2027, 00:30$/),
    expect.stringMatching(/In ArbeitErledigt$/),
  ]);
});

it('says into whose record or chat was typed what an ended session has left', () => {
  // The second argument replaces the state instead of merging into it. A merge copies properties,
  // and the entries of a Map are not properties.
  onTestFinished(() => act(() => useUnsavedWords.setState(new Map(), true)));
  render(<UnsavedWordsBanner />);
  act(() => offerLostWords('Half a thought', 'Felix Seidel · 03.01.2027'));
  expect(screen.getByRole('status')).toHaveTextContent(/^Felix Seidel · 03.01.2027: Deine letzte/);
});

it('offers the words that could not be saved, of a record only what somebody has typed', async () => {
  const user = userEvent.setup();
  render(<UnsavedWordsBanner />);
  // Two texts begin with a brace, but only this one is a record. Its strip shows "Half a lesson"
  // without the kind, while "{name}, half a note" appears exactly as written.
  const record = JSON.stringify({ kind: 'course_draft', values: { content: 'Half a lesson' } });
  act(() => {
    // The record is offered twice under the same notice and must be listed and copied once.
    for (const words of ['{name}, half a note', record, record])
      offerWords((t) => t('clients.lostDraft'), words);
  });
  expect(screen.getByRole('status')).toHaveTextContent(
    /nicht gespeichert:Kopieren\{name\}, half a noteHalf a lesson$/,
  );
  // The strip is already on screen when the language changes, so its notice must be available in
  // both languages and not fixed at the moment of the offer. German is restored afterwards because
  // later cases look for German texts.
  await act(() => showLanguage('en'));
  expect(screen.getByRole('status')).toHaveTextContent(/was not saved:Copy/);
  await act(() => showLanguage('de'));
  await user.click(screen.getByRole('button', { name: i18n.t('common.copy') }));
  // The clipboard gets the whole record, not the readable part, and a blank line between the two
  // texts. A successful copy also puts the words away, so the strip goes.
  expect(await navigator.clipboard.readText()).toBe(`{name}, half a note\n\n${record}`);
  expect(screen.queryByRole('status')).toBeNull();
});

it('offers the same words for each record that has lost them, until that one is put away', async () => {
  onTestFinished(() => act(() => useUnsavedWords.setState(new Map(), true)));
  render(<UnsavedWordsBanner />);
  act(() => {
    // The same words under two notices are one entry in the store with two notices. The banner
    // groups by notice and so makes two strips.
    for (const name of ['Felix', 'Aylin']) offerWords(() => `Note of ${name}`, 'On holiday');
  });
  const shown = () => screen.getAllByRole('status').map(({ textContent }) => textContent);
  expect(shown()).toEqual([
    expect.stringMatching(/^Note of Felix/),
    expect.stringMatching(/Aylin/),
  ]);
  // Strips keep the order of the offers, so the first close button is Felix's. It must take away
  // his notice alone and leave the same words standing under Aylin's.
  const [close] = screen.getAllByRole('button', { name: i18n.t('common.close') });
  if (close) await userEvent.click(close);
  expect(shown()).toEqual([expect.stringMatching(/^Note of Aylin.*On holiday$/)]);
});

it.each(['copy', 'close'] as const)(
  'puts away no words with the second press of a double click on “%s”',
  async (action) => {
    refuseStrayPresses();
    onTestFinished(() => act(() => useUnsavedWords.setState(new Map(), true)));
    render(<UnsavedWordsBanner />);
    act(() => {
      for (const words of ['First', 'Second']) offerWords(() => `${words} notice`, words);
    });
    const buttons = () => screen.getAllByRole('button', { name: i18n.t(`common.${action}`) });
    const [first] = buttons();
    if (first) await userEvent.click(first);
    const [next] = buttons();
    // When the first strip goes, the next one's button receives the focus, and the second press of
    // a double click would land on it.
    expect(next).toHaveFocus();
    // Browsers count the presses of a double click in detail, so 2 marks the second one. Both
    // events are sent by hand because two separate userEvent clicks would not state that count as
    // directly.
    if (next)
      for (const press of ['mouseDown', 'click'] as const) fireEvent[press](next, { detail: 2 });
    // "First" was put away by the genuine press. "Second" must survive the stray one, whether the
    // button copies or closes.
    expect([...useUnsavedWords.getState().keys()]).toEqual(['Second']);
  },
);

describe('saving a missing template as a new one', () => {
  it("waits for the editor's last edit, and moves its tab to the copy", async () => {
    const steps: string[] = [];
    const resendUnsentChange = async () => {
      steps.push('copied');
      return { success: true, data: { done: true, copyId: 'new' } };
    };
    stubBridge({ resendUnsentChange });
    // The earlier writer is released only after a newer one has registered for the same row. That
    // release must not remove the newer writer, or "written" would be absent from the steps.
    const releaseStale = registerPendingEditorWrite('old', async () => {});
    // The write finishes one microtask late, so a resend that did not wait for it would be logged
    // first.
    registerPendingEditorWrite('old', () => Promise.resolve().then(() => steps.push('written')));
    releaseStale();
    openTab({ id: 'workout-template-old', type: 'workout-template', title: 'Legs', params: {} });

    await resendChange(change);
    expect(steps).toEqual(['written', 'copied']);
    const layout = useLayoutStore.getState();
    // The old editor's tab is gone and the copy's is active. Since change.label is null, the copy
    // takes its title, "Legs", from the editor it replaces.
    expect(Object.keys(layout.tabs)).toEqual(['workout-template-new']);
    expect(activeTabOf(layout)).toMatchObject({ title: 'Legs', params: { templateId: 'new' } });
  });

  it('opens the copy in the main window when the editor was popped out', async () => {
    const tabId = 'workout-template-old';
    // The tab's id, type and title are given through the hash here, not through openTab as in the
    // case above.
    window.location.hash = `/detached?detached=true&tabId=${tabId}&tabType=workout-template&title=Legs`;
    onTestFinished(() => {
      window.location.hash = '';
    });
    // Modules loaded so far were evaluated without this hash. After the reset, the imports below
    // evaluate new instances while it is in place, so they must not move above this line.
    vi.resetModules();
    // All components take their texts from the newest instance.
    await (await import('@/i18n')).showLanguage('de');
    const { followTemplateCopy } = await import('./unsent-change');
    const openTabInMain = vi.fn(async () => ({ success: true }));
    const closeDetachedTab = vi.fn(async () => ({ success: true }));
    stubBridge({ openTabInMain, closeDetachedTab });

    // The label is null again, so the title "Legs" expected in the main window can only come from
    // the popped-out editor.
    followTemplateCopy('old', 'new', null);
    expect(openTabInMain).toHaveBeenCalledWith(
      expect.objectContaining({ title: 'Legs', params: { templateId: 'new' } }),
    );
    expect(closeDetachedTab).toHaveBeenCalledWith(tabId);
  });

  // Resending after a failed write would make a copy without the last edit. The flush is awaited
  // before the bridge is called, so its rejection ends resendChange there.
  it('sends nothing when that edit cannot be written', async () => {
    const resendUnsentChange = vi.fn();
    stubBridge({ resendUnsentChange });
    registerPendingEditorWrite('old', () => Promise.reject(new Error('full')));
    await expect(resendChange(change)).rejects.toThrow('full');
    expect(resendUnsentChange).not.toHaveBeenCalled();
  });
});

/**
 * An installed 1.1.0 with an update available is the basis; each row states only what differs.
 */
const update = (facts: Partial<UpdateCheckStatus>): UpdateCheckStatus => ({
  status: 'update-available',
  currentVersion: '1.1.0',
  ...facts,
});

// Versions compare by number, so 1.10.0 is above 1.2.0. A higher recommended version wins only if
// the app is outdated and no restart can install the latest: 1.3.0 against 1.2.0 gives 1.3.0, but
// 1.2.0 with canInstall. The installed version itself gives null, as does a text that is no
// version, while a beta of 1.1.0 still counts as older than 1.1.0.
it.each<[Partial<UpdateCheckStatus>, string | null]>([
  [{ outdated: true, recommendedVersion: '1.2.0', latestVersion: '1.10.0' }, '1.10.0'],
  [{ outdated: true, recommendedVersion: '1.3.0', latestVersion: '1.2.0' }, '1.3.0'],
  // What a restart brings.
  [
    { outdated: true, recommendedVersion: '1.3.0', latestVersion: '1.2.0', canInstall: true },
    '1.2.0',
  ],
  [{ outdated: false, recommendedVersion: '1.4.0', latestVersion: '1.3.0' }, '1.3.0'],
  [{ outdated: true, recommendedVersion: '1.2.0' }, '1.2.0'],
  [{ latestVersion: '1.1.0' }, null],
  [{ currentVersion: '1.1.0-beta.2+7', latestVersion: '1.1.0' }, '1.1.0'],
  [{ latestVersion: 'next' }, null],
])('announces for %j the version %s', (facts, version) => {
  expect(noticeVersion(update(facts))).toBe(version);
});

// The address must lead to the version that is announced. If the feed's 1.2.0 is announced but has
// no link, the policy's link to 1.1.0 is no substitute, and the result is undefined.
it.each<[Partial<UpdateCheckStatus>, string | undefined]>([
  [{ outdated: false, recommendedVersion: '1.1.0', latestVersion: '1.2.0' }, 'feed'],
  [{ outdated: true, recommendedVersion: '1.2.0', latestVersion: '1.3.0' }, 'feed'],
  [{ outdated: true, recommendedVersion: '1.3.0', latestVersion: '1.2.0' }, 'policy'],
  [{ outdated: true, recommendedVersion: '1.2.0', downloadUrl: undefined }, 'policy'],
  [{ recommendedVersion: '1.1.0', latestVersion: '1.2.0', downloadUrl: undefined }, undefined],
])('for %j downloads what it announces, from the %s', (facts, address) => {
  const links = { downloadUrl: 'feed', recommendedDownloadUrl: 'policy' };
  // The facts are spread last, so a row with downloadUrl: undefined removes the default link
  // instead of keeping it.
  expect(updateAddress(update({ ...links, ...facts }))).toBe(address);
});

it('reminds of each version once, while the strip stays until the update is in', async () => {
  const offer = update({ latestVersion: '1.2.0', downloadUrl: 'https://example.test/setup' });
  const bridge = stubBridge({ getUpdateStatus: async () => offer });
  render(
    <UpdateNotice>
      <UpdateBanner />
    </UpdateNotice>,
    withCache(),
  );
  await userEvent.click(await screen.findByRole('button', { name: 'Später' }));
  // "Later" was said to 1.2.0, so a new status for that version must not bring the dialog back.
  // The event carries no progress, which the strip shows as 0 %.
  act(() => bridge.send('onUpdateStatus', { ...offer, status: 'downloading' }));
  expect(screen.queryByRole('dialog')).toBeNull();
  expect(screen.getByRole('status')).toHaveTextContent('1.2.0 wird geladen: 0 %');

  // A version that has not been put off opens the dialog again.
  act(() => bridge.send('onUpdateStatus', { ...offer, latestVersion: '1.3.0' }));
  expect(screen.getByRole('dialog')).toHaveTextContent('1.3.0');
  act(() => bridge.send('onUpdateStatus', update({ status: 'up-to-date' })));
  expect([screen.queryByRole('dialog'), screen.queryByRole('status')]).toEqual([null, null]);
});

it('keeps an invitation whose acceptance failed, and leaves with the last one', async () => {
  const data = [{ id: '1', company_name: 'Studio Süd', invited_role: 'trainer' }];
  stubBridge({
    listPendingInvitations: async () => ({ success: true, data }),
    acceptInvitation: vi
      .fn(async () => ({ success: true }))
      .mockResolvedValueOnce({ success: false }),
  });
  const { container } = render(<PendingInvitationsBanner />);
  await screen.findByText('You have 1 pending invitation');
  await userEvent.click(screen.getByRole('button', { name: 'Accept' }));
  expect(screen.getByRole('alert')).toHaveTextContent('Failed to accept invitation');
  // The row is still there and its button enabled again, so the same invitation can be tried once
  // more. With the last invitation accepted, the banner renders nothing at all.
  await userEvent.click(screen.getByRole('button', { name: 'Accept' }));
  expect(container).toBeEmptyDOMElement();
});
