/*
 * Drives a real listener through a stubbed bridge and reads the outcome from the stores. Tests
 * send chat events or announce change sets for a table, then compare the titles, bodies and times
 * of the stored entries. Outcomes that wait for a read are polled, the others are checked at once.
 * Setup and teardown renew the bridge, the stubbed data and the account's stores around each test,
 * so no entry or setting carries over.
 */
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { watchConversation } from '@/lib/chat/watched-conversation';
import { resetAccount } from '@/stores/account-reset';
import { useChatStore } from '@/stores/chat-store';
import { useSettingsStore } from '@/stores/settings-store';
import { ok, stubBridge } from '@/test/page-bridge';
import { NotificationListener } from './notification-listener';
import { useNotificationStore } from './notification-store';
import { EMPTY_DRAFT, type RuleDraft, ruleOf } from './rule-draft';
import { useNotificationRulesStore } from './rules-store';

/**
 * Whole hours before now, as an ISO string, so the cases can order their stamps without fixed
 * dates.
 */
const ago = (hours: number) => new Date(Date.now() - hours * 3_600_000).toISOString();
const titles = () => useNotificationStore.getState().notifications.map(({ title }) => title);
const { updateSettings, resetToDefaults } = useSettingsStore.getState();

let bridge: ReturnType<typeof stubBridge>;
let stop: () => void;
/**
 * What a list query answers, by entity name. Tests replace its lists between events to play a
 * change in the stored data.
 */
let mirror: Record<string, readonly object[]>;
/**
 * What a single read answers, by id and whatever the entity. An unlisted id gets the default with
 * the name `Wochenblick`, which is where the survey's name comes from.
 */
let rows: Record<string, object>;
const onIntake = vi.fn();
const announce = (table: string, changes: Partial<SyncChangeSet>) =>
  bridge.announce(table, { inserts: [], updates: [], deletes: [], ...changes });

beforeEach(() => {
  bridge = stubBridge();
  mirror = {};
  rows = {};
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      get: async (id: string) => ok(rows[id] ?? { name: 'Wochenblick' }),
      getPageAdvanced: async () => ok({ items: mirror[name] ?? [] }),
    }),
  });
  // Settings go back to their defaults before the listener starts, and sound stays off so that
  // entries don't try to play audio. The one test about chimes switches it on.
  resetToDefaults();
  updateSettings({ notificationSound: false });
  // The cases refer to these ids: `me` is the signed-in user and `ours` the user's company.
  stop = new NotificationListener('me', 'ours', onIntake).start();
});
afterEach(() => {
  // Stopped before the stores are emptied, so a handler still waiting for a read can't add an
  // entry to the next test.
  stop();
  resetAccount();
  useChatStore.getState().endSession();
  vi.useRealTimers();
});

/**
 * `updated_at` lies an hour after `created_at`, which `completedMeals` demands of a meal that was
 * planned first.
 */
const FRESH = { id: '1', user_id: 'anna', created_at: ago(2), updated_at: ago(1) };
const SKIP = { ...FRESH, feature: 'workout', mode: 'skip', override_date: '2026-03-02' };
const RESPONSE = { ...FRESH, survey_id: 's', submitted_at: ago(1) };
const MEAL = { ...FRESH, is_completed: true, meal_type: 'breakfast' };

// A null title means that the row must stay silent. An override counts as the client's doing when
// `created_by` is missing or equals `user_id`, so the row made by `anna` is reported and the
// trainer's isn't.
it.each([
  ['day_overrides', SKIP, 'Ein Klient hat Training ausgesetzt'],
  ['day_overrides', { ...SKIP, created_by: 'anna' }, 'Ein Klient hat Training ausgesetzt'],
  ['day_overrides', { ...SKIP, created_by: 'their trainer' }, null],
  ['day_overrides', { ...SKIP, user_id: 'me' }, null],
  ['day_overrides', { ...SKIP, mode: 7 }, null],
  ['meal_schedules', MEAL, 'Ein Klient hat Frühstück abgeschlossen'],
  ['meal_schedules', { ...MEAL, meal_type: 'x' }, 'Ein Klient hat eine Mahlzeit abgeschlossen'],
  ['meal_schedules', { ...MEAL, updated_at: MEAL.created_at }, null],
  [
    'supplement_completions',
    { ...FRESH, status: 'completed' },
    'Ein Klient hat eine Dosis eingetragen',
  ],
  ['supplement_completions', { ...FRESH, status: 'SKIPPED' }, null],
])('a new row of %s, case %#, and silence about one that is no news', (table, row, title) => {
  // The copy with the id `known` is missing from `news`, so a single title shows that `newRows`
  // filtered it out.
  announce(table, { inserts: [row, { ...row, id: 'known' }], news: [row.id] });
  expect(titles()).toEqual(title ? [title] : []);
});

