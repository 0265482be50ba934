/*
 * Runs the store of local notifications against two events from outside: a write by another window
 * and the loss of a client. The tests drive the store through its own methods and read the outcome
 * as pairs of title and read flag. They share one store, so the second test empties it before it
 * adds its entries.
 */
import { expect, it } from 'vitest';
import { forgetLostClients } from '@/lib/query/consent-reset';
import { accountStorage } from '@/stores/account-storage';
import { otherWindowWriting } from '@/test/other-window';
import { signedIn } from '@/test/signed-in';
import { useNotificationStore } from './notification-store';

const NAME = 'quorvandel-notifications';
const stored = () => accountStorage.getItem(NAME);
const state = () => useNotificationStore.getState();
const listed = () => state().notifications.map(({ title, read }) => [title, read]);

signedIn();

const hear = otherWindowWriting(NAME);

it('follows what another window has removed and read, whatever this one stores next', () => {
  const add = (title: string, timestamp: number) =>
    state().addNotification({ type: 'system', title, timestamp });
  add('a', 1);
  add('b', 2);
  const before = state();
  // The newest entry comes first, so `b` with timestamp 2 is ahead of `a` with timestamp 1.
  const [b, a] = before.notifications;
  state().markAsRead(String(b?.id));
  state().remove(String(a?.id));
  const written = stored();
  // Puts back the state from before both changes, as a window that hasn't heard of them holds it.
  // `persist` stores this old state too, which is why the other window's text was read into
  // `written` beforehand.
  useNotificationStore.setState(before, true);
  hear(written);
  add('new', 3);
  expect(listed()).toEqual([
    ['new', false],
    ['b', true],
  ]);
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
  // The inserted row makes felix a lost client. The first link names him as `clientId` and the
  // second as `userId`, and both entries must go.
  forgetLostClients({ inserts: [{ id: 'm', client_id: 'felix' }], updates: [], deletes: [] });
  expect(listed()).toEqual([[JSON.stringify(links[2][1]), false]]);
});
