import { expect, it } from 'vitest';
import { forgetLostClients } from '@/lib/query/consent-reset';
import { accountStorage } from '@/stores/account-storage';
import { otherWindowWriting } from '@/test/other-window';
import { signedIn } from '@/test/signed-in';
import { type NotificationState, useNotificationStore } from './notification-store';

const NAME = 'quorvandel-notifications';
const stored = () => accountStorage.getItem(NAME);
const state = () => useNotificationStore.getState();
const listed = () => state().notifications.map(({ title, read }) => [title, read]);

signedIn();

const hear = otherWindowWriting(NAME);

type Act = (store: NotificationState, idOf: (title: string) => string) => void;
const add =
  (title: string, timestamp: number): Act =>
  ({ addNotification }) =>
    addNotification({ type: 'system', title, timestamp });

it.each<[string, Act, Act, unknown]>([
  [
    'a notice and a "read"',
    add('new', 3),
    ({ markAsRead }, idOf) => markAsRead(idOf('b')),
    [
      ['new', false],
      ['b', true],
      ['a', false],
    ],
  ],
  [
    'a notice and a removal',
    add('new', 3),
    ({ remove }, idOf) => remove(idOf('a')),
    [
      ['new', false],
      ['b', false],
    ],
  ],
  [
    'a notice and the removal of all before it',
    add('new', 3),
    (store) => store.clearAll(),
    [['new', false]],
  ],
  [
    'a "read" and a removal',
    ({ markAllAsRead }) => markAllAsRead(),
    ({ remove }, idOf) => remove(idOf('a')),
    [['b', true]],
  ],
])('keeps %s that two windows save in the same moment', (_, first, second, expected) => {
  for (const [here, there] of [
    [first, second],
    [second, first],
  ] as const) {
    state().clearAll();
    add('a', 1)(state(), String);
    add('b', 2)(state(), String);
    const before = state();
    const idOf = (title: string) =>
      before.notifications.find((each) => each.title === title)?.id ?? '';
    there(before, idOf);
    const written = stored();
    useNotificationStore.setState(before, true);
    here(before, idOf);
    hear(written);
    expect(listed()).toEqual(expected);

    // What was joined is what the next window reads, and what the other one agrees with.
    const joined = stored();
    useNotificationStore.setState({ notifications: [], removed: {} });
    hear(joined);
    expect([listed(), stored()]).toEqual([expected, joined]);
  }
});

it('takes over when another window removed the same, instead of both writing in turns', () => {
  add('a', 1)(state(), String);
  state().clearAll();
  const later = Object.entries(state().removed).map(([id, time]) => [id, time + 5]);
  const theirs = { notifications: [], removed: Object.fromEntries(later) };
  const written = JSON.stringify({ state: theirs, version: 0 });
  hear(written);
  expect(stored()).toBe(written);
});

it('tells whoever has lost a client nothing more of them', () => {
  state().clearAll();
  const links = [
    ['client', { clientId: 'felix' }],
    ['survey', { surveyId: 's', userId: 'felix' }],
    ['survey', { surveyId: 's', userId: 'aylin' }],
  ] as const;
  for (const [type, params] of links)
    state().addNotification({
      type,
      title: JSON.stringify(params),
      link: { tabType: 'survey-responses', tabId: type, params },
    });
  forgetLostClients({ inserts: [{ id: 'm', client_id: 'felix' }], updates: [], deletes: [] });
  expect(listed()).toEqual([[JSON.stringify(links[2][1]), false]]);
});