it('dates an entry to what happened, not to its arrival', () => {
  const completed_at = ago(9);
  // `completed_at` of nine hours ago wins over `updated_at` of one hour ago. Without `news`, each
  // readable insert counts as new.
  announce('supplement_completions', { inserts: [{ ...FRESH, status: 'taken', completed_at }] });
  expect(useNotificationStore.getState().notifications).toMatchObject([
    { timestamp: Date.parse(completed_at) },
  ]);
});

it('names each task that is assigned to the user, unless its generator shall not notify', async () => {
  // The task `round` comes from a generator that shall not notify, its template given as a JSON
  // string. The template of `weekly` is an object and allows notifying.
  rows = {
    call: { title: 'Call Aylin', generator_id: 'weekly' },
    round: { title: 'Morning round', generator_id: 'daily', created_at: ago(3) },
    weekly: { task_template: { notification_on_generation: true } },
    daily: { task_template: '{"notification_on_generation":false}' },
  };
  const assignment = { assignee_id: 'me' };
  const inserts = [
    { ...assignment, id: '1', task_id: 'call' },
    { ...assignment, id: '2', task_id: 'round', created_at: ago(3) },
    { id: '3', task_id: 'call', assignee_id: 'other' },
    { ...assignment, id: '4', task_id: 'on its way' },
    // Handed over by a colleague.
    { ...assignment, id: '5', task_id: 'round', created_at: ago(1) },
  ];
  announce('task_assignments', { inserts });
  // Rows 2 and 3 stay silent: 2 was assigned at the moment its task was generated, 3 belongs to
  // somebody else. Row 5 has the same task as 2 but was assigned two hours later, so it counts.
  await expect.poll(titles).toEqual(Array(3).fill('Aufgabe zugewiesen'));
  const bodies = useNotificationStore.getState().notifications.map(({ body }) => body);
  // Sorted by time, not by arrival. Rows 1 and 4 carry no stamp and count as new, the later one
  // first; row 5 came last but is dated an hour back. Row 4's task has no title, hence the generic
  // body.
  expect(bodies).toEqual(['Dir wurde eine Aufgabe zugewiesen.', 'Call Aylin', 'Morning round']);
});

it('marks the chat tabs whatever the settings say, and cuts a long message', async () => {
  const message = { sender_id: 'anna', conversation_id: 'c', content: 'x'.repeat(150) };
  // The user's own message returns before anything is marked, so the next line can check without
  // waiting.
  bridge.send('onChatNewMessage', { ...message, sender_id: 'me' });
  expect(useChatStore.getState().newMessageIndicator).toBe(false);

  updateSettings({ notificationsEnabled: false });
  bridge.send('onChatNewMessage', message);
  await expect.poll(() => useChatStore.getState().newMessageIndicator).toBe(true);
  expect(titles()).toEqual([]);

  updateSettings({ notificationsEnabled: true });
  bridge.send('onChatNewMessage', message);
  // No polling needed: the entry is added before the handler's first `await`.
  expect(useNotificationStore.getState().notifications[0]?.body).toHaveLength(100);
});

it('lists a message that is looked at in some window, but neither chimes nor marks tabs', async () => {
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue();
  // The chime is built from a blob URL, so the page needs this function before the first sound.
  Object.assign(URL, { createObjectURL: () => 'blob:chime' });
  updateSettings({ notificationSound: true });
  // A timer runs after the promises already settled, which lets the handler get past its question
  // whether the conversation is watched.
  const settle = () => new Promise((resolve) => setTimeout(resolve));
  const outcomeOfMessage = async () => {
    bridge.send('onChatNewMessage', { sender_id: 'anna', conversation_id: 'c', content: 'Da?' });
    await settle();
    return [titles().length, play.mock.calls.length, useChatStore.getState().newMessageIndicator];
  };
  const stopWatching = watchConversation('c');
  // The values are entries, chimes and the tab mark. Entries and chimes add up, so the second
  // message gives 2 and 1.
  expect(await outcomeOfMessage()).toEqual([1, 0, false]);
  stopWatching();
  await settle();
  expect(await outcomeOfMessage()).toEqual([2, 1, true]);
});

