/*
 * Drives HealthErasureState against a store opened anew for each test, from server status and
 * local withdrawals to purges, server manifests, filtered reads and the health data that clients
 * share. Rules enter through apply, beginWithdrawal, confirmGrant or reconcileSharing; the tests
 * then compare what is physically stored with what reads let through, since hiding and removing
 * are separate steps. Most fixtures are dated one month before or after a single cutoff, so a date
 * alone can decide whether a row is covered. The callbacks given to the state record announcements
 * in shared variables that are reset before each test.
 */
import { captureLog } from '@main/testing/captured-log';
import { jsonRecord } from '@shared/core/json-column';
import { pastRowId } from '@shared/days/past-rows';
import type { SyncChangeSet } from '@shared/sdk/change-set';
import { WITHHELD_VALUE } from '@shared/sdk/health-consent';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import type { MirrorRow, SdkStorageService } from '../sdk-storage';
import { openTestStore } from '../testing/open-test-store';
import { HealthErasureState } from './erasure-state';
import { installHealthProtection } from './install';
import { healthMediaAllowed, healthMediaGeneration } from './media-guard';
import { onHealthPurge } from './purge-listeners';

/**
 * Only the first group differs: uuid('a') is aaaaaaaa-0000-4000-8000-000000000000. The digit must
 * be hexadecimal for the result to keep the form of a UUID.
 */
const uuid = (digit: string) => `${digit.repeat(8)}-0000-4000-8000-000000000000`;
const ME = uuid('a');
const CLIENT = uuid('b');
const COMPANY = uuid('c');
const MEDIA = uuid('d');
const BEFORE = '2024-01-01T00:00:00Z';
const CUTOFF = '2024-02-01T00:00:00Z';
const AFTER = '2024-03-01T00:00:00Z';

let store: SdkStorageService;
let health: HealthErasureState;
/**
 * Kept in the order of the calls, because some tests compare the sequence of tables as well as
 * their changes.
 */
let announced: { table: string; changes: SyncChangeSet }[];
let unsentChanged: number;
/**
 * Collects what is logged during the tests; the hook at the end of the file fails a test that
 * logged an error.
 */
const log = captureLog();

beforeEach(async () => {
  store = await openTestStore();
  store.bindOwner(ME);
  announced = [];
  unsentChanged = 0;
  // The state needs the store to exist first, and the store learns of the state only through
  // installHealthProtection below. Without that last step the reads in these tests would have no
  // rules to apply.
  health = new HealthErasureState(store, {
    changes: (table, changes) => void announced.push({ table, changes }),
    unsentChanged: () => {
      unsentChanged += 1;
    },
  });
  installHealthProtection(store, health);
});
afterEach(() => store.close());

/**
 * The overrides come last, so a test can change the owner or the date, or pass created_at as
 * undefined to get a row without a date.
 */
const photo = (id: string, fields: MirrorRow = {}) => ({
  id: uuid(id),
  user_id: ME,
  created_at: BEFORE,
  ...fields,
});
const idsOf = (rows: readonly MirrorRow[]) => rows.map(({ id }) => id);
/**
 * Reads past the health rules and includes deleted rows, so it shows what is really in the table.
 * A plain getRows can return nothing while this still lists every row.
 */
const stored = (table: string) => idsOf(store.getRows(table, true, true));

/**
 * Document id and hash match those in requirement below, so by default this is a valid acceptance
 * by the user of the current version; a test overrides one field to spoil it.
 */
const acceptance = (id: string, acceptedAt: string, fields = {}) => ({
  id,
  actor_id: ME,
  document_id: 'doc',
  document_hash: 'hash',
  accepted_at: acceptedAt,
  withdrawn_at: null,
  ...fields,
});
const requirement = (status: string, scope = 'body', given: unknown = null) => ({
  kind: 'health_consent',
  scope,
  status,
  document: { id: 'doc', sha256: 'hash' },
  acceptance: given,
});
const erasure = (status = 'completed', fields = {}) => ({
  id: 'e1',
  scope: 'body',
  status,
  cutoff_at: CUTOFF,
  ...fields,
});
const nothingListed = async () => ({ items: [], has_more: false });
/**
 * The last argument tells whether the same user is still signed in. It is constantly true here;
 * the test of an identity change calls health.apply directly to vary it.
 */
const apply = (
  status: object,
  manifest: (id: string, cursor: string) => Promise<unknown> = nothingListed,
) => health.apply(ME, { requirements: [], ...status }, manifest, () => true);

/**
 * The epochs are captured in the same call, so they can't be older than the state they are checked
 * against. A refusal therefore comes from a rule in force now, and an error of another kind fails
 * the test instead of counting as a refusal.
 */
const mayWritePhoto = () => {
  try {
    health.assertIntent(ME, 'body_photos', photo('1'), health.snapshot(ME, 'body_photos'));
    return true;
  } catch (error) {
    expect(error).toMatchObject({ status: 409, code: 'health_consent_epoch_changed' });
    return false;
  }
};

