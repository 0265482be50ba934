/*
 * Runs saveFile on real files: first with a stream that fails midway, then through a symbolic link
 * to the same file.
 */
import { readdirSync, readFileSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it } from 'vitest';
import { saveFile } from './save-file';

it('replaces a file only by a whole one, where a link leads, and keeps who may read it', async () => {
  const folder = temporaryFolder();
  const [path, link] = [join(folder, 'goals.csv'), join(folder, 'link')];
  writeFileSync(path, 'old', { mode: 0o660 });
  // Read back, since the umask may have removed bits from 0o660.
  const { mode } = statSync(path);
  symlinkSync(path, link);

  async function* breakingOff() {
    yield 'ne';
    throw new Error('No space left on device');
  }
  await expect(saveFile(path, Readable.from(breakingOff()))).rejects.toThrow('No space left');
  // The exact listing also proves that the unfinished file is gone.
  expect([readdirSync(folder), readFileSync(path, 'utf8')]).toEqual([['goals.csv', 'link'], 'old']);

  await saveFile(link, 'new');
  // Reading by path shows that the link's target was replaced, not the link.
  expect([readdirSync(folder), readFileSync(path, 'utf8')]).toEqual([['goals.csv', 'link'], 'new']);
  expect(statSync(path).mode).toBe(mode);
});