it('follows a message that is edited, read in its conversation and deleted', async () => {
  const [created_at, later] = [ago(2), ago(1)];
  const message = { id: 'm', sender_id: 'anna', sender_name: 'Anna Lee', conversation_id: 'c' };
  const current = () => useNotificationStore.getState().notifications;
  bridge.send('onChatNewMessage', { ...message, created_at, content: 'Eins geheim' });
  expect(current()).toMatchObject([{ title: 'Anna Lee', timestamp: Date.parse(created_at) }]);

  // The update event carries no content. The listener reads the stored messages again after its
  // delay, so the mirror has to change before the event is sent.
  mirror.chatMessages = [{ ...message, created_at, content: 'Eins' }];
  bridge.send('onChatMessageUpdated');
  await expect.poll(current).toMatchObject([{ body: 'Eins', read: false }]);
  // Read an hour ago, the message being two hours old, so its entry turns read.
  mirror.chatConversationParticipants = [{ conversation_id: 'c', last_read_at: later }];
  announce('chat_conversation_participants', {});
  await expect.poll(current).toMatchObject([{ body: 'Eins', read: true }]);
  // A message missing from the mirror takes its entry with it.
  mirror.chatMessages = [];
  bridge.send('onChatMessageDeleted');
  await expect.poll(current).toEqual([]);
});

/**
 * Overrides lie on top of an empty draft, whose trigger is the completed survey, as the first rule
 * below shows by running without one.
 */
function addRule(name: string, draft?: Partial<RuleDraft>): void {
  useNotificationRulesStore.getState().addRule(ruleOf({ ...EMPTY_DRAFT, name, ...draft }));
}

it('runs the supported rules of a completed survey', async () => {
  addRule('Look at it');
  addRule('Unsupported', { action: 'create_task' });
  addRule('Other event', { trigger: 'task_due_soon' });
  // No `submitted_at`, so this response is merely begun and neither adds an entry nor runs a rule.
  announce('survey_responses', { inserts: [{ ...FRESH, survey_id: 's' }] });
  announce('survey_responses', { inserts: [RESPONSE] });
  // The rule's entry is dated now and the survey's an hour back, so the rule's comes first.
  await expect.poll(titles).toEqual(['Look at it', 'Ein Klient hat Wochenblick ausgefüllt']);
  // The unsupported action leaves its rule switched off and its count at 0.
  expect(useNotificationRulesStore.getState().rules).toMatchObject([
    { triggerCount: 1 },
    { triggerCount: 0, enabled: false },
    { triggerCount: 0 },
  ]);
});

it('holds back rules in quiet hours, but no entries', async () => {
  // Without fake timers this replaces just the date, so real timers keep running and polling
  // works.
  vi.setSystemTime('2026-03-02T23:00');
  updateSettings({ quietHoursEnabled: true });
  addRule('Look at it', { trigger: 'task_due_soon' });
  announce('task_assignments', { inserts: [{ id: '1', task_id: 't', assignee_id: 'me' }] });
  await expect.poll(titles).toEqual(['Aufgabe zugewiesen']);
});

it('adds nothing once the account has gone', async () => {
  announce('survey_responses', { inserts: [RESPONSE] });
  // Stops while the survey's name is still being read; the handler must notice this when the read
  // returns.
  stop();
  await new Promise((resolve) => setTimeout(resolve));
  expect(titles()).toEqual([]);
});

it("refreshes the intake screens once, and only for the user's company", () => {
  const intake = (data: object) => ({
    recipient_id: 'me',
    metadata: { push_type: 'intake_received', data },
  });
  announce('notifications', { inserts: [intake({ company_id: 'theirs' })] });
  // Two matching rows in one change set, one without a company, make a single call. The
  // announcement before had another company and made none.
  announce('notifications', { inserts: [intake({}), intake({ company_id: 'ours' })] });
  expect(onIntake).toHaveBeenCalledOnce();
});