describe('the consents that the server reports', () => {
  it('only ever raises epochs, and takes nothing from a status with an invalid one', async () => {
    await apply({ health_epochs: { vitals: 5 } });
    // The lower vitals epoch of 3 is ignored and 5 stays, while body is new and is taken from the
    // same status.
    await apply({ health_epochs: { vitals: 3, body: 1 } });
    expect(health.snapshot(ME)).toEqual({ vitals: 5, body: 1 });
    // A negative number, a fraction, a text, and the first integer beyond Number.MAX_SAFE_INTEGER.
    // The valid sleep epoch stands before the bad one, so finding no sleep afterwards shows that
    // all epochs are checked before one is stored.
    for (const epoch of [-1, 1.5, '7', 2 ** 53]) {
      const status = { health_epochs: { sleep: 9, vitals: epoch } };
      await expect(apply(status)).rejects.toThrow('Invalid health epoch');
    }
    expect(health.snapshot(ME)).toEqual({ vitals: 5, body: 1 });
    // A table without health data gets no epochs, so changes to it carry nothing that could go
    // stale.
    expect(health.snapshot(ME, 'tasks')).toEqual({});
  });

  it("don't invalidate readers when they are unchanged", async () => {
    const status = {
      health_epochs: { body: 1 },
      requirements: [requirement('withdrawn')],
      erasures: [erasure()],
    };
    // The first call may raise the revision; only the second, with the identical status, must
    // leave it alone. Otherwise each repeated status would make readers start over.
    await apply(status);
    const revision = store.getAnalyticsScopeRevision();
    await apply(status);
    expect(store.getAnalyticsScopeRevision()).toBe(revision);
  });

  // The cutoff is 1 February: acceptances of 1 January and of the cutoff itself change nothing,
  // one of 1 March lifts the block. It must also carry the hash of the required document and the
  // user's own id, and a withdrawn requirement beside a valid acceptance doesn't outweigh it.
  it.each([
    ['withdrawn', [requirement('withdrawn')], false],
    [
      'accepted before the erasure',
      [requirement('accepted', 'body', acceptance('a', BEFORE))],
      false,
    ],
    ['accepted at the cutoff', [requirement('accepted', 'body', acceptance('a', CUTOFF))], false],
    ['accepted after it', [requirement('accepted', 'body', acceptance('a', AFTER))], true],
    [
      'withdrawn, then accepted again',
      [requirement('withdrawn'), requirement('accepted', 'body', acceptance('a', AFTER))],
      true,
    ],
    [
      'accepted in another version',
      [requirement('accepted', 'body', acceptance('a', AFTER, { document_hash: 'old' }))],
      false,
    ],
    [
      'accepted by somebody else',
      [requirement('accepted', 'body', acceptance('a', AFTER, { actor_id: CLIENT }))],
      false,
    ],
  ])('after a withdrawal: %s', async (_, requirements, may) => {
    await apply({ requirements: [requirement('withdrawn')], erasures: [erasure()] });
    expect(mayWritePhoto()).toBe(false);
    await apply({ requirements });
    expect(mayWritePhoto()).toBe(may);
  });

  it('pauses every write of own health data while the server erases, and none of a client', async () => {
    // The erasure concerns sleep, yet the photo, which belongs to body, is refused too: while the
    // server is at work the pause covers the user's health data as a whole.
    await apply({ erasures: [erasure('deleting_media', { scope: 'sleep' })] });
    expect(mayWritePhoto()).toBe(false);
    // Passes by not throwing. The captured epochs are empty, which would not matter for a row that
    // belongs to somebody else.
    health.assertIntent(ME, 'metric_entries', { id: 'x', user_id: CLIENT }, {});
  });
});

describe('withdrawing a consent here', () => {
  // Both receipts are remembered for the same user, but the second names another actor, so that
  // the ownership check has something to refuse.
  beforeEach(() =>
    health.remember(ME, [
      { id: 'receipt', actor_id: ME, kind: 'health_consent', scope: 'body' },
      { id: 'foreign', actor_id: CLIENT, kind: 'health_consent', scope: 'body' },
    ]),
  );

  it('erases at once, again with every repetition, and is sent until it is confirmed', () => {
    // The photo is stored again before the second round, because a repeated withdrawal has to
    // erase what arrived since the first one.
    for (const round of [1, 2]) {
      store.storeRows('body_photos', [photo('1')]);
      health.beginWithdrawal(ME, 'receipt', `request-${round}`);
      expect(stored('body_photos')).toEqual([]);
    }
    // One entry remains after two rounds, and it keeps the first request id: a repetition doesn't
    // queue a second request or rename the one that may already be on its way.
    expect(health.withdrawals(ME)).toMatchObject([{ requestId: 'request-1', scope: 'body' }]);
    expect(mayWritePhoto()).toBe(false);
    // Confirmation only ends the sending. Writing stays barred until a new consent is granted, as
    // the last mayWritePhoto shows.
    health.confirmWithdrawal(ME, 'receipt');
    expect(health.withdrawals(ME)).toEqual([]);
    expect(mayWritePhoto()).toBe(false);
    expect(() => health.beginWithdrawal(ME, 'foreign', 'r')).toThrow('Health receipt unavailable');
  });

  it('outlives a new consent that was sent before it', () => {
    // Taken before the withdrawal, so the list is empty, as it would be for a consent sent at that
    // moment.
    const before = health.withdrawals(ME).map(({ sequence }) => sequence);
    health.beginWithdrawal(ME, 'receipt', 'request');
    // A grant lifts only the withdrawals it names. With the empty list the newer withdrawal stays
    // in force; once 'request' is named, writing is allowed again. Without the list, a late answer
    // to an old consent would undo a newer withdrawal.
    health.confirmGrant(ME, 'body', before);
    expect(mayWritePhoto()).toBe(false);
    health.confirmGrant(ME, 'body', ['request']);
    expect(mayWritePhoto()).toBe(true);
  });
});

