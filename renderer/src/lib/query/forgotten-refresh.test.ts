/*
 * Checks that a table whose change wouldn't reach a query's key is reported, and only the first
 * time.
 */
import { expect, it, vi } from 'vitest';
import { dlog } from '../data-logger';
import { reportForgottenRefresh } from './forgotten-refresh';
import { queryKeys } from './keys';

it('reports, once, the tables whose changes would not refresh a query', () => {
  const error = vi.spyOn(dlog, 'error').mockImplementation(() => {});
  const { clients, analytics } = queryKeys;
  // Both ids yield the name clients/notes, so the second call builds the same line and is dropped.
  for (const id of ['a', 'b'])
    reportForgottenRefresh(clients.notes(id), ['client_notes', 'habits']);
  reportForgottenRefresh(analytics.client('a'), ['client_notes', 'chat_messages']);
  expect(error.mock.calls.map(([, line]) => line)).toEqual([
    expect.stringContaining('clients/notes reads habits'),
  ]);
});
