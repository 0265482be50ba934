import { existsSync, mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop, type StandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { type CapturedLog, captureLog } from '@main/testing/captured-log';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openMirrorDatabase } from './mirror/open-mirror';
import { SdkStorageService } from './sdk-storage';
import { writeMarker } from './secrets/adopted-database';
import { DATABASE_KEY_ACCOUNT, KEYCHAIN_SERVICE_NAME } from './secrets/credential-store';
import { DatabaseKeyMissingError } from './secrets/database-key';

let folder: string;
let log: CapturedLog;
let standIn: StandInDesktop;
let uninstall: () => void;
const opened: SdkStorageService[] = [];

beforeEach(() => {
  folder = temporaryFolder();
  log = captureLog();
  standIn = createStandInDesktop();
  standIn.app.userData = folder;
  uninstall = installDesktop(standIn);
});

afterEach(() => {
  // Taking the items out with `splice(0)` also empties the shared list for the next test. Some
  // tests have closed their storage by then, so a second `close` has to be harmless.
  for (const storage of opened.splice(0)) storage.close();
  uninstall();
  log.release();
});

function newStorage(): SdkStorageService {
  // The opener runs at `initialize`, not here, so a test can also look at a storage that was never
  // opened.
  const storage = new SdkStorageService(() => openMirrorDatabase(folder));
  opened.push(storage);
  return storage;
}

async function openStorage(): Promise<SdkStorageService> {
  const storage = newStorage();
  await storage.initialize();
  return storage;
}

const storedKey = () => standIn.credentialStore.peek(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT);