describe('erasing a scope', () => {
  const change = (id: string, timestamp: string, epoch: number) => ({
    id: uuid(id),
    table: 'body_photos',
    operation: 'insert',
    timestamp,
    data: photo(id),
    healthConsentEpochs: { body: epoch },
  });
  // One row holds all changes of a queue as a JSON text. Its id and table are fixed, even where a
  // test fills it with changes to profiles, so the purge has to go by the table named in each
  // change.
  const queue = (...changes: object[]) => ({
    id: 'body_photos',
    table: 'body_photos',
    changes: JSON.stringify(changes),
  });

  it('takes the rows up to the cutoff, their media, and nobody else’s', () => {
    // Photo 1 lies before the cutoff and goes; 2 is later and 3 is a client's, so both stay. Photo
    // 4 has no date and can't be shown to be later, so it goes as well.
    store.storeRows('body_photos', [
      photo('1', { media_id: MEDIA }),
      photo('2', { created_at: AFTER }),
      photo('3', { user_id: CLIENT }),
      photo('4', { created_at: undefined }),
    ]);
    store.storeRows('profiles', [
      { id: ME, height_cm: 180, unknown_to_reads: 'kept', updated_at: BEFORE },
    ]);
    const generation = healthMediaGeneration();
    health.purgeScope(ME, 'body', CUTOFF);
    expect(stored('body_photos')).toEqual([uuid('2'), uuid('3')]);
    // A profile holds more than health data, so the row stays and only the field of the scope is
    // emptied. The raw read shows that a column unknown to normal reads survives and that
    // updated_at isn't moved.
    expect(store.getRawRowById('profiles', ME)).toEqual({
      id: ME,
      height_cm: null,
      unknown_to_reads: 'kept',
      updated_at: BEFORE,
    });
    // Media is blocked by its id, which is also found inside a longer URL with a query.
    expect(healthMediaAllowed(`https://files/${MEDIA}?signature=1`)).toBe(false);
    // One step for the whole purge, however many rows it touched.
    expect(healthMediaGeneration()).toBe(generation + 1);
    expect(announced).toMatchObject([
      { table: 'profiles', changes: { updates: [{ height_cm: null }], deletes: [] } },
      { table: 'body_photos', changes: { updates: [], deletes: [uuid('1'), uuid('4')] } },
    ]);
  });

  it('takes also what the user had deleted before, which still holds its values', () => {
    // Marked as deleted but with all values still in place. The purge below has no cutoff, so
    // dates protect nothing here.
    const deleted = { deleted_at: AFTER, updated_at: BEFORE };
    const session = { id: uuid('5'), user_id: ME, calories_burned: 300, notes: 'easy', ...deleted };
    store.storeRows('body_photos', [photo('1', deleted), photo('2', { user_id: CLIENT })]);
    store.deleteRows('body_photos', [uuid('2')]);
    store.storeRows('workout_sessions', [session]);
    health.purgeScope(ME, 'body');
    // The photo that remains is a client's; that it was deleted too doesn't make it part of the
    // user's erasure.
    expect(stored('body_photos')).toEqual([uuid('2')]);
    expect(store.getRawRowById('workout_sessions', session.id)).toEqual({
      ...session,
      calories_burned: null,
    });
  });

  it('removes the work from every queue that would resend it', async () => {
    const isLeft = change('3', AFTER, 1);
    // Change 1 is older than the cutoff. Change 2 is later but was made under epoch 0 while 1
    // counts now. Only change 3 meets both conditions and may still be sent.
    const changes = [change('1', BEFORE, 1), change('2', AFTER, 0), isLeft];
    await apply({ health_epochs: { body: 1 } });
    const parked = changes.map((parkedChange) => ({ id: parkedChange.id, change: parkedChange }));
    const other = { id: 'x', table: 'tasks', operation: 'insert', timestamp: BEFORE, data: {} };
    store.storeRows('_pending_changes', [queue(...changes), { ...queue(other), id: 'tasks' }]);
    store.storeRows('_unsent_changes', parked);
    // The same work is also set aside for the user, as an outbox to be taken back later. If the
    // purge missed these copies, the erased values would return to the queues and be sent.
    store.keepRowsFor(ME, '_pending_changes', [queue(...changes)]);
    store.keepRowsFor(ME, '_unsent_changes', parked);
    const heard: unknown[] = [];
    // Released right after the purge, so that the listener doesn't hear the purges of later tests.
    const release = onHealthPurge((...order) => heard.push(order));

    health.purgeScope(ME, 'body', CUTOFF);
    release();

    // The listener gets user, scope, cutoff and the epoch that counted at the time of the order,
    // which is 1 through the status applied above.
    expect(heard).toEqual([[ME, 'body', CUTOFF, 1]]);
    expect(store.getRawRowById('_pending_changes', 'body_photos')).toEqual(queue(isLeft));
    // Compared as text: a queue without affected changes must not even be rewritten.
    expect(store.getRawRowById('_pending_changes', 'tasks')?.changes).toBe(queue(other).changes);
    expect(stored('_unsent_changes')).toEqual([isLeft.id]);
    // Two parked changes were removed, but the callback fires once for the whole purge.
    expect(unsentChanged).toBe(1);
    const kept = store.takeKeptOutbox(ME).rows.map(({ row }) => row);
    expect(kept).toEqual([queue(isLeft), parked[2]]);
  });

  it('takes only the erased fields from the edits of a row that stays', () => {
    const edit = (data: object, more: object = {}) => ({
      id: ME,
      table: 'profiles',
      operation: 'update',
      timestamp: BEFORE,
      healthConsentEpochs: {},
      data: { ...data, updated_at: BEFORE },
      retryCount: 2,
      ...more,
    });
    const [name, height] = [{ first_name: 'Ada' }, { height_cm: 180 }];
    const both = { ...name, ...height };
    // Six waiting edits that carry the height in different places: in their data, in a nested
    // earlier edit, in withdrawn, or in base and theirs. The first has none and the last one sets
    // the field to null.
    const waits = [
      edit(name),
      edit(height),
      edit(both),
      edit(name, { earlier: edit(height) }),
      edit(name, { withdrawn: height }),
      edit({ height_cm: null }, { base: height, theirs: both }),
    ];
    // Five are left. The edit of the height alone is dropped, since only updated_at would remain;
    // the edit of both fields keeps the name. Nested parts are emptied but not removed, and the
    // edit to null stays because it holds no value. Everything else, such as retryCount, is
    // unchanged.
    const left = [
      edit(name),
      edit(name),
      edit(name, { earlier: edit({}) }),
      edit(name, { withdrawn: {} }),
      edit({ height_cm: null }, { base: {}, theirs: name }),
    ];
    store.storeRows('profiles', [{ id: ME, ...both }]);
    store.storeRows('_pending_changes', [queue(...waits)]);
    store.storeRows(
      '_unsent_changes',
      waits.map((change, index) => ({ id: `${index}`, change })),
    );
    store.keepRowsFor(ME, '_pending_changes', [queue(...waits)]);

    health.purgeScope(ME, 'body');

    const changesIn = (row: MirrorRow | null | undefined) => JSON.parse(String(row?.changes));
    expect(changesIn(store.getRawRowById('_pending_changes', 'body_photos'))).toEqual(left);
    expect(store.getRows('_unsent_changes', true, true).map(({ change }) => change)).toEqual(left);
    expect(changesIn(store.takeKeptOutbox(ME).rows[0]?.row)).toEqual(left);
  });

  it('checks what a window queued against the consents of that time', async () => {
    // The table is created by hand for this test. Its enqueued_at column is filled with 0, far
    // before the cutoff, so a row survives as later work only if its time is read from the JSON in
    // data.
    store.connection?.exec(
      'CREATE TABLE _mutation_queue (id TEXT PRIMARY KEY, data TEXT NOT NULL, enqueued_at INTEGER)',
    );
    const add = store.connection?.prepare('INSERT INTO _mutation_queue VALUES (?, ?, 0)');
    const queued = (id: string, table: string, newEntity: object) =>
      add?.run(
        id,
        JSON.stringify({ id, table, entityId: id, enqueuedAt: Date.parse(AFTER), newEntity }),
      );
    await apply({ health_epochs: { body: 1 } });
    queued('fresh', 'body_photos', { user_id: ME });
    // Queued at the same time as 'fresh', but without a recorded intent below. Nothing shows that
    // it was made under epoch 1, so it is removed in spite of its late time.
    queued('older consent', 'body_photos', { user_id: ME });
    queued('client', 'body_photos', { user_id: CLIENT });
    // The text is no table name, so no rule applies to it: the row stays, and the queue can still
    // be read afterwards.
    queued('odd', 'no table; DROP TABLE _mutation_queue', { user_id: ME });
    // The intent is found by user and mutation id joined with a colon, and holds the epochs as a
    // JSON text.
    store.storeRows('_legal_health_intents', [
      { id: `${ME}:fresh`, actor: ME, epochs: '{"body":1}' },
    ]);
    health.purgeScope(ME, 'body', CUTOFF);
    expect(stored('_mutation_queue')).toEqual(['fresh', 'client', 'odd']);
  });
});

