/*
 * Runs the key check, the setting aside of databases, the dialogs and the integrity check against
 * a temporary folder and scripted answers. The key check looks only at whether a file exists, so
 * plain text stands in for an encrypted database. Credential store, rename and message box are
 * passed in as functions, which lets each failure be produced without a real store or window.
 */
import { existsSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { MessageBox } from '@main/platform/desktop';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { beforeEach, describe, expect, it } from 'vitest';
import { SDK_DB_FILE_NAME } from '../store/layout';
import {
  CredentialStoreShuttingDownError,
  CredentialStoreUnavailableError,
} from './credential-store';
import {
  assertMayMintDatabaseKey,
  checkDatabaseKeyAccess,
  DatabaseKeyMissingError,
  integrityCheck,
  setAsideUnreadableDatabases,
} from './database-key';
import { askDatabaseKeyChoice } from './database-key-dialogs';

let folder: string;
/**
 * A function, because `folder` is assigned anew before each test and a constant would be computed
 * too early.
 */
const mirror = () => join(folder, SDK_DB_FILE_NAME);

beforeEach(() => {
  folder = temporaryFolder();
});

const createMirror = () => writeFileSync(mirror(), 'encrypted');

/**
 * With `pending` left empty, an existing database counts as one that a new key would lock out.
 */
const check = (key: string | null, pending: readonly string[] = []) =>
  checkDatabaseKeyAccess(folder, async () => key, { pendingAdopted: () => pending });

describe('the key check', () => {
  // The order matters: null is 'ok' while the folder is empty and 'missing' once the file exists.
  // A key answers 'ok' without a look at the files, and an empty string counts as no key.
  it('lets a new key be made only where it locks nothing out', async () => {
    expect(await check(null)).toBe('ok');
    createMirror();
    expect(await check('any')).toBe('ok');
    expect(await check(null)).toBe('missing');
    expect(await check('')).toBe('missing');
    expect(() => assertMayMintDatabaseKey(folder)).toThrow(DatabaseKeyMissingError);
    // An unproven copy is replaced anyway when it does not open.
    expect(await check(null, [SDK_DB_FILE_NAME])).toBe('ok');
  });

  // Only unavailability becomes an answer. The shutdown error says nothing about the key, so it
  // must come through as the same object, which `toBe` checks.
  it('distinguishes an unavailable store from a missing key', async () => {
    const failing = (error: Error) => checkDatabaseKeyAccess(folder, () => Promise.reject(error));
    expect(await failing(new CredentialStoreUnavailableError('s', 'a', 'locked'))).toBe('refused');
    const ending = new CredentialStoreShuttingDownError('s', 'a');
    await expect(failing(ending)).rejects.toBe(ending);
  });
});

// All three files must carry the same stamp, since SQLite's side files belong to their database.
// With nothing left under the old name, a null key is 'ok' again.
it('sets the database aside whole, so that the next start begins afresh', async () => {
  createMirror();
  for (const side of ['-wal', '-shm']) writeFileSync(mirror() + side, '');
  const { stamp, moved } = setAsideUnreadableDatabases(folder);
  expect(moved).toHaveLength(3);
  expect(readdirSync(folder).sort()).toEqual(
    ['', '-shm', '-wal'].map((side) => `${SDK_DB_FILE_NAME}${side}.unreadable-${stamp}`).sort(),
  );
  expect(await check(null)).toBe('ok');
});

// The side files are renamed first, so the throw comes at '-wal' with the database still in place.
// Were it moved first, a failure after it would let the key check overlook the remains.
it('still finds the database after a rename that failed half-way', () => {
  createMirror();
  writeFileSync(`${mirror()}-wal`, '');
  const rename = () => {
    throw new Error('in use');
  };
  expect(() => setAsideUnreadableDatabases(folder, { rename })).toThrow('in use');
  expect(existsSync(mirror())).toBe(true);
});

// The numbers are button indexes, one per dialog in order: [1, 0] asks for a reset and confirms
// it, [1, 1] asks and then cancels.
it.each([
  ['refused', [0], 'retry'],
  ['refused', [1], 'quit'],
  ['missing', [0], 'retry'],
  ['missing', [1, 0], 'reset'],
  ['missing', [1, 1], 'retry'],
  ['missing', [2], 'quit'],
  ['unreadable', [1, 0], 'reset'],
] as const)('%s, buttons %j: %s', async (access, presses, choice) => {
  const answers: number[] = [...presses];
  const shown: MessageBox[] = [];
  const press = async (box: MessageBox) => {
    shown.push(box);
    return answers.shift() ?? box.cancelIndex;
  };
  expect(await askDatabaseKeyChoice(access, 'Quorvandel', press)).toBe(choice);
  // A dialog too many would be answered with its cancel index and could go unnoticed, so the count
  // is compared as well.
  expect(shown).toHaveLength(presses.length);
  for (const [index, pressed] of presses.entries()) {
    expect(shown[index]?.buttons[pressed]).toBeDefined();
  }
});

// An empty result has to fail too: only a single row reading 'ok' passes.
it.each([
  [[{ integrity_check: 'ok' }], null],
  [[{ integrity_check: 'row 3 missing' }], 'integrity_check reported: row 3 missing'],
  [[], 'integrity_check reported: (no rows)'],
])('integrity check returning %j', (rows, failure) => {
  const run = () => integrityCheck({ pragma: () => rows });
  if (failure) expect(run).toThrow(failure);
  else run();
});