describe('opening', () => {
  it('encrypts with a key of its own that the next start finds again', async () => {
    const first = await openStorage();
    first.storeRows('client_notes', [{ id: 'a', content: 'Geheimnis' }]);
    first.close();
    expect(readFileSync(join(folder, 'quorvandel.db')).includes('Geheimnis')).toBe(false);

    const second = await openStorage();
    expect(second.getRowById('client_notes', 'a')).toEqual({ id: 'a', content: 'Geheimnis' });
  });

  it('mints one key and opens one connection for callers that come together', async () => {
    const storage = newStorage();
    await Promise.all([storage.initialize(), storage.initialize(), storage.initialize()]);
    // A second mint would show up as a second write to the credential store.
    expect(standIn.credentialStore.calls.filter(({ call }) => call === 'write')).toHaveLength(1);
  });

  it('refuses to mint a key that would lock out an existing database', async () => {
    // The credential store starts empty, so the file alone has to tell that a key once existed.
    writeFileSync(join(folder, 'quorvandel.db'), 'encrypted with a lost key');
    await expect(openStorage()).rejects.toBeInstanceOf(DatabaseKeyMissingError);
    expect(storedKey()).toBeNull();
  });

  it('refuses a key that could leave its quotes', async () => {
    // The quote would end the literal that holds the key, and the rest would be read as SQL.
    standIn.credentialStore.put(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT, "a'; DROP");
    await expect(openStorage()).rejects.toThrow('Encryption key contains invalid characters');
  });

  it('does not blame an adopted database for an unusable key', async () => {
    // This first opening leaves a sound database behind; only afterwards are the marker and the
    // unusable key put in place. The file must outlive the failure, because the fault lies with
    // the key.
    (await openStorage()).close();
    writeMarker(folder, { migratedAt: '', pendingVerification: ['quorvandel.db'] });
    standIn.credentialStore.put(KEYCHAIN_SERVICE_NAME, DATABASE_KEY_ACCOUNT, 'a b');
    await expect(openStorage()).rejects.toThrow('Encryption key contains invalid characters');
    expect(existsSync(join(folder, 'quorvandel.db'))).toBe(true);
  });

  it('flushes every commit to the disk, after a restart too', async () => {
    (await openStorage()).close();
    // SQLite's number for `synchronous = FULL`. The setting belongs to a connection and isn't
    // stored in the file, so it is read from the second opening.
    const flushesAll = 2;
    const { connection } = await openStorage();
    expect(connection?.pragma('synchronous', { simple: true })).toBe(flushesAll);
  });

  it('can be tried again after the credential store has refused', async () => {
    const storage = newStorage();
    standIn.credentialStore.fail(['read', 'write']);
    // The failed opening must not be remembered, or the next `initialize` would get the same
    // rejection again.
    await expect(storage.initialize()).rejects.toThrow();
    standIn.credentialStore.recover();
    await storage.initialize();
    expect(storage.getStats()).toEqual({ tables: [] });
  });

  it('stays closed when it is closed while it waits for the key', async () => {
    const storage = newStorage();
    // Deliberately not awaited, so that `close` arrives while the opening is still under way.
    const opening = storage.initialize();
    storage.close();
    await expect(opening).rejects.toThrow();
    expect(storage.connection).toBeNull();
  });

  it('opens although the set of clients changes while it waits for the key', async () => {
    const storage = newStorage();
    const opening = storage.initialize();
    // This raises only the scope counter. An opening that took a changed scope for a close would
    // give up here.
    storage.moveAnalyticsScope();
    await opening;
    expect(storage.getRows('tasks')).toEqual([]);
  });

  it('returns empty results or throws while it is closed', () => {
    const storage = newStorage();
    // Closed behaviour comes in three kinds: lookups answer false, null or an empty map,
    // `setSyncCursor` and `maybePrune` do nothing, and whatever needs the open store throws, even
    // for an empty list of rows.
    expect(storage.hasTable('tasks')).toBe(false);
    expect(storage.getMirrorOwner()).toBeNull();
    expect(storage.getAnalyticsInputRevision('a')).toBeNull();
    expect(storage.getAllSyncCursors()).toEqual(new Map());
    storage.setSyncCursor('tasks', 'x');
    storage.maybePrune();
    expect(() => storage.getRows('tasks')).toThrow('Storage not initialized');
    expect(() => storage.storeRows('tasks', [])).toThrow('Storage not initialized');
    expect(() => storage.bindOwner('a')).toThrow('Storage not initialized');
  });

  it('writes metric entries after a restart although an index calls an own function', async () => {
    const first = await openStorage();
    first.storeRows('metric_entries', [{ id: 'a', measured_at: '2026-01-01T00:00:00Z' }]);
    // SQLite stores the index in the file but not the function it calls. Each connection must
    // register the function before it writes to the table, or the insert below would fail.
    first.connection?.exec(`CREATE INDEX idx_metric_sensor_policy ON metric_entries
      (qvd_daily_stamp(json_extract(data, '$.measured_at')))`);
    first.close();

    const second = await openStorage();
    second.storeRows('metric_entries', [{ id: 'b', measured_at: '2026-01-02T00:00:00Z' }]);
    expect(second.connection?.pragma('integrity_check', { simple: true })).toBe('ok');
  });
});

describe('the owner of the mirror', () => {
  it('keeps the mirror for the same user and wipes it for another', async () => {
    const storage = await openStorage();
    // The result tells whether somebody else's mirror was wiped, not whether an owner was set.
    // Here there was no owner before, so it is false although anna is now bound.
    expect(storage.bindOwner('anna')).toBe(false);
    storage.storeRows('tasks', [{ id: 'a' }]);
    expect(storage.bindOwner('anna')).toBe(false);
    // An empty user id returns before anything changes, so anna's rows stay.
    expect(storage.bindOwner('')).toBe(false);
    expect(storage.getRows('tasks')).toHaveLength(1);

    expect(storage.bindOwner('ben')).toBe(true);
    expect(storage.getRows('tasks')).toEqual([]);
    expect(storage.getMirrorOwner()).toBe('ben');
  });
});