describe('an erasure of the server', () => {
  // Without a next cursor this is the last page, so has_more and next_cursor can't contradict each
  // other.
  const page = (ids: string[], next?: string) => ({
    items: ids.map((id) => ({ table: 'client_notes', id })),
    has_more: next !== undefined,
    next_cursor: next,
  });

  beforeEach(() =>
    store.storeRows(
      'client_notes',
      ['1', '2', '3'].map((id) => ({ id })),
    ),
  );

  it('is repeated until it is completed, then never again', async () => {
    const asked: string[] = [];
    const manifest = async (id: string, cursor: string) => {
      asked.push(`${id}:${cursor}`);
      return cursor ? page(['2']) : page(['1'], 'more');
    };
    await apply({ erasures: [erasure('deleting_media')] }, manifest);
    expect(stored('client_notes')).toEqual(['3']);
    await apply({ erasures: [erasure()] }, manifest);
    await apply({ erasures: [erasure()] }, manifest);
    // Two pages for each of the first two calls, none for the third. The run during deleting_media
    // doesn't count as final, because the server may still add to its list; the one after
    // completed does.
    expect(asked).toEqual(['e1:', 'e1:more', 'e1:', 'e1:more']);
  });

  // A cursor that comes back unchanged would make the loop endless. The other two cases end with a
  // page holding a blank id or a table that isn't allowed.
  it.each([
    ['Invalid erasure cursor', { 0: page(['1'], 'a'), 1: page(['2'], 'a') }],
    ['Invalid erasure manifest', { 0: page(['1', '2'], 'a'), 1: page(['3', '']) }],
    [
      'Invalid erasure manifest',
      {
        0: page(['1', '2'], 'a'),
        1: { items: [{ table: '_mirror_owner', id: '0' }], has_more: false },
      },
    ],
  ])('%s: keeps what the pages before removed and runs again', async (message, pages) => {
    // Integer keys come in ascending order, so the answers are handed out as page 0, then page 1.
    const answers = Object.values(pages);
    const status = { erasures: [erasure()] };
    await expect(apply(status, async () => answers.shift())).rejects.toThrow(message);
    // Rows 1 and 2 are gone in each case. Row 3 shares a page with the blank id and stays, so a
    // page is checked as a whole before its first row is removed.
    expect(stored('client_notes')).toEqual(['3']);
    let again = 0;
    await apply(status, async () => {
      again += 1;
      return page([]);
    });
    // The status already said completed, but a run that failed isn't recorded as done, so the
    // manifest is asked for again.
    expect(again).toBe(1);
  });

  it('stops when somebody else signs in meanwhile', async () => {
    let signedIn = true;
    const manifest = async () => {
      // The identity changes while the answer is awaited, so a check made only before the request
      // would miss it. The page that arrives must be discarded: all three rows remain.
      signedIn = false;
      return page(['1']);
    };
    const status = { requirements: [], erasures: [erasure()] };
    await expect(health.apply(ME, status, manifest, () => signedIn)).rejects.toThrow(
      'Identity changed',
    );
    expect(stored('client_notes')).toHaveLength(3);
  });

  it('withdraws media also where no such table is mirrored', async () => {
    const listed = { items: [{ table: 'media_items', id: MEDIA }], has_more: false };
    await apply({ erasures: [erasure()] }, async () => listed);
    expect(healthMediaAllowed(MEDIA)).toBe(false);
  });
});

