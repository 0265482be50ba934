import { afterEach, describe, expect, it, vi } from 'vitest';
import { QuorvandelSDK } from './quorvandel-sdk';
import { jsonResponse, recordServer } from './testing/recorded-server';

const sdk = () =>
  new QuorvandelSDK({
    apiBaseUrl: 'http://server/api/v1',
    getAuthToken: () => 'token',
    getUserRoles: () => ['owner'],
  });

afterEach(() => vi.unstubAllGlobals());

it('keeps one client for each table of the server, under two names', () => {
  // `toBe` compares identity: the getter goes through `getTableClient`, which keeps the client it
  // built on first use.
  const first = sdk();
  expect(first.clientNotes).toBe(first.clientNotes);
  expect(first.getTableClient('client_notes')).toBe(first.clientNotes);
  expect(first.chatNotificationQueueDead.tableName).toBe('chat_notification_queue_dead');
  expect(first.getTableClient('invoices')).toBeUndefined();
  // The clients belong to the instance, so another sign-in never gets one built with this one's
  // config.
  expect(sdk().clientNotes).not.toBe(first.clientNotes);
});

describe('pushing several tables at once', () => {
  it('sends one batch in the order given', async () => {
    const requests = recordServer(jsonResponse({ success: true }));
    await sdk().bulkSync([
      { table: 'client_notes', inserts: [{ id: 'a' }] },
      { table: 'tasks', deletes: ['b'] },
    ]);
    expect(requests).toHaveLength(1);
    expect(requests[0]?.body).toMatchObject({
      mutations: [
        { table: 'client_notes', operation: 'create' },
        { table: 'tasks', operation: 'delete' },
      ],
    });
  });

  it('without a row sends nothing', async () => {
    const requests = recordServer();
    // A change set without inserts, updates or deletes yields no mutation, and `bulkSync` returns
    // before it sends.
    const answered = await sdk().bulkSync([{ table: 'tasks' }]);
    expect(answered).toMatchObject({ success: true, summary: { total: 0 }, results: [] });
    expect(requests).toEqual([]);
  });
});

it('lists what a role may do', () => {
  const { canView, canCreate, restrictedTables } = sdk().getRoleCapabilities('trainer');
  expect(canView).toContain('client_contracts');
  expect(canCreate).not.toContain('client_contracts');
  expect(restrictedTables).toEqual([{ table: 'profiles', restrictedColumns: ['password_hash'] }]);
  // A single role is wrapped into a list of one.
  expect(sdk().getAccessibleTables('trainer')).toEqual(sdk().getAccessibleTables(['trainer']));
});
