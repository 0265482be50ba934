/*
 * Checks how server rows and local entries merge into one feed, and what the notification store
 * keeps. The merge tests pass hand-built rows and entries to pure functions. The last two tests
 * work on the shared store instead, one filling it beyond its limit and one withdrawing a consent,
 * so what they add outlives a single call.
 */
import { expect, it } from 'vitest';
import { resetConsentedReads } from '@/lib/query/consent-reset';
import { createQueryClient } from '@/lib/query/query-client';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { countUnread, mergeNotificationFeed, type ServerNotification } from './notification-feed';
import { type Notification, useNotificationStore } from './notification-store';

signedIn();

/**
 * Metadata is a JSON string here because the feed parses it. The shared creation time makes rows
 * tie unless `more` overrides it.
 */
const row = (id: string, push_type = '', data = {}, more = {}) =>
  ({
    id,
    created_at: '2026-03-02T10:00:00Z',
    metadata: JSON.stringify({ push_type, data }),
    ...more,
  }) as ServerNotification;

/**
 * Time 0 puts local entries behind the dated server rows.
 */
const entry = (id: string, type: Notification['type'], params = {}): Notification => ({
  id,
  type,
  title: id,
  timestamp: 0,
  read: false,
  link: { tabType: 'task-detail', tabId: id, params },
});

const keysOf = (...sources: Parameters<typeof mergeNotificationFeed>) =>
  mergeNotificationFeed(...sources).map(({ key }) => key);

it("lists an event of both sources once, with the server's read state", () => {
  // x pairs with a through `task:1`, y with b through `survey:2`. Row c is deleted, so it doesn't
  // hide the local a, whose id may equal a server id because keys carry their source. Of the four
  // items left, only server a is read.
  const items = mergeNotificationFeed(
    [
      row('a', 'task_assigned', { task_id: '1' }, { is_read: true }),
      row('b', 'survey_completed', { completion_id: '2' }),
      row('c', 'task_assigned', { task_id: '2' }, { deleted_at: '2026-03-03' }),
    ],
    [
      entry('x', 'task', { taskId: '1' }),
      entry('y', 'survey', { responseId: '2' }),
      entry('a', 'task', { taskId: '2' }),
      entry('z', 'message'),
    ],
  );
  expect(items.map(({ key }) => key)).toEqual(['server:a', 'server:b', 'local:a', 'local:z']);
  expect(countUnread(items)).toBe(3);
});

it('keeps one order for equal times, and sorts an unreadable time as new', () => {
  // `soon` parses to NaN and takes the current time; a and b tie and fall back to their keys.
  const rows = [row('a'), row('b'), row('c', '', {}, { created_at: 'soon' })];
  expect(keysOf(rows, [])).toEqual(['server:c', 'server:a', 'server:b']);
  expect(keysOf(rows.toReversed(), [])).toEqual(keysOf(rows, []));
});

it('keeps the newest hundred local entries', () => {
  const { addNotification } = useNotificationStore.getState();
  // The 101st entry pushes out the oldest, titled 1.
  for (let count = 1; count <= 101; count += 1)
    addNotification({ type: 'system', title: `${count}` });
  const titles = useNotificationStore.getState().notifications.map(({ title }) => title);
  expect([titles.length, titles[0], titles.at(-1)]).toEqual([100, '101', '2']);
});

it("forgets a client's meals and doses once they withdraw a consent", () => {
  const { addNotification, clearAll } = useNotificationStore.getState();
  // Entries left by an earlier test would break the exact match at the end.
  clearAll();
  for (const clientId of ['anna', 'ben']) {
    const link = {
      tabType: 'client-detail',
      tabId: `client-${clientId}`,
      params: { clientId },
    } as const;
    addNotification({ type: 'client', title: clientId, link });
  }
  const consent = { user_id: 'anna', company_id: ACCOUNT.companyId, revoked_at: '2026-03-01' };
  resetConsentedReads(createQueryClient(), { inserts: [], updates: [consent], deletes: [] });
  expect(useNotificationStore.getState().notifications).toMatchObject([{ title: 'ben' }]);
});
