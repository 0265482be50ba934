/*
 * Sends good and bad catalogue requests through the running app and checks that each bad one gets
 * its own error text.
 */
import { EMPTY_EXERCISE_FILTER as filter } from '@shared/exercises/filter';
import { expect, it } from 'vitest';
import { trainingApp } from '../../training/testing/training-app';

const app = trainingApp();
const page = { filter, offset: 0, limit: 50 };

// The cases sit just past the limits: 50 rows pass and 51 fail, 351 ids are too many, and so are
// 1001 characters. An unknown source passes because it is normalised.
it.each([
  ['page', page, undefined],
  ['page', { ...page, filter: { ...filter, source: 'elsewhere' } }, undefined],
  ['page', { ...page, limit: 51 }, 'Invalid catalog page'],
  ['page', { ...page, filter: { ...filter, gear: undefined } }, 'Invalid catalog page'],
  ['page', { ...page, language: 7 }, 'Invalid catalog request'],
  ['page', { ...page, actorId: 'somebody' }, 'Catalog scope changed'],
  ['details', { ids: Array(351).fill('id') }, 'Invalid catalog IDs'],
  ['names', { ids: [''] }, 'Invalid catalog IDs'],
  ['duplicates', { queryName: 'Squat', excludeId: 1 }, 'Invalid duplicate query'],
  ['global-search', { query: 'x'.repeat(1001) }, 'Invalid global catalog query'],
])('checks a %s request (case %#)', async (operation, fields, error) => {
  const { companyId } = app.server;
  const scope = { actorId: app.server.account('trainer').userId, companyId, language: 'de' };
  // The case's fields are spread last, so they can replace the valid language or actorId of the
  // scope.
  expect(await app.main.ask(`exercise-catalog:${operation}`, { ...scope, ...fields })).toEqual(
    error ? { success: false, error } : { success: true, data: expect.anything() },
  );
});
