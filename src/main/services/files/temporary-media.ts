/** Media in the system's temporary folder. They are private to the user and go at sign-out. */
import { randomUUID } from 'node:crypto';
import { existsSync, renameSync, rmSync } from 'node:fs';
import { chmod, copyFile, lstat, mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { asRecord } from '@shared/core/guards';
import { desktop } from '../../platform/current';
import { appDataRoot, rememberIssuedPaths } from './issued-paths';

const OFFICE = 'application/vnd.openxmlformats-officedocument';

/** A fixed list, since the extension decides which program the system starts. */
const EXTENSION_TO_OPEN: ReadonlyMap<unknown, string> = new Map([
  ['application/pdf', 'pdf'],
  ['application/msword', 'doc'],
  [`${OFFICE}.wordprocessingml.document`, 'docx'],
  ['application/vnd.ms-excel', 'xls'],
  [`${OFFICE}.spreadsheetml.sheet`, 'xlsx'],
  ['application/vnd.ms-powerpoint', 'ppt'],
  [`${OFFICE}.presentationml.presentation`, 'pptx'],
  ['text/plain', 'txt'],
  ['text/csv', 'csv'],
  ['application/zip', 'zip'],
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/gif', 'gif'],
  ['image/webp', 'webp'],
  ['video/mp4', 'mp4'],
  ['video/quicktime', 'mov'],
  ['video/webm', 'webm'],
  ['audio/mpeg', 'mp3'],
  ['audio/webm', 'webm'],
  ['audio/ogg', 'ogg'],
]);

const recordings = new Set<string>();

const openFolder = () => join(desktop().app.paths.temporary, `${BRAND_CONFIG.flavorId}-open`);

const alphanumeric = (text: string) => text.replace(/[^A-Za-z0-9]/g, '');

/** Created exclusively: a name that is taken, by a link too, is never written through. */
async function saveRecording(
  bytes: Uint8Array,
  prefix: string,
  extension: string,
): Promise<string> {
  for (let time = Date.now(); ; time += 1) {
    const path = join(desktop().app.paths.temporary, `${prefix}_${time}.${extension}`);
    try {
      await writeFile(path, bytes, { flag: 'wx', mode: 0o600 });
    } catch (error) {
      if (asRecord(error).code === 'EEXIST') continue;
      throw error;
    }
    recordings.add(path);
    rememberIssuedPaths([path]);
    return path;
  }
}

/** The extension decides how the upload is typed. */
export const saveTempAudioFile = (bytes: Uint8Array, extension = ''): Promise<string> =>
  saveRecording(bytes, 'voice', alphanumeric(extension) || 'weba');

export const saveTempMediaFile = (
  bytes: Uint8Array,
  extension = '',
  prefix = '',
): Promise<string> =>
  saveRecording(
    bytes,
    prefix.replace(/[^\w-]/g, '').slice(0, 32) || 'media',
    alphanumeric(extension).slice(0, 8) || 'mp4',
  );

async function privateOpenFolder(): Promise<string> {
  const folder = openFolder();
  await mkdir(folder, { recursive: true, mode: 0o700 });
  // Its name is predictable, so another user may have put a link or their own folder there.
  if (!(await lstat(folder)).isDirectory()) throw new Error('The temporary folder is not private');
  await chmod(folder, 0o700);
  return folder;
}

/** Opens a copy, because cached files have no extension for the system to go by. */
export async function openCachedMedia(address: string, mimeType?: string): Promise<void> {
  const key = new URL(address).host;
  if (!/^[0-9a-f]+$/i.test(key)) throw new Error('Invalid cache key');
  const cached = join(appDataRoot(), key);
  if (!existsSync(cached)) throw new Error('File not found in cache');
  const copy = join(
    await privateOpenFolder(),
    `${key}.${EXTENSION_TO_OPEN.get(mimeType) ?? 'bin'}`,
  );
  // Another press may be about to open the same file: it is only ever replaced by a whole one.
  const fresh = `${copy}.${randomUUID()}`;
  await copyFile(cached, fresh);
  // The copy goes at sign-out: what is written in it has to be saved somewhere else.
  await chmod(fresh, 0o400);
  // Windows may refuse to replace a read-only file. Elsewhere, no program ever misses it.
  if (process.platform === 'win32') rmSync(copy, { force: true });
  renameSync(fresh, copy);
  const failure = await desktop().outside.openFile(copy);
  if (failure) throw new Error(failure);
}

/** Also needed on quitting: the next run can't tell which files in that folder were ours. */
export function removeRecordings(): void {
  for (const path of recordings) rmSync(path, { force: true });
  recordings.clear();
}

export async function removeTemporaryMedia(): Promise<void> {
  removeRecordings();
  await rm(openFolder(), { recursive: true, force: true });
}
