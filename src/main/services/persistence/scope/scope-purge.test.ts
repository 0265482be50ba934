/*
 * Tests what is deleted, dropped and reported when a staff member loses a client, and what is
 * fetched again when access returns. The cases with data bind the store to an owner, fill it, and
 * run the generators of ScopePurges step by step or to their end. Listeners stand in for the parts
 * of the program that hold copies or queued work of their own. Ids are plain words that tell why a
 * row should go or stay.
 */
import { randomUUID } from 'node:crypto';
import { TABLES, tableNames } from '@shared/sdk/schema/tables';
import { expect, it } from 'vitest';
import { onHealthMediaPurge } from '../health/media-guard';
import { eachTestStore } from '../testing/each-test-store';
import { COMPLETE_SCOPE_PURGE_PLAN } from './scope-plan';
import { onScopePurge, ScopePurges } from './scope-purge';

const test = eachTestStore();

/**
 * Runs a generator to its end and hands over its return value, which a for-of loop would discard.
 */
function finish<Result>(steps: Generator<void, Result>): Result {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

// Guards the plan against a new table: one that the catalogue links to a client but the plan lacks
// would keep its rows after a purge. A failure lists the names of such tables.
it('looks through every table that the catalogue links to a client', () => {
  const searched = COMPLETE_SCOPE_PURGE_PLAN.map(({ table }) => table);
  const linked = tableNames.filter((table) => TABLES[table].scope);
  expect(linked.filter((table) => !searched.includes(table))).toEqual([]);
});

it('deletes all that is stored of a lost client, and invalidates running analytics', () => {
  test.store.bindOwner('trainer');
  test.store.storeRows('client_notes', [
    { id: 'lost', user_id: 'anna' },
    { id: 'kept', user_id: 'ben' },
  ]);
  const scope = test.store.getAnalyticsScopeRevision();
  const changed: string[] = [];
  const purge = () =>
    finish(
      new ScopePurges(test.store).purge('anna', 'trainer', [], (table, keys) =>
        changed.push(`${table}:${keys}`),
      ),
    );
  purge();
  expect(test.store.getRows('client_notes').map(({ id }) => id)).toEqual(['kept']);
  // The callback hears only of the table that lost a row, together with the keys of the deleted
  // rows.
  expect(changed).toEqual(['client_notes:lost']);
  const moved = test.store.getAnalyticsScopeRevision();
  expect(moved).not.toBe(scope);
  // The second purge finds nothing to delete, so the revision must stay and running analytics go
  // on undisturbed.
  purge();
  expect(test.store.getAnalyticsScopeRevision()).toBe(moved);
});

const noChange = () => undefined;

it("deletes cached copies of a lost client's media, and of nobody else's", () => {
  const [hers, his] = [randomUUID(), randomUUID()];
  test.store.bindOwner('trainer');
  test.store.storeRows('nutrition_entries', [
    { id: '1', user_id: 'anna', photo_media_id: hers },
    { id: '2', user_id: 'ben', photo_media_id: his },
  ]);
  // The listener receives a test that says which media may stay. An address that contains the id
  // is refused like the bare id, and the single inner list shows that the listener was called
  // once.
  const kept: boolean[][] = [];
  onHealthMediaPurge((allows) => kept.push([hers, `https://files/${hers}`, his].map(allows)));
  finish(new ScopePurges(test.store).purge('anna', 'trainer', [], noChange));
  expect(kept).toEqual([[false, false, true]]);
});

it('follows links over several tables, and leaves what belongs to the company', () => {
  const { store } = test;
  store.bindOwner('trainer');
  store.storeRows('client_contracts', [{ id: 'contract', client_id: 'anna' }]);
  // The first plan is found through the stored contract. The last one names a contract that isn't
  // stored, so only the id passed to purge leads to it.
  store.storeRows('workout_plans', [
    { id: 'plan', client_contract_id: 'contract' },
    { id: 'template', client_contract_id: 'contract', is_template: true },
    { id: 'unseen', client_contract_id: 'told by the hint' },
  ]);
  // The first workout goes with its plan; the second hangs on the template and stays with it.
  store.storeRows('workouts', [
    { id: 'a', workout_plan_id: 'plan' },
    { id: 'b', workout_plan_id: 'template' },
  ]);
  store.storeRows('workout_exercises', [{ id: 'c', workout_id: 'a' }]);
  // Linked to the client by user_id, but public, so it must not appear among the deleted rows.
  store.storeRows('file_uploads', [{ id: 'logo', user_id: 'anna', is_public: true }]);
  const purges = new ScopePurges(store);
  const purge = finish(purges.purge('anna', 'trainer', ['told by the hint'], noChange));
  expect(Object.fromEntries(purge.deleted)).toEqual({
    client_contracts: ['contract'],
    workout_plans: ['plan', 'unseen'],
    workouts: ['a'],
    workout_exercises: ['c'],
  });
  expect(store.getRows('workout_plans').map(({ id }) => id)).toEqual(['template']);
});

// Each round abandons a purge halfway and starts another with a new instance, which knows only
// what the store still holds. That works only if children are deleted before their parents: with
// the contract gone first, nothing would lead to the plan any more.
it('finds after a restart what a quit has left of a lost client', () => {
  const { store } = test;
  store.bindOwner('trainer');
  store.storeRows('client_contracts', [{ id: 'contract', client_id: 'anna' }]);
  store.storeRows('workout_plans', [{ id: 'plan', client_contract_id: 'contract' }]);
  store.storeRows('workouts', [{ id: 'a', workout_plan_id: 'plan' }]);
  const rowsLeft = () =>
    ['client_contracts', 'workout_plans', 'workouts'].flatMap((table) => store.getRows(table));
  for (const left of [2, 1, 0]) {
    const steps = new ScopePurges(store).purge('anna', 'trainer', [], noChange);
    // The loop has no body, since its condition does the work: it takes steps until few enough
    // rows are left. The exact count after it shows that no step removes two of these rows at
    // once.
    while (rowsLeft().length > left && !steps.next().done);
    expect(rowsLeft()).toHaveLength(left);
  }
});

it('drops the work that waits for a lost client, parked work too', () => {
  const { store } = test;
  store.bindOwner('trainer');
  const change = (id: string, user_id: string) => ({ id, data: { user_id } });
  // One stored row holds the changes of a whole table as JSON text, so the purge has to take out
  // one change and leave the other in place.
  const changes = JSON.stringify([change('new', 'anna'), change('other', 'ben')]);
  store.storeRows('_pending_changes', [
    { id: 'client_notes', table_name: 'client_notes', changes },
  ]);
  store.storeRows('_unsent_changes', [
    { id: 'x', table: 'client_notes', row_id: 'parked', change: change('parked', 'anna') },
  ]);
  const heard: string[] = [];
  const release = onScopePurge((table, matches) => {
    // Asks once with the row's data and once with the id alone; only the change of the lost client
    // may match.
    if (table === 'client_notes')
      heard.push(`${matches('new', { user_id: 'anna' })} ${matches('other')}`);
  });
  const purge = finish(new ScopePurges(store).purge('anna', 'trainer', [], noChange));
  release();
  expect(purge).toMatchObject({ pendingDropped: 1, unsentDropped: 1 });
  // The change that is left is the one for ben.
  expect(store.getPendingOutboxCounts()).toEqual(new Map([['client_notes', 1]]));
  expect(heard).toEqual(['true false']);
});

it('hands over what a forced sign-out had kept of a client who was lost before the next sign-in', () => {
  const { store } = test;
  store.bindOwner('trainer');
  const change = (id: string, user_id: string) => ({ id, data: { user_id } });
  const changes = JSON.stringify([change('queued', 'anna'), change('other', 'ben')]);
  // This work is kept under the owner's id and not in the live queue, and the purge has to look
  // there too.
  store.keepRowsFor('trainer', '_pending_changes', [
    { id: 'client_notes', table_name: 'client_notes', changes },
  ]);
  store.keepRowsFor('trainer', '_unsent_changes', [
    { id: 'x', table: 'client_notes', row_id: 'parked', change: change('parked', 'anna') },
  ]);
  // The marker isn't deleted and names this staff member, so reconcile finds the lost client
  // without being told.
  store.storeRows('staff_scope_revocations', [
    { id: 'marker', staff_user_id: 'trainer', client_id: 'anna' },
  ]);
  const heard: unknown[] = [];
  const release = onScopePurge((table, _matches, dropped) => {
    // Both changes are for client_notes, yet they are expected with the call for client_contracts.
    if (table === 'client_contracts') heard.push(...dropped.map(({ change }) => change.id));
  });
  finish(new ScopePurges(store).reconcile('trainer', noChange));
  release();
  // Sorted, so the test doesn't depend on the order in which the two stores of kept work are read.
  expect(heard.toSorted()).toEqual(['parked', 'queued']);
  expect(store.countKeptWorkFor('trainer')).toBe(1);
});

it('forgets programs adopted for the client, and names contracts that only others know', () => {
  const { store, log } = test;
  store.bindOwner('trainer');
  const adoption = (id: string, user_id: string, client_contract_id: string) => ({
    id,
    program: { user_id, client_contract_id },
  });
  // The second adoption names an unknown person and is found by its contract alone.
  store.storeRows('_program_adoptions', [
    adoption('hers', 'anna', 'x'),
    adoption('under her contract', 'unknown', 'told by the hint'),
    adoption('his', 'ben', 'other'),
  ]);
  const heard: string[] = [];
  // The first listener throws. The second must be called all the same, and the failure ends up in
  // the log.
  const releases = [
    onScopePurge(() => {
      throw new Error('The disk is full');
    }),
    onScopePurge((table, matches) => {
      if (matches('told by the hint') && !matches('other')) heard.push(table);
    }),
  ];
  const changed: string[] = [];
  finish(
    new ScopePurges(store).purge('anna', 'trainer', ['told by the hint'], (table) =>
      changed.push(table),
    ),
  );
  // Without the release these listeners, one of which throws, would stay registered for later
  // cases.
  for (const release of releases) release();
  expect(store.getRows('_program_adoptions').map(({ id }) => id)).toEqual(['his']);
  // No contract is stored here, yet listeners are told of its id, because they may hold rows that
  // the store lacks.
  expect(heard).toEqual(['client_contracts']);
  expect(changed).toEqual(['_program_adoptions']);
  expect(log.lines()).toContain('[ScopePurge] A listener failed on client_contracts:');
});

it('acts on open markers and brings back what closed ones allow again', () => {
  const { store } = test;
  store.bindOwner('trainer');
  const marker = (id: string, client_id: string, more = {}) => ({
    id,
    client_id,
    staff_user_id: 'trainer',
    ...more,
  });
  const deleted_at = '2026-01-01T00:00:00Z';
  store.storeRows('client_notes', [
    { id: '1', user_id: 'lost' },
    { id: '2', user_id: 'colleague lost' },
  ]);
  const reconcile = () => finish(new ScopePurges(store).reconcile('trainer', noChange));
  // Only the first marker counts: the second names the staff member as the client, and the third
  // belongs to a colleague.
  store.storeRows('staff_scope_revocations', [
    marker('a', 'lost'),
    marker('b', 'trainer'),
    marker('c', 'colleague lost', { staff_user_id: 'colleague' }),
  ]);
  expect(reconcile()).toEqual({ purged: ['lost'], restoreTables: [] });
  expect(store.getRows('client_notes').map(({ id }) => id)).toEqual(['2']);
  // The marker is still open, but its client has no rows left, so there is nothing to report.
  expect(reconcile()).toEqual({ purged: [], restoreTables: [] });
  // Stored under the same id, this replaces the open marker with a closed one.
  store.storeRows('staff_scope_revocations', [marker('a', 'lost', { deleted_at })]);
  store.setSyncCursor('client_notes', 'behind the purged rows');
  expect(reconcile()).toEqual({
    purged: [],
    restoreTables: ['client_notes'],
  });
  // Without a cursor the next sync reads the table from its beginning and so reaches the purged
  // rows again.
  expect(store.getSyncCursor('client_notes')).toBeNull();
  // A closed marker is acted on once; otherwise every reconcile would make the table load anew.
  expect(reconcile().restoreTables).toEqual([]);
});