describe('replacing the mirror', () => {
  async function filledStorage(): Promise<SdkStorageService> {
    const storage = await openStorage();
    storage.bindOwner('anna');
    // Large enough that the file size later tells a new file from one that still holds this row.
    storage.storeRows('tasks', [{ id: 'a', text: 'x'.repeat(5_000_000) }]);
    storage.storeRows('_pending_changes', [{ id: 'tasks', changes: '[{}]' }]);
    storage.storeRows('_legal_health_state', [{ id: 'anna', withdrawn: true }]);
    return storage;
  }

  function expectWiped(storage: SdkStorageService): void {
    expect(storage.getMirrorOwner()).toBeNull();
    expect(storage.getRows('tasks')).toEqual([]);
    // The queue table itself is gone; its one row now counts as work kept for anna.
    expect(storage.hasTable('_pending_changes')).toBe(false);
    expect(storage.getRows('_legal_health_state')).toEqual([{ id: 'anna', withdrawn: true }]);
    expect(storage.countKeptWorkFor('anna')).toBe(1);
  }

  it('starts a new file with only what must survive', async () => {
    const storage = await filledStorage();
    await storage.replaceAll({ keepOutboxFor: 'anna' });
    expectWiped(storage);
    expect(statSync(join(folder, 'quorvandel.db')).size).toBeLessThan(5_000_000);
    expect(log.lines('warn')).toEqual([]);
    storage.close();

    const next = await openStorage();
    expectWiped(next);
    expect(readdirSync(folder).filter((name) => name.includes('-next'))).toEqual([]);
    // The log has been captured since before the first opening, so one line covers the opening,
    // the replacement and the restart together.
    expect(log.lines('info').filter((line) => line.includes('Migration 001'))).toHaveLength(1);
  });

  it('empties the old file when something else has it open', async () => {
    const storage = await filledStorage();
    const other = await openMirrorDatabase(folder);
    // A first statement makes sure that the second connection really uses the file.
    other.db.pragma('user_version');
    await storage.replaceAll({ keepOutboxFor: 'anna' });
    expectWiped(storage);
    expect(log.lines('warn')).toHaveLength(1);
    await other.log?.close();
    other.db.close();
  });

  it('deletes the old file when a full disk lets it neither replace nor empty it', async () => {
    const storage = await filledStorage();
    // A folder under this name blocks the new file, and the trigger makes the emptying fail as
    // well. That leaves the last resort of `replaceAll`, which carries over what must survive in
    // memory.
    mkdirSync(join(folder, 'quorvandel.db-next'));
    storage.connection?.exec(`CREATE TRIGGER full BEFORE DELETE ON tasks BEGIN
      SELECT RAISE(FAIL, 'database or disk is full'); END`);
    await storage.replaceAll({ keepOutboxFor: 'anna' });
    expectWiped(storage);
    expect(statSync(join(folder, 'quorvandel.db')).size).toBeLessThan(5_000_000);
  });

  it('lets nobody open the old file meanwhile', async () => {
    const storage = await filledStorage();
    const replaced = storage.replaceAll();
    // Polls every millisecond, because the connection is null only briefly. `initialize` is then
    // called inside that gap and must end up with the new file.
    await vi.waitFor(() => expect(storage.connection).toBeNull(), { interval: 1 });
    await storage.initialize();
    expect(storage.getRows('tasks')).toEqual([]);
    await replaced;
  });
});

