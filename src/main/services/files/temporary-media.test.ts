import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { copyFile } from 'node:fs/promises';
import { join } from 'node:path';
import { installDesktop } from '@main/platform/current';
import { createStandInDesktop } from '@main/platform/testing/stand-in-desktop';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it, onTestFinished, vi } from 'vitest';
import { openCachedMedia } from './temporary-media';

vi.mock('node:fs/promises', async (load) => {
  const files = await load<typeof import('node:fs/promises')>();
  return { ...files, copyFile: vi.fn(files.copyFile) };
});

it('opens a whole file while a second press on it is still copying', async () => {
  const desktop = createStandInDesktop();
  desktop.app.userData = desktop.app.paths.temporary = temporaryFolder();
  onTestFinished(installDesktop(desktop));
  const cache = join(desktop.app.userData, 'file-cache');
  mkdirSync(cache);
  writeFileSync(join(cache, 'ab12'), 'plan');
  const seen: string[] = [];
  vi.spyOn(desktop.outside, 'openFile').mockImplementation(async (path) => {
    seen.push(readFileSync(path, 'utf8'));
    return null;
  });
  const open = () => openCachedMedia('media-cache://ab12', 'text/plain');

  const { copyFile: copy } =
    await vi.importActual<typeof import('node:fs/promises')>('node:fs/promises');
  let second: Promise<void> | undefined;
  vi.mocked(copyFile)
    .mockImplementationOnce(async (...files) => {
      await copy(...files);
      second = open();
      await vi.waitFor(() => expect(copyFile).toHaveBeenCalledTimes(2));
    })
    .mockImplementationOnce(async (...files) => {
      await vi.waitFor(() => expect(seen).toHaveLength(1));
      await copy(...files);
    });
  await open();
  await second;
  expect(seen).toEqual(['plan', 'plan']);
});