describe('reading the mirror', () => {
  // Includes deleted rows but applies the health rules, unlike stored above.
  const read = () => idsOf(store.getRows('body_photos', true));

  it('keeps erased data out after a new consent, and returns what came later', async () => {
    await apply({ requirements: [requirement('withdrawn')], erasures: [erasure()] });
    store.storeRows('body_photos', [
      photo('1'),
      photo('2', { created_at: AFTER }),
      photo('3', { deleted_at: AFTER }),
      photo('4', { user_id: CLIENT }),
    ]);
    // While the consent is withdrawn, photos 1 and 2 are both hidden. Photo 3 still comes through
    // because it is marked as deleted, which readers need to know, and 4 is a client's.
    expect(read()).toEqual([uuid('3'), uuid('4')]);
    health.confirmGrant(ME, 'body', []);
    // The grant brings back photo 2, from after the cutoff. Photo 1 is older and stays out, since
    // a new consent doesn't revive what was erased.
    expect(read()).toEqual([uuid('2'), uuid('3'), uuid('4')]);
  });

  it('pages in SQL only while no rule can touch a row', async () => {
    // SQL may cut a page only if no row is dropped or changed afterwards; otherwise pages would
    // come out short or wrongly sorted. The first epoch is enough to end this for a health table.
    expect(store.canPageBeforeHealthAdmission('metric_entries')).toBe(true);
    await apply({ health_epochs: { body: 1 } });
    expect(store.canPageBeforeHealthAdmission('metric_entries')).toBe(false);
    expect(store.canPageBeforeHealthAdmission('tasks')).toBe(true);
    // A filter on the owner doesn't depend on values that a rule may blank. No named field, a
    // wildcard, the whole data column or a measured value might, so these are refused.
    expect(store.canFilterBeforeHealthAdmission('metric_entries', ['user_id'])).toBe(true);
    for (const fields of [[], ['*'], ['data'], ['user_id', 'weight_kg']]) {
      expect(store.canFilterBeforeHealthAdmission('profiles', fields)).toBe(false);
    }
    expect(store.canFilterBeforeHealthAdmission('tasks', ['id'])).toBe(false);
  });

  const ofPerson = { field: 'user_id', type: 'text', op: 'eq' } as const;
  // A withdrawal blanks fields of a profile but leaves the row, so paging by id works while
  // sorting, filtering or searching by content doesn't. Photos are hidden as whole rows, so they
  // can be paged in SQL only when the filter names a client, whom the user's own withdrawal
  // doesn't touch.
  it.each([
    ['profiles', { orderBy: 'id' }, true],
    ['profiles', { orderBy: 'weight_kg' }, false],
    ['profiles', { filters: [{ field: 'weight_kg', type: 'number', op: 'gt', value: 1 }] }, false],
    ['profiles', { search: 'a' }, false],
    ['body_photos', { orderBy: 'id' }, false],
    ['body_photos', { filters: [{ ...ofPerson, value: ME }] }, false],
    ['body_photos', { filters: [{ ...ofPerson, value: CLIENT }] }, true],
  ] as const)('beside a withdrawal, pages %s by %j in SQL: %s', async (table, query, isInSql) => {
    await apply({ requirements: [requirement('withdrawn')], erasures: [erasure()] });
    expect(store.canPageBeforeHealthAdmission(table, query)).toBe(isInSql);
  });

  it('turns rows that were read under an older consent into tombstones', async () => {
    const rows = [photo('1'), photo('2', { user_id: CLIENT })];
    // Stands for a read that began before the epoch rose. With unchanged epochs the rows pass as
    // they are.
    const captured = health.readSnapshot(ME, 'body_photos');
    expect(health.filterRead(ME, 'body_photos', rows, captured)).toEqual(rows);
    await apply({ health_epochs: { body: 1 } });
    const [gone, left] = health.filterRead(ME, 'body_photos', rows, captured);
    expect(gone).toMatchObject({ id: uuid('1'), deleted_at: expect.any(String) });
    // The very same object, not a copy: a row that no rule touches is handed through.
    expect(left).toBe(rows[1]);
  });

  it('never uses the state of a transaction that was rolled back', () => {
    expect(() =>
      store.atomicWrite(() => {
        // The block is visible inside the transaction and must be gone after the rollback. State
        // held in memory that outlived it would contradict the store.
        health.blockMedia(ME, [MEDIA]);
        expect(healthMediaAllowed(MEDIA)).toBe(false);
        throw new Error('undo');
      }),
    ).toThrow('undo');
    expect(healthMediaAllowed(MEDIA)).toBe(true);
  });
});

