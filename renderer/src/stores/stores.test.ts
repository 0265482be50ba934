/*
 * Runs the lookup, settings, request, calendar and client detail stores through their real actions
 * and compares the state that results. The bridge is stubbed before each test, and localStorage
 * events are dispatched by hand to stand for another window. The stores are module-level
 * singletons, so the tests fetch a new snapshot with `getState()` after each change instead of
 * reading data from an old one.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { valuesOf } from '@/test/directory';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useAuthStore } from './auth-store';
import { calendarNavigationKey, useCalendarNavigationStore } from './calendar-navigation-store';
import { useClientDetailUiStore } from './client-detail-ui-store';
import { useCreateRequestStore } from './create-request-store';
import { useLookupStore } from './lookup-store';
import { DEFAULT_SETTINGS, useSettingsStore } from './settings-store';

signedIn();
beforeEach(() => void stubBridge());

describe('the lookup tables', () => {
  // Stubs both sources, the directory on the bridge and the company on the global `api`, then runs
  // the store's own `hydrate`. A caller that leaves out the company gets a reply without success
  // for it.
  const hydrate = async (directory: unknown, company?: unknown) => {
    // An `Error` makes the query throw, a missing value makes it answer without success, and any
    // other value arrives as data. The tests need the first two apart because the store treats
    // them differently.
    const reply = async (value: unknown) => {
      if (value instanceof Error) throw value;
      return value ? { success: true, data: value } : { success: false, error: 'No table' };
    };
    stubBridge({ getDirectory: () => reply(directory) });
    vi.stubGlobal('api', { entity: () => ({ get: () => reply(company) }) });
    await useLookupStore.getState().hydrate(ACCOUNT.companyId);
    // Read again after the await, since a snapshot taken earlier would still hold the old rows.
    return useLookupStore.getState();
  };

  it("copy the food preference to the settings from the user's own profile only", async () => {
    const shown = () => useSettingsStore.getState().showUnverifiedFoods;
    const chosenBy = (id: string, show_unverified_foods: boolean) =>
      hydrate({ people: valuesOf({ id }), own: { id, show_unverified_foods }, roles: [] });
    // The colleague's `false` must leave the setting at `true`; the same value under the user's
    // own id then turns it off.
    await chosenBy('colleague', false);
    expect(shown()).toBe(true);
    await chosenBy(ACCOUNT.userId, false);
    expect(shown()).toBe(false);
    await chosenBy(ACCOUNT.userId, true);
    expect(shown()).toBe(true);
  });

  it('keep their rows when a query fails, and are empty when it is refused', async () => {
    vi.spyOn(console, 'log').mockImplementation(() => {});
    vi.spyOn(console, 'error').mockImplementation(() => {});
    // The blanks and the empty last name are deliberate: ' Ada ' is expected as 'Ada', and
    // somebody without a name is shown by the trimmed email.
    const people = valuesOf(
      { id: 'a', first_name: ' Ada ', last_name: '' },
      { id: 'b', email: 'b@c.de ' },
    );
    const roles = [{ id: 'r', user_id: 'a', role: 'client' }];
    await hydrate({ people, roles }, { id: 'company-1' });
    // The directory throws and the company is answered without success, yet the rows and the
    // company of the first call are expected to stay.
    const broken = await hydrate(new Error('network down'));
    expect(broken).toMatchObject({ isHydrating: false, company: { id: 'company-1' } });
    expect(broken.hydrationError).toContain('network down');
    expect(['a', 'b', 'c'].map(broken.getDisplayName)).toEqual(['Ada', 'b@c.de', undefined]);
    expect(broken.getUserRole('a')).toBe('client');

    // A refusal empties the tables and also clears the error that the broken call left behind.
    const refused = await hydrate(undefined);
    expect(refused).toMatchObject({ company: undefined, roles: [], hydrationError: undefined });
    expect(refused.profiles.size).toBe(0);
    vi.restoreAllMocks();
  });
});

describe('requests from one screen to another', () => {
  const target = { clientId: 'a', contractId: 'c', panelId: 'habits', date: '', sourceId: '' };
  // Built from the same ids as `target`. If the two drifted apart, `intent()` would be undefined
  // throughout and the checks for a cleared intent would prove nothing.
  const key = calendarNavigationKey('a', 'c', 'habits');
  const intent = () => useCalendarNavigationStore.getState().intents[key];

  it('are handled once each, and never for another account', () => {
    const { requestCreate, consumeCreateRequest } = useCreateRequestStore.getState();
    requestCreate('survey');
    requestCreate('survey');
    // Asking for 'recipe' first shows that another name neither succeeds nor uses up the survey
    // request. The two requests count as one, so only the first 'survey' gets true. The cast
    // merely satisfies the parameter type.
    expect(
      ['recipe', 'survey', 'survey'].map((name) => consumeCreateRequest(name as 'survey')),
    ).toEqual([false, true, false]);
    requestCreate('survey');
    useAuthStore.setState({ role: 'manager' });
    useAuthStore.setState({ userId: 'somebody' });
    expect(consumeCreateRequest('survey')).toBe(false);
  });

  it('to the calendar carry who asked, and are cleared with them', () => {
    const { request } = useCalendarNavigationStore.getState();
    request(target);
    const first = intent();
    // The same target again must get a new token, or a repeated request would look like the one
    // before it.
    request(target);
    expect(first).toMatchObject({ viewerId: 'trainer-1', role: 'trainer' });
    expect(intent()?.token).not.toBe(first?.token);
    // The same account signs in again, so a comparison of viewer ids alone would still accept the
    // old intent; it has to be gone.
    useAuthStore.getState().clearAuth();
    useAuthStore.getState().setAuth(ACCOUNT);
    expect(intent()).toBeUndefined();
    useAuthStore.getState().clearAuth();
    request(target);
    expect(intent()).toBeUndefined();
  });
});

describe('what a page remembers', () => {
  afterEach(() => localStorage.clear());

  it('is read back over the defaults, field by field', () => {
    const stored = { state: { quietHoursFrom: '21:00', notificationCategories: { tasks: false } } };
    // A browser sends no storage event to the window that did the writing, so the test dispatches
    // it itself.
    localStorage.setItem('quorvandel-settings', JSON.stringify({ ...stored, version: 0 }));
    // A popped-out window has written it.
    window.dispatchEvent(new StorageEvent('storage', { key: 'quorvandel-settings' }));
    expect(useSettingsStore.getState()).toMatchObject({ ...DEFAULT_SETTINGS, ...stored.state });
    // `toMatchObject` tolerates extra keys inside the nested object; this exact comparison shows
    // that the stored categories replace the default ones as a whole.
    expect(useSettingsStore.getState().notificationCategories).toEqual({ tasks: false });
  });

  it('distinguishes panels that were never touched from closed ones, and stores no event', () => {
    const workspace = useClientDetailUiStore.getState();
    workspace.setPanelOpen('a', 'notes', false);
    // The third argument is the answer for a panel without an entry: 'notes' was closed and stays
    // false despite it, while 'goals' takes it.
    expect(workspace.isPanelOpen('a', 'notes', true)).toBe(false);
    expect(workspace.isPanelOpen('a', 'goals', true)).toBe(true);
    workspace.requestPanelFocus('a', 'habits');
    workspace.requestPanelFocus('a', 'habits');
    // The number grows even when the same panel is asked for twice, so the second request differs
    // from the first.
    expect(useClientDetailUiStore.getState().focusRequest?.seq).toBe(2);
    const stored = localStorage.getItem('quorvandel-client-detail-ui');
    expect(stored).toContain('a::notes');
    expect(stored).not.toContain('focusRequest');
  });

  it("keeps the contract that was selected in a popped-out client's window", () => {
    const stored = { selectedContracts: { 'c:a': 'past' }, openPanels: {}, selectedSections: {} };
    const name = 'quorvandel-client-detail-ui';
    localStorage.setItem(name, JSON.stringify({ state: stored, version: 0 }));
    window.dispatchEvent(new StorageEvent('storage', { key: name }));
    // This call writes the store back to localStorage. Had 'c:a' not been taken over from the
    // event before, the write would erase it.
    useClientDetailUiStore.getState().selectContract('c:b', 'current');
    expect(localStorage.getItem(name)).toContain('past');
    expect(useClientDetailUiStore.getState().selectedContracts).toEqual({
      'c:a': 'past',
      'c:b': 'current',
    });
  });
});
