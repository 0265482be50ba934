/*
 * Checks that ordinary tables pass on the very same change set, while a rowless table yields the
 * empty one.
 */
import { expect, it } from 'vitest';
import { EMPTY_CHANGE_SET, rendererSyncPayload } from './change-set';

it('announces the rows of most tables, and of the heavy ones only that they changed', () => {
  const changes = { inserts: [{ id: 'a' }], updates: [], deletes: ['b'] };
  expect(rendererSyncPayload('client_notes', changes)).toBe(changes);
  expect(rendererSyncPayload('audit_log', changes)).toEqual(EMPTY_CHANGE_SET);
});
