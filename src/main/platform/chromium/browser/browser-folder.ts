import {
  existsSync,
  lstatSync,
  mkdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { asRecord, isRecord, parseJson, type UnknownRecord } from '@shared/core/guards';
import { preferences } from './browser-switches';

/** Sets the browser's folder up before each start, including one from an older release. */
export function prepareFolder(folder: string): void {
  const profile = join(folder, 'Default');
  mkdirSync(profile, { recursive: true, mode: 0o700 });
  writePreferences(join(profile, 'Preferences'));
  blockSessionFiles(profile);
  blockIconDatabase(profile);
  removeStaleMark(folder);
  rmSync(crashFolder(folder), { recursive: true, force: true });
}

/** Of a page that crashes the browser writes parts of its memory, whatever its settings say. */
export const crashFolder = (folder: string): string => join(folder, 'Crashes');

function merged(base: unknown, changes: UnknownRecord): UnknownRecord {
  const result = { ...asRecord(base) };
  for (const [name, value] of Object.entries(changes))
    result[name] = isRecord(value) ? merged(result[name], value) : value;
  return result;
}

function writePreferences(file: string): void {
  const stored = existsSync(file) ? parseJson(readFileSync(file, 'utf8')) : null;
  writeFileSync(file, JSON.stringify(merged(stored, preferences)));
}

/** What stands already is left: a browser that is still ending would put its own into the gap. */
const isFolder = (path: string): boolean =>
  statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;

/**
 * The browser saves the content of every text field for its session restore, and has no setting
 * against that. It gives up when a file is in the place of its folder.
 */
function blockSessionFiles(profile: string): void {
  for (const name of ['Sessions', 'Sessions_Encrypted']) {
    const file = join(profile, name);
    if (isFolder(file)) rmSync(file, { recursive: true });
    writeFileSync(file, '');
  }
}

/**
 * Beside each icon the browser saves the address of its page, and that of a popped-out tab names a
 * client. There is no setting against it; with a folder in the place of its database it gives up.
 */
function blockIconDatabase(profile: string): void {
  const database = join(profile, 'Favicons');
  if (isFolder(database)) return;
  for (const file of [database, `${database}-journal`]) rmSync(file, { force: true });
  mkdirSync(database);
}

/** Whether a browser runs in this folder. On Windows its mark has another name. */
export const isHeld = (folder: string): boolean =>
  ['SingletonLock', 'lockfile'].some((name) =>
    lstatSync(join(folder, name), { throwIfNoEntry: false }),
  );

/**
 * The browser marks its folder with the names of the machine and of its process. After a crash the
 * mark stays, and the next browser would ask the user about one from before the machine got
 * another name. Only this application uses the folder.
 */
function removeStaleMark(folder: string): void {
  const mark = join(folder, 'SingletonLock');
  try {
    const [, host, pid] = /^(.*)-(\d+)$/.exec(readlinkSync(mark)) ?? [];
    if (host !== hostname() || !isRunning(Number(pid))) rmSync(mark);
  } catch {
    // No mark, as on every start but those after a crash.
  }
}

function isRunning(pid: number): boolean {
  try {
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}

const erasureMark = (folder: string) => `${folder}.erase`;

/**
 * What the browser deletes stays readable in its logs and databases, so only removing the folder
 * gets rid of it. That has to wait for the browser's end; the mark survives a kill.
 */
export const scheduleErasure = (folder: string): void => writeFileSync(erasureMark(folder), '');

export const isErasureDue = (folder: string): boolean => existsSync(erasureMark(folder));

export function eraseFolder(folder: string): void {
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
  rmSync(erasureMark(folder), { force: true });
}