describe('what clients share with the company', () => {
  const consent = (category: string, revoked: boolean, user = CLIENT, company = COMPANY) => ({
    id: `${user}${category}`,
    user_id: user,
    company_id: company,
    category,
    revoked_at: revoked ? AFTER : null,
  });
  const theirs = (id: string, fields: MirrorRow = {}) =>
    photo(id, { user_id: CLIENT, company_id: COMPANY, ...fields });

  /** Returns the tables to download again. */
  function reconcile(consents: MirrorRow[], only?: string[]) {
    health.reconcileSharing(ME, COMPANY, consents, only);
    // Spreading runs the generator to its end, so the removal itself happens here. Steps that name
    // no table yield null, and a table that comes up more than once is listed once.
    return [...new Set(removal())].filter((table) => table !== null);
  }
  // Calling this deletes nothing yet; the work is done step by step as the generator is advanced.
  const removal = () => health.removeWithheld(ME);

  it('removes what a client no longer shares, and downloads the history when it is shared again', () => {
    store.storeRows('body_photos', [theirs('1', { media_id: MEDIA }), photo('2')]);
    store.storeRows('workout_sessions', [theirs('3', { calories_burned: 300, status: 'done' })]);
    store.storeRows('nutrition_entries', [theirs('4')]);
    const captured = health.readSnapshot(ME);
    // The last consent is the user's own and must have no effect: photo 2 stays below.
    const rows = [consent('body', true), consent('nutrition', true), consent('body', true, ME)];

    const changed = reconcile(rows);
    expect(changed.sort()).toEqual(['body_photos', 'workout_sessions']);
    expect(stored('body_photos')).toEqual([uuid('2')]);
    expect(store.getRawRowById('workout_sessions', uuid('3'))).toMatchObject({
      calories_burned: null,
      status: 'done',
    });
    expect(stored('nutrition_entries')).toEqual([uuid('4')]);
    expect(healthMediaAllowed(MEDIA)).toBe(false);
    expect(announced).toHaveLength(2);
    // The same consents again find nothing to remove, so no second download is caused.
    expect(reconcile(rows)).toEqual([]);

    // The server withholds less: what it sends again must not be read, and is removed by the next
    // check, which triggers no further download.
    store.storeRows('body_photos', [theirs('5')]);
    store.storeRows('profiles', [{ id: CLIENT, weight_kg: 81 }]);
    expect(idsOf(store.getRows('body_photos'))).toEqual([uuid('2')]);
    // Limited to another category, then repeated in full: both photo 5 and the weight are removed,
    // and the result stays empty.
    reconcile(rows, [`${CLIENT}/sleep`]);
    expect(reconcile(rows)).toEqual([]);
    expect(stored('body_photos')).toEqual([uuid('2')]);
    expect(store.getRawRowById('profiles', CLIENT)?.weight_kg).toBeNull();
    // Sent once more, to show that every full check clears the field again and not just the first
    // one after a withdrawal.
    store.storeRows('profiles', [{ id: CLIENT, weight_kg: 82 }]);
    reconcile(rows);
    expect(store.getRawRowById('profiles', CLIENT)?.weight_kg).toBeNull();
    expect(health.pendingSharingRecovery(ME)).toEqual({});

    reconcile([consent('body', false), consent('nutrition', true)]);
    const granted = health.pendingSharingRecovery(ME);
    expect(Object.keys(granted)).toContain(`${CLIENT}/body`);
    expect(healthMediaAllowed(MEDIA)).toBe(true);
    // These rows were read under the snapshot from before the withdrawal. They become tombstones
    // although the client shares again, because the history is to come from the new download.
    const late = health.filterRead(ME, 'body_photos', [theirs('1')], captured);
    expect(late).toMatchObject([{ deleted_at: expect.any(String) }]);

    // Acknowledging removes the entries with the values that were handed out; a key that isn't
    // pending does no harm.
    health.acknowledgeSharingRecovery(ME, { ...granted, [`${CLIENT}/nutrition`]: 1 });
    expect(health.pendingSharingRecovery(ME)).toEqual({});
  });

  it('hides the measurements that coaching rows repeat, as long as the client withholds them', () => {
    const row = { user_id: CLIENT, company_id: COMPANY };
    const [weighing, walking, lifted] = [uuid('1'), uuid('2'), uuid('3')];
    store.storeRows('habits', [
      { ...row, id: weighing, metric_key: 'body_weight' },
      { ...row, id: walking, metric_key: 'steps' },
    ]);
    store.storeRows('habit_completions', [
      {
        ...row,
        id: weighing,
        habit_id: weighing,
        value_number: 91.2,
        scheduled_date: '2026-08-03T00:00:00Z',
      },
      { ...row, id: walking, habit_id: walking, value_number: 9000 },
    ]);
    const linked_metric_keys = '["body_weight"]';
    const readings = { start_value: 95, current_value: 91.2, target_value: 85 };
    store.storeRows('client_goals', [{ ...row, id: weighing, linked_metric_keys, ...readings }]);
    // The effective load includes the body weight: 101.2 - 10 = 91.2. Showing both numbers would
    // give away what was weighed, so the load has to be hidden while the added 10 kg may stay.
    const set = { actual_weight_kg: 10, effective_load_kg: 101.2 };
    store.storeRows('workout_session_sets', [{ ...row, id: lifted, ...set }]);
    const shown = () => ({
      checkins: store.getRows('habit_completions').map(({ value_number }) => value_number),
      goal: store.getRowById('client_goals', weighing),
      set: store.getRowById('workout_session_sets', lifted),
    });

    const all = { checkins: [91.2, 9000], goal: readings, set };
    expect(shown()).toMatchObject(all);
    health.reconcileSharing(ME, COMPANY, [consent('body', true)]);
    // The step count and the target of 85 aren't measurements of the body and stay visible. No
    // removal is run in this test, so the values are only masked on reading.
    expect(shown()).toMatchObject({
      checkins: [null, 9000],
      goal: { current_value: null, target_value: 85, consent_state: 'consent_missing' },
      set: { actual_weight_kg: 10, effective_load_kg: null },
    });
    // What was weighed stays withheld after the habit has become another.
    store.storeRows('habits', [
      {
        ...row,
        id: pastRowId(weighing, '2026-08-03'),
        metric_key: 'body_weight',
        deleted_at: AFTER,
      },
      { ...row, id: weighing, metric_key: 'steps' },
    ]);
    expect(shown().checkins).toEqual([null, 9000]);
    // As the server sends it.
    const session = { ...row, id: lifted, exercises: [{ ...row, sets: [{ ...row, ...set }] }] };
    // Sets arrive nested in exercises within the session, so the rule has to reach down to them
    // and not just look at the top level.
    expect(health.admit('workout_sessions', session, ME)).toMatchObject({
      exercises: [{ sets: [{ actual_weight_kg: 10, effective_load_kg: null }] }],
    });
    health.reconcileSharing(ME, COMPANY, [consent('body', false)]);
    expect(shown()).toMatchObject(all);
  });

  // Each case gives the table, the row's id, the mirrored row if there is one, the logged values
  // and the columns to be hidden. For a goal the mirrored row decides: linked to body_weight its
  // readings are hidden, linked to steps they aren't. The logged title stays in either case.
  it.each<[string, string, MirrorRow | undefined, MirrorRow, string[]]>([
    [
      'profiles',
      CLIENT,
      undefined,
      { first_name: 'Ada', weight_kg: 81, hr_max: 190 },
      ['weight_kg'],
    ],
    ['profiles', CLIENT, undefined, { weight_kg: 81, deleted_at: AFTER }, ['weight_kg']],
    ['profiles', ME, undefined, { weight_kg: 81 }, []],
    ['tasks', uuid('1'), undefined, { title: 'Weigh', user_id: CLIENT }, []],
    [
      'client_goals',
      uuid('1'),
      { user_id: CLIENT, linked_metric_keys: '["body_weight"]' },
      { title: 'Lose 5 kg', start_value: 86, current_value: 81 },
      ['start_value', 'current_value'],
    ],
    [
      'client_goals',
      uuid('1'),
      { user_id: CLIENT, linked_metric_keys: '["steps"]' },
      { current_value: 9000 },
      [],
    ],
    // The entry itself is gone from the mirror, and the change doesn't tell whose it was.
    ['metric_entries', uuid('1'), undefined, { value_number: 81 }, ['value_number']],
  ])(
    'shows a logged change of %s without the withheld values, until they are shared again (case %#)',
    (table_name, id, current, values, hidden) => {
      if (current) store.storeRows(table_name, [{ id, company_id: COMPANY, ...current }]);
      // The old values are a JSON text and the new ones an object, so both forms are covered by
      // one entry.
      const entry = {
        id: uuid('9'),
        table_name,
        primary_key: JSON.stringify({ id }),
        changed_at: BEFORE,
        row_old: JSON.stringify(values),
        row_new: values,
      };
      store.storeRows('audit_log', [entry]);
      const shown = () => store.getRowById('audit_log', entry.id);

      reconcile([consent('body', true)]);
      // A hidden value is replaced by a marker and not dropped, so the log still shows which
      // columns changed.
      const left = Object.fromEntries(hidden.map((column) => [column, WITHHELD_VALUE]));
      for (const column of ['row_old', 'row_new']) {
        expect(jsonRecord(shown()?.[column])).toEqual({ ...values, ...left });
      }
      reconcile([consent('body', false)]);
      // The removal has run by now, yet the full values are back: log entries are masked on
      // reading and never rewritten. The texts come back parsed.
      expect(shown()).toEqual({ ...entry, primary_key: { id }, row_old: values });
    },
  );

  it('hides what a client withdrew at once, and removes it in steps, after a restart if need be', () => {
    // Enough rows that the removal needs several steps; the test relies on some being left after
    // two announcements.
    const ids = Array.from({ length: 200 }, (_, index) => `photo ${index}`);
    store.storeRows(
      'body_photos',
      ids.map((id) => ({ ...theirs('1'), id })),
    );
    store.setSyncCursor('body_photos', 'behind these rows');
    health.reconcileSharing(ME, COMPANY, [consent('body', true)]);
    expect(store.getRows('body_photos')).toEqual([]);
    expect(stored('body_photos')).toEqual(ids);
    // Hiding alone leaves the cursor. It has to go only once rows are really deleted, since a
    // later download would otherwise continue behind them and never fetch them again.
    expect(store.getSyncCursor('body_photos')).not.toBeNull();

    const steps = removal();
    while (announced.length < 2) steps.next();
    const left = stored('body_photos');
    expect(left.length).toBeGreaterThan(0);
    expect(left.length).toBeLessThan(ids.length);
    expect(store.getSyncCursor('body_photos')).toBeNull();

    // A download between two steps may set a new cursor while rows are still being removed, so the
    // resumed removal must clear it again.
    store.setSyncCursor('body_photos', 'of a download in between');
    // A second state over the same store has only what was saved there, as after a restart, and
    // still finds the unfinished removal.
    const restarted = new HealthErasureState(store, { changes: () => {}, unsentChanged: () => {} });
    expect([...restarted.removeWithheld(ME)]).toContain('body_photos');
    expect(stored('body_photos')).toEqual([]);
    expect(store.getSyncCursor('body_photos')).toBeNull();
  });

  it('removes nothing more once the client shares again between two steps', () => {
    const ids = Array.from({ length: 200 }, (_, index) => `photo ${index}`);
    store.storeRows(
      'body_photos',
      ids.map((id) => ({ ...theirs('1'), id })),
    );
    health.reconcileSharing(ME, COMPANY, [consent('body', true)]);
    const steps = removal();
    while (announced.length < 2) steps.next();
    const left = stored('body_photos');
    health.reconcileSharing(ME, COMPANY, [consent('body', false)]);
    // The generator begun under the withdrawal is continued after the grant. It must look at the
    // current consents at each step: it names no table and deletes no further row.
    expect([...steps].filter(Boolean)).toEqual([]);
    expect(stored('body_photos')).toEqual(left);

    reconcile([consent('body', true)]);
    expect(stored('body_photos')).toEqual([]);
  });

  it('shows what is shared again although the server had refused its daily values', () => {
    const scope = { actorId: ME, companyId: COMPANY };
    store.setAccountSource(() => scope);
    reconcile([consent('activity', true)]);
    const refusal = { as_of: AFTER, withheld: ['steps'], from: '', to: '', days: {} };
    const snapshot = { ...refusal, subject_timezone: 'UTC' };
    const revision = store.getAnalyticsScopeRevision();
    // A second obstacle beside the consent: the server's refusal of steps is stored on its own.
    // Were it left in place when activity is shared again, the entry would stay hidden.
    store.applyMetricDailyMirrorDenials(scope, CLIENT, snapshot, revision);
    const steps = { ...theirs('1'), metric_key: 'steps', source_type: 'manual' };
    store.storeRows('metric_entries', [steps]);
    expect(store.getRows('metric_entries')).toEqual([]);
    reconcile([consent('activity', false)]);
    expect(idsOf(store.getRows('metric_entries'))).toEqual([steps.id]);
  });

  it('can be limited to one client and some categories', () => {
    const other = uuid('e');
    const denied = [consent('body', true), consent('sleep', true), consent('body', true, other)];
    // Without a list all consents count, so both clients start out withheld.
    reconcile(denied);
    const granted = denied.map((row) => ({ ...row, revoked_at: null }));
    reconcile(granted, [`${CLIENT}/body`]);
    expect(Object.keys(health.pendingSharingRecovery(ME))).toEqual([`${CLIENT}/body`]);
    reconcile(granted, [`${CLIENT}/*`]);
    expect([...health.withheldScopes(ME).keys()]).toEqual([other]);
  });

  it('keeps withholding what a client withdrew when the consents left with the lost client', () => {
    reconcile([consent('body', true)]);
    // The list no longer mentions the first client. Absence isn't a grant, so that client stays
    // withheld; only the deleted consent row that follows ends it.
    reconcile([consent('body', false, uuid('e'))]);
    expect([...health.withheldScopes(ME).keys()]).toEqual([CLIENT]);
    reconcile([{ ...consent('body', true), deleted_at: AFTER }]);
    expect(health.withheldScopes(ME).size).toBe(0);
  });

  it('considers only the consents that were given to this company', () => {
    store.storeRows('body_photos', [theirs('1')]);
    // The revoked consent names another company, so it neither hides nor removes this company's
    // photo.
    expect(reconcile([consent('body', true, CLIENT, uuid('f'))])).toEqual([]);
    expect(stored('body_photos')).toEqual([uuid('1')]);
  });
});

// An error that is caught and only logged would otherwise pass unnoticed, so it fails the test it
// happened in.
afterEach(() => expect(log.lines('error')).toEqual([]));
