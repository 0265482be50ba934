/*
 * Renders the whole settings page over a stubbed bridge and checks when its switches send a save
 * and where they stand after the answer. Saves stay open until a test responds to them by index,
 * which makes it possible to look at the page while one is under way. Staff switches and the
 * general preferences go through the same list of saves but follow different rules: the first are
 * sent one after another, the second wait only for an earlier save of the same field. The labels
 * are looked up in German.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useAuthStore } from '@/stores/auth-store';
import { useSettingsStore } from '@/stores/settings-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { NotificationSettingsPage } from './notification-settings-page';

signedIn();
// The settings store outlives a single test, so without this a switch moved in one would start out
// moved in the next.
beforeEach(useSettingsStore.getState().resetToDefaults);

const REFUSED = { success: false, error: 'No' };

/**
 * Builds the server's full answer. Just the chat switch and the review flag vary; the other two
 * switches are reported as on, whatever was sent before. The empty list of categories makes the
 * page show the entries in the group for unknown ones.
 */
const staffPrefs = (chat: boolean, needs_review: boolean) => ({
  success: true,
  data: {
    needs_review,
    preferences: {},
    categories: [],
    catalog: Object.entries({
      chat_messages: chat,
      task_assigned: true,
      focus_missing_entry: true,
    }).map(([key, current]) => ({
      key,
      pref_key: key,
      text_key: `notifications.type.${key}`,
      category: 'of a newer server',
      status: 'live',
      current,
    })),
  },
});

/** The page over a server whose saves wait until the test responds. */
async function open() {
  // Holds the saves in the order in which they were sent, for both kinds of preferences.
  const saves: { patch: object; resolve: (response: object) => void }[] = [];
  const save = (patch: object) => new Promise((resolve) => saves.push({ patch, resolve }));
  stubBridge({
    getNotificationPrefs: async () => ({ success: true, data: { enabled: true } }),
    staffNotificationPrefs: async () => staffPrefs(true, true),
    updateNotificationPrefs: save,
    updateStaffNotificationPrefs: save,
  });
  render(<NotificationSettingsPage />, withCache());
  // The staff's switches appear once their catalogue has loaded, so a test can click from here on.
  await screen.findByRole('switch', { name: 'Nachrichten' });
  return {
    sent: () => saves.map(({ patch }) => patch),
    // `act` lets React finish the updates that follow the answer before the test goes on. An index
    // that was never sent does nothing.
    respond: (index: number, response: object) => act(async () => saves[index]?.resolve(response)),
  };
}

const switchOf = (name: string) => screen.getByRole('switch', { name });
/**
 * Uses `queryByText`, because the tests also check that the banner is gone.
 */
const band = () => screen.queryByText('Prüfe deine Benachrichtigungen');

it('sends staff switches in turn, and keeps a waiting one where the user put it', async () => {
  const { sent, respond } = await open();
  await userEvent.click(switchOf('Nachrichten'));
  await userEvent.click(switchOf('Aufgaben'));
  // The second click has moved its switch but sent nothing, since the first save is still open.
  expect(sent()).toEqual([{ chat_messages: false }]);
  expect(band()).toBeVisible();

  await respond(0, staffPrefs(false, false));
  await expect.poll(band).toBeNull();
  expect(sent()[1]).toEqual({ task_assigned: false });
  // The answer to the first save still reports tasks as on, yet the switch stays off because its
  // own save has not been answered.
  expect(switchOf('Aufgaben')).not.toBeChecked();

  // The refusal returns the tasks switch to on, while the messages switch keeps its saved value.
  // The local categories must end up the same way.
  await respond(1, REFUSED);
  await screen.findByRole('switch', { name: 'Aufgaben', checked: true });
  expect(useSettingsStore.getState().notificationCategories).toMatchObject({
    messages: false,
    tasks: true,
  });
});

it('keeps telling of what clients log while only missing focus metrics are off', async () => {
  const { sent, respond } = await open();
  await userEvent.click(switchOf('Fehlende Fokuswerte'));
  expect(sent()).toEqual([{ focus_missing_entry: false }]);
  // The key of this switch has no local category, so it must not turn off the wider one for client
  // activity.
  expect(useSettingsStore.getState().notificationCategories.client_activity).toBe(true);
  await respond(0, staffPrefs(true, false));
});

it('sends no waiting switch under another account', async () => {
  const { sent, respond } = await open();
  await userEvent.click(switchOf('Nachrichten'));
  await userEvent.click(switchOf('Aufgaben'));
  // The account changes while the first save is open and the second still waits. The answer to the
  // first must then not release the second, which belongs to the previous user.
  act(() => useAuthStore.getState().setAuth({ ...ACCOUNT, userId: 'another' }));
  await respond(0, staffPrefs(false, false));
  expect(sent()).toHaveLength(1);
});

it('rolls back only the field whose save failed', async () => {
  const { sent, respond } = await open();
  await userEvent.click(switchOf('Benachrichtigungen erhalten'));
  await userEvent.click(switchOf('Ruhezeiten'));
  // Two different fields don't wait for each other, so both saves are out before either is
  // answered.
  expect(sent()).toEqual([{ enabled: false }, { quiet_hours_enabled: true }]);
  await respond(0, REFUSED);
  expect(switchOf('Benachrichtigungen erhalten')).toBeChecked();
  // This save is still open, and undoing the other one must leave its field alone.
  expect(switchOf('Ruhezeiten')).toBeChecked();
});

it('sends a switch that is moved back at once only after its first change has arrived', async () => {
  const { sent, respond } = await open();
  await userEvent.click(switchOf('Ruhezeiten'));
  await userEvent.click(switchOf('Ruhezeiten'));
  // Two saves of the same field could arrive in the wrong order, so the second is held until the
  // first is answered.
  expect(sent()).toEqual([{ quiet_hours_enabled: true }]);
  await respond(0, { success: true, data: {} });
  expect(sent()[1]).toEqual({ quiet_hours_enabled: false });
  await respond(1, { success: true, data: {} });
  expect(switchOf('Ruhezeiten')).not.toBeChecked();
});

it('returns to what the server has when a switch moved there and back fails twice', async () => {
  const { respond } = await open();
  await userEvent.click(switchOf('Ruhezeiten'));
  await userEvent.click(switchOf('Ruhezeiten'));
  await respond(0, REFUSED);
  // The second change started from the on position that the server had refused by then. Undoing it
  // must lead to off, which the server still has, and not back to on.
  await respond(1, REFUSED);
  expect(switchOf('Ruhezeiten')).not.toBeChecked();
});

it('saves a time whose field was not left yet when its tab closes', async () => {
  const { sent, respond } = await open();
  // The time fields are shown only while quiet hours are on; setting that locally sends no save.
  act(() => useSettingsStore.getState().updateSettings({ quietHoursEnabled: true }));
  // Changes the value without leaving the field, so the edit is still unsaved and its editor
  // counts as dirty.
  fireEvent.change(screen.getByLabelText('Von'), { target: { value: '21:30' } });
  const closing = allEditors().filter((editor) => editor.isDirty());
  act(() => closing.forEach((editor) => void editor.save()));
  expect(sent()).toEqual([{ quiet_hours_start: '21:30' }]);
  await respond(0, { success: true, data: {} });
});