describe('revisions', () => {
  it('changes the scope with every change of viewer or rights', async () => {
    const storage = await openStorage();
    const moves = (change: () => void): boolean => {
      const before = storage.getAnalyticsScopeRevision();
      change();
      return storage.getAnalyticsScopeRevision() !== before;
    };
    expect(moves(() => storage.bindOwner('anna'))).toBe(true);
    // The same user returns before the counter is raised.
    expect(moves(() => storage.bindOwner('anna'))).toBe(false);
    expect(moves(() => storage.storeRows('tasks', [{ id: 'a' }]))).toBe(false);
    // Consent decides which rows a query may return, so storing its state moves the scope, unlike
    // the task above.
    expect(moves(() => storage.storeRows('_legal_health_state', [{ id: 'anna' }]))).toBe(true);
    expect(moves(() => storage.clearAll())).toBe(true);
    expect(moves(() => storage.close())).toBe(true);
  });

  it("bumps a client's inputs with that client's rows only", async () => {
    const storage = await openStorage();
    // Names those of the three revisions that differ after the change.
    const moved = (change: () => void): string[] => {
      const read = () => ({
        anna: storage.getAnalyticsInputRevision('anna'),
        ben: storage.getAnalyticsInputRevision('ben'),
        catalogue: storage.getAnalyticsCatalogRevision(),
      });
      const before = read();
      change();
      const after = read();
      return (['anna', 'ben', 'catalogue'] as const).filter((key) => before[key] !== after[key]);
    };
    const entry = { id: 'm', user_id: 'anna', metric_key: 'weight' };
    const session = { id: 's', user_id: 'ben' };
    const contract = { id: 'c', client_id: 'anna' };
    expect(moved(() => storage.storeRows('metric_entries', [entry]))).toEqual(['anna']);
    // Storing an identical row again moves nothing.
    expect(moved(() => storage.storeRows('metric_entries', [entry]))).toEqual([]);
    expect(moved(() => storage.storeRows('workout_sessions', [session]))).toEqual(['ben']);
    expect(moved(() => storage.storeRows('client_contracts', [contract]))).toEqual(['anna']);
    // The override names no client. It is traced to anna through contract `c`, which therefore has
    // to be stored first.
    expect(
      moved(() => storage.storeRows('day_overrides', [{ id: 'o', client_contract_id: 'c' }])),
    ).toEqual(['anna']);
    // The contract counts here as well: the plan's `user_id` is the coach, yet anna's inputs move.
    const plan = { id: 'p', user_id: 'coach', client_contract_id: 'c' };
    expect(moved(() => storage.storeRows('nutrition_plans', [plan]))).toEqual(['anna']);
    // The entry passes from anna to ben, so both the old and the new owner are outdated.
    expect(
      moved(() => storage.storeRows('metric_entries', [{ ...entry, user_id: 'ben' }])),
    ).toEqual(['anna', 'ben']);
    expect(moved(() => storage.storeRows('profiles', [{ id: 'anna' }]))).toEqual(['anna']);
    expect(moved(() => storage.storeRows('exercises', [{ id: 'e' }]))).toEqual(['catalogue']);
    expect(moved(() => storage.storeRows('tasks', [{ id: 't' }]))).toEqual([]);
    expect(
      moved(() => storage.storeRows('client_analytics', [{ id: 'x', user_id: 'anna' }])),
    ).toEqual([]);
    // Only ben, since `m` became his above.
    expect(moved(() => storage.deleteRows('metric_entries', ['m']))).toEqual(['ben']);
    // Clearing a table moves every client, although the only session was ben's; the catalogue
    // stays as it was.
    expect(moved(() => storage.clearTable('workout_sessions'))).toEqual(['anna', 'ben']);
  });

  it('counts a message for everybody in its conversation', async () => {
    const storage = await openStorage();
    const revision = (client: string) => storage.getAnalyticsInputRevision(client);
    const message = { id: 'm', conversation_id: 'c', sender_id: 'coach' };
    // The message names only its sender and conversation, so anna is found through these
    // participants.
    storage.storeRows('chat_conversation_participants', [
      { id: '1', conversation_id: 'c', user_id: 'anna' },
      { id: '2', conversation_id: 'c', user_id: 'coach' },
    ]);
    const before = [revision('anna'), revision('ben'), storage.getAnalyticsCatalogRevision()];
    storage.storeRows('chat_messages', [message]);
    expect(revision('anna')).not.toBe(before[0]);
    // `slice(1)` leaves out anna's old value: ben, who isn't in the conversation, and the
    // catalogue must not move.
    expect([revision('ben'), storage.getAnalyticsCatalogRevision()]).toEqual(before.slice(1));
  });
});
