/*
 * Purges one client from a test store and checks the rows left, the deletes announced and the
 * analytics revision.
 */
import { expect, it } from 'vitest';
import { eachTestStore } from '../persistence/testing/each-test-store';
import { ScopePurges } from './scope-purge';

const test = eachTestStore();

it('takes all that is stored of a lost client, and voids analytics under way', () => {
  test.store.bindOwner('trainer');
  test.store.storeRows('client_notes', [
    { id: 'lost', user_id: 'anna' },
    { id: 'kept', user_id: 'ben' },
  ]);
  // Read after the rows are stored, so that only the purge can account for a later difference.
  const scope = test.store.getAnalyticsScopeRevision();
  const changed: string[] = [];
  const purge = () =>
    new ScopePurges(test.store).purge('anna', 'trainer', [], (table, keys) =>
      changed.push(`${table}:${keys}`),
    );
  purge();
  expect(test.store.getRows('client_notes').map(({ id }) => id)).toEqual(['kept']);
  expect(changed).toEqual(['client_notes:lost']);
  const moved = test.store.getAnalyticsScopeRevision();
  expect(moved).not.toBe(scope);
  // Nothing of anna is left by now, so a repeated purge must leave the revision alone.
  purge();
  expect(test.store.getAnalyticsScopeRevision()).toBe(moved);
});
