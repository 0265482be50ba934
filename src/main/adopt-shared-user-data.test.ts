import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { beforeEach, expect, it, vi } from 'vitest';
import { migrateLegacyUserData } from './adopt-shared-user-data';
import {
  forgetAdoptedDatabase,
  MIGRATION_MARKER,
  openAdoptedDatabase,
  pendingAdoptedDatabases,
  readMarker,
} from './services/persistence/secrets/adopted-database';
import { STORE_FILE } from './services/persistence/secrets/fallback-store';
import { SDK_DB_FILE_NAME } from './services/persistence/store/layout';
import { captureLog } from './testing/captured-log';

captureLog();

vi.mock('node:fs', async (load) => {
  const files = await load<typeof import('node:fs')>();
  return { ...files, renameSync: vi.fn(files.renameSync) };
});

let root: string;
const shared = () => join(root, 'shared');
const own = () => join(root, 'own');
const put = (folder: string, name: string, text: string) => writeFileSync(join(folder, name), text);
const read = (folder: string, name: string) => readFileSync(join(folder, name), 'utf8');

beforeEach(() => {
  root = temporaryFolder();
  for (const folder of [shared(), own()]) mkdirSync(folder);
  put(shared(), SDK_DB_FILE_NAME, 'shared database');
  put(shared(), `${SDK_DB_FILE_NAME}-wal`, 'shared log');
});
it('adopts the shared folder once and leaves it as it was', () => {
  put(own(), 'quorvandel.db.adopting', 'half a copy');
  migrateLegacyUserData(shared(), own());
  expect(read(own(), SDK_DB_FILE_NAME)).toBe('shared database');
  expect(read(own(), `${SDK_DB_FILE_NAME}-wal`)).toBe('shared log');
  expect(existsSync(join(own(), 'quorvandel.db.adopting'))).toBe(false);
  expect(pendingAdoptedDatabases(own())).toEqual([SDK_DB_FILE_NAME]);
  expect(readdirSync(shared())).toHaveLength(2);

  const marker = read(own(), MIGRATION_MARKER);
  rmSync(join(own(), SDK_DB_FILE_NAME));
  migrateLegacyUserData(shared(), own());
  expect(existsSync(join(own(), SDK_DB_FILE_NAME))).toBe(false);
  expect(read(own(), MIGRATION_MARKER)).toBe(marker);
});

it('puts no foreign log beside a database of its own', () => {
  put(own(), SDK_DB_FILE_NAME, 'own database');
  migrateLegacyUserData(shared(), own());
  expect(read(own(), SDK_DB_FILE_NAME)).toBe('own database');
  expect(existsSync(join(own(), `${SDK_DB_FILE_NAME}-wal`))).toBe(false);
  expect(pendingAdoptedDatabases(own())).toEqual([]);
});

it('leaves nothing of a database that could not be copied whole, and starts without it', () => {
  put(shared(), 'window-state.json', '{}');
  put(shared(), STORE_FILE, 'secrets');
  const rename = vi.mocked(renameSync);
  const move = rename.getMockImplementation() ?? (() => {});
  // The secrets and the database's log arrive, the database itself does not.
  rename.mockImplementationOnce(move).mockImplementationOnce(move);
  rename.mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  migrateLegacyUserData(shared(), own());
  expect(readdirSync(own()).sort()).toEqual([STORE_FILE, MIGRATION_MARKER].sort());
  expect(pendingAdoptedDatabases(own())).toEqual([]);
});

it.each([
  ['2024-03-01T10:00:00Z', '2024-03-01T10:00:00Z', []],
  ['{"migratedAt":"then","pendingVerification":["a",3,"a","b"]}', 'then', ['a', 'a', 'b']],
])('reads the marker %s', (text, migratedAt, pendingVerification) => {
  put(own(), MIGRATION_MARKER, text);
  expect(readMarker(own())).toEqual({ migratedAt, pendingVerification });
  forgetAdoptedDatabase(own(), 'a');
  expect(pendingAdoptedDatabases(own())).toEqual(
    pendingVerification.filter((name) => name !== 'a'),
  );
});

it.each([
  ['opens', () => {}, 'shared database'],
  [
    'does not verify',
    () => {
      throw new Error('malformed');
    },
    null,
  ],
])('an adopted copy that %s', (_, verify, content) => {
  migrateLegacyUserData(shared(), own());
  const close = vi.fn();
  const open = () =>
    existsSync(join(own(), SDK_DB_FILE_NAME)) ? read(own(), SDK_DB_FILE_NAME) : null;
  const steps = { userDataDir: own(), dbFileName: SDK_DB_FILE_NAME, open, verify, close };
  expect(openAdoptedDatabase<string | null>(steps)).toBe(content);
  expect(close).toHaveBeenCalledTimes(content ? 0 : 1);
  expect(pendingAdoptedDatabases(own())).toEqual([]);
  expect(existsSync(join(own(), `${SDK_DB_FILE_NAME}-wal`))).toBe(content !== null);
  expect(read(shared(), SDK_DB_FILE_NAME)).toBe('shared database');
});
