/*
 * The entity channels are called through a test desktop, with a temporary user data folder and a
 * fetch that fails on each call, so the handlers work from local storage. Before each test the
 * storage is emptied, the account signs in again and sixty notes are put back. Handlers stay
 * registered from one test to the next, so a test that replaces one has to restore it.
 */
import { captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterAll, beforeAll, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { installDesktop } from '../../platform/current';
import { createStandInDesktop } from '../../platform/testing/stand-in-desktop';
import { sdkStorage } from '../persistence/sdk-storage';
import { mainSdkService } from '../sdk/main-sdk-service';
import { registerSdkEntityHandlers, SdkEntityIpcHandler } from './entity-handlers';
import { WriteTogetherIpcHandler } from './sync/write-together.handler';

const ACTOR = '11111111-1111-4111-8111-111111111111';
const COMPANY = '22222222-2222-4222-8222-222222222222';
/**
 * Pads the number to twelve digits, so id(7) ends in 000000000007 and keeps the shape of a UUID.
 */
const id = (n: number) => `33333333-3333-4333-8333-${String(n).padStart(12, '0')}`;
/**
 * The seeded notes use 0 to 59, so this one doesn't exist.
 */
const MISSING = id(999);

const desktop = createStandInDesktop();
const log = captureLog();
const folder = temporaryFolder();

const ask = (channel: string, ...args: unknown[]) => desktop.requests.invoke(channel, ...args);

const notes = (count: number) =>
  Array.from({ length: count }, (_, n) => ({
    id: id(n),
    company_id: COMPANY,
    user_id: ACTOR,
    content: `note ${n}`,
    created_at: '2026-01-01T00:00:00Z',
    updated_at: '2026-01-01T00:00:00Z',
  }));

const signIn = async () => {
  mainSdkService.setUserId(ACTOR);
  mainSdkService.setCompanyId(COMPANY);
  await mainSdkService.initialize({ authToken: 'token', userRoles: ['owner'] });
};

beforeAll(async () => {
  installDesktop(desktop);
  desktop.windows.add();
  desktop.app.userData = folder;
  vi.stubGlobal('fetch', async () => {
    // The same error that Node's fetch throws when a connection fails, so the code under test sees
    // itself as offline.
    throw new TypeError('fetch failed');
  });
  await signIn();
  registerSdkEntityHandlers();
});

beforeEach(async () => {
  sdkStorage.clearAll();
  // Needed each time, because a test may leave the service cleared, as the one about nobody being
  // signed in does.
  await signIn();
  // These count as rows from the server and not as local edits, so the outbox starts empty. Later
  // tests rely on that when they expect 0 pending writes.
  sdkStorage.storeServerRows('client_notes', notes(60));
});

afterAll(() => {
  mainSdkService.clear();
  sdkStorage.close();
  vi.unstubAllGlobals();
  log.release();
});

it('serves seven verbs of 102 entities, also when it registers again', () => {
  registerSdkEntityHandlers();
  // 102 * 7 = 714 channels. The second registration has to replace the first and must neither add
  // channels nor throw.
  expect(desktop.requests.channels).toHaveLength(102 * 7);
});

it('leaves custom verbs to their own handlers', async () => {
  const { requests } = desktop;
  requests.removeHandler('clientNotes:delete');
  requests.handle('clientNotes:delete', () => 'mine');
  // Naming delete as a custom verb makes the class leave that channel alone, so the handler set
  // just before survives.
  new SdkEntityIpcHandler('client_notes', 'clientNotes', ['delete']).registerHandlers();
  expect(await ask('clientNotes:delete', id(1))).toBe('mine');
  // Puts the generated delete handler back, which later tests call.
  new SdkEntityIpcHandler('client_notes', 'clientNotes').registerHandlers();
});

describe('pages', () => {
  // Of sixty notes, a missing limit and a limit of 0 both give the default page of 50. An offset
  // of 55 leaves 60 - 55 = 5 and one of 100 leaves none, while the total stays 60.
  it.each([
    ['getPage', undefined, 50],
    ['getPage', { limit: 0 }, 50],
    ['getPage', { offset: 55 }, 5],
    ['getPage', { offset: 100 }, 0],
    ['getPageAdvanced', undefined, 50],
    ['getPageAdvanced', { limit: 7, offset: 3 }, 7],
  ])('%s with %j', async (verb, params, count) => {
    expect(await ask(`clientNotes:${verb}`, params)).toMatchObject({
      success: true,
      data: { items: { length: count }, total: 60 },
    });
  });

  it('returns deleted rows only on request', async () => {
    await ask('clientNotes:delete', id(1));
    // A filter on deleted_at is itself the request for deleted rows. Without it the deleted note
    // is hidden, which leaves 60 - 1 = 59.
    const isDeleted = { field: 'deleted_at', type: 'date', op: 'isNotNull' };
    const filters = [isDeleted];
    expect(await ask('clientNotes:getPageAdvanced', {})).toMatchObject({ data: { total: 59 } });
    expect(await ask('clientNotes:getPageAdvanced', { filters })).toMatchObject({
      data: { total: 1, items: [{ id: id(1) }] },
    });
  });

  it('rejects malformed filters, since ignoring them would return too much', async () => {
    // This entry has column and value where a filter needs field, type and op.
    const filters = [{ column: 'user_id', value: ACTOR }];
    expect(await ask('clientNotes:getPageAdvanced', { filters })).toMatchObject({ success: false });
  });

  it.each(['getPage', 'getPageAdvanced'])('serves %s from memory when SQL fails', async (verb) => {
    const broken = () => {
      throw new Error('disk I/O error');
    };
    // Both queries are broken for both verbs, so neither can fall back on the other's SQL.
    const spies = [
      vi.spyOn(sdkStorage, 'getBasicPageSql').mockImplementation(broken),
      vi.spyOn(sdkStorage, 'getPageSql').mockImplementation(broken),
    ];
    const answer = await ask(`clientNotes:${verb}`, { search: 'note 5', limit: 3 });
    // Restored before the first expectation, so a failing one doesn't leave the storage broken for
    // later tests.
    for (const spy of spies) spy.mockRestore();
    // The search finds note 5 and note 50 to note 59, eleven in all, of which the limit lets three
    // through. The total counts the matches and not the page.
    expect(answer).toMatchObject({ success: true, data: { items: { length: 3 }, total: 11 } });
    expect(log.lines('warn').at(-1)).toContain(`[clientNotes:${verb}] SQL path failed`);
  });

  it('begins the audit trail with a fresh pull, and only its beginning', async () => {
    const pull = vi.spyOn(mainSdkService.getOfflineRepo('audit_log'), 'sync');
    // Replaces the pull itself, so only the number of calls is tested.
    pull.mockResolvedValue({ pushed: 0, pulled: 0, failed: 0 });
    await ask('auditLog:getPageAdvanced', { offset: 50 });
    expect(pull).not.toHaveBeenCalled();
    // No offset means the first page, the only place where a pull is due.
    await ask('auditLog:getPageAdvanced', { limit: 50 });
    expect(pull).toHaveBeenCalledTimes(1);
  });
});

describe('rows', () => {
  it('reads, writes and deletes through the repository', async () => {
    const created = await ask('clientNotes:create', { content: 'new', user_id: ACTOR });
    expect(created).toMatchObject({ success: true, data: { content: 'new' } });
    expect(await ask('clientNotes:update', id(1), { content: 'other' })).toMatchObject({
      data: { id: id(1), content: 'other' },
    });
    expect(await ask('clientNotes:get', id(1))).toMatchObject({ data: { content: 'other' } });
    expect(await ask('clientNotes:delete', id(1))).toEqual({ success: true, data: true });
    // Reading a row that doesn't exist is a success with null, not a failure.
    expect(await ask('clientNotes:get', MISSING)).toEqual({ success: true, data: null });
  });

  it('never overwrites another row', async () => {
    // The first argument picks the row. An id among the fields must neither rename that row nor
    // redirect the write to another.
    const updated = await ask('clientNotes:update', id(1), { id: id(2), content: 'moved' });
    expect(updated).toMatchObject({ data: { id: id(1), content: 'moved' } });
    expect(await ask('clientNotes:get', id(2))).toMatchObject({ data: { content: 'note 2' } });
  });

  it('reports what it did not find', async () => {
    expect(await ask('clientNotes:delete', MISSING)).toEqual({ success: true, data: false });
    expect(await ask('clientNotes:update', MISSING, { content: 'x' })).toEqual({
      success: false,
      error: 'Cannot update clientNotes: item not found',
    });
    // An object in place of the id is an invalid request with its own code, not a row that wasn't
    // found.
    expect(await ask('clientNotes:update', { id: MISSING }, 'x')).toMatchObject({
      code: 'VAL_INVALID_REQUEST',
    });
  });
});

it.each(['get', 'getPage', 'delete'])('refuses %s while nobody is signed in', async (verb) => {
  mainSdkService.clear();
  expect(await ask(`clientNotes:${verb}`, id(1))).toEqual({
    success: false,
    error: 'SDK not initialized',
  });
});

it('returns no data of an account that signed out meanwhile', async () => {
  const repo = mainSdkService.getOfflineRepo('workout_sessions');
  vi.spyOn(repo, 'getById').mockImplementation(async () => {
    // Signs in again in the middle of the read. Even the same account counts as a new session, so
    // the row read under the old one is held back.
    await signIn();
    return { id: id(1) };
  });
  expect(await ask('workoutSessions:get', id(1))).toEqual({
    success: false,
    error: 'Account session changed during this operation',
  });
});

describe('a write to a column that the catalogue lacks', () => {
  // One valid column and one unknown, which shows whether an edit is refused as a whole or only in
  // part.
  const edit = { content: 'edited', titel: 'misspelt' };
  // Reads the storage directly, past the handlers under test.
  const stored = () => sdkStorage.getRowById('client_notes', id(0))?.content;

  it.each([
    ['clientNotes:create', [edit]],
    ['clientNotes:update', [id(0), edit]],
  ])('fails %s during development, and stores nothing', async (channel, args) => {
    expect(await ask(channel, ...args)).toEqual({
      success: false,
      error: 'The catalogue has no column titel in client_notes',
    });
    // The valid content wasn't stored either, and nothing was queued for the server.
    expect([stored(), sdkStorage.getPendingOutboxCounts().size]).toEqual(['note 0', 0]);
  });

  it('keeps the rest of the edit in a packaged build', async () => {
    desktop.app.packaged = true;
    // Runs even if an expectation fails, so the flag can't leak into other tests.
    onTestFinished(() => {
      desktop.app.packaged = false;
    });
    expect(await ask('clientNotes:update', id(0), edit)).toMatchObject({ success: true });
    expect(stored()).toBe('edited');
  });
});

describe('several writes of one action', () => {
  const write = (operation: string, row: number, entity = 'clientNotes') => ({
    ...{ entity, operation, id: id(row) },
    fields: operation === 'delete' ? {} : { content: 'edited' },
  });
  // One write of each kind, so an undo has to remove a new row, restore an old text and bring back
  // a deleted row. Row 70 lies outside the seeded 0 to 59.
  const WHOLE = [write('create', 70), write('update', 1), write('delete', 2)];
  const stored = () => [70, 1, 2].map((row) => sdkStorage.getRowById('client_notes', id(row)));

  beforeAll(() => new WriteTogetherIpcHandler().registerHandlers());

  it('are all stored, and returned as they are', async () => {
    const edited = { content: 'edited', company_id: COMPANY };
    expect(await ask('sync:write', WHOLE)).toMatchObject({ data: [edited, edited, { id: id(2) }] });
    // The deleted row is gone from storage, although the answer still returned it.
    expect(stored()).toMatchObject([edited, edited, null]);
  });

  // The refused write comes last, after three that would succeed alone, so those have to be taken
  // back.
  it.each([
    ['a row that is gone', write('update', 999), { status: 404 }],
    ['what a page may not write', write('create', 71, 'chatMessages'), { status: 400 }],
  ])('are undone by %s', async (_, last, failure) => {
    expect(await ask('sync:write', [...WHOLE, last])).toMatchObject({ success: false, ...failure });
    expect(stored()).toMatchObject([null, { content: 'note 1' }, { content: 'note 2' }]);
    // Nothing may stay queued either, or the server would still receive writes that were undone
    // here.
    expect(sdkStorage.getPendingOutboxCounts().size).toBe(0);
  });
});
