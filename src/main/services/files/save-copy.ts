import { constants } from 'node:fs';
import { copyFile, mkdir } from 'node:fs/promises';
import { join, parse } from 'node:path';
import { asRecord } from '@shared/core/guards';

/** Copies a file without ever replacing another: a taken name gets " (2)", " (3)" and so on. */
export async function saveCopy(source: string, wanted: string): Promise<string> {
  const { dir, name, ext } = parse(wanted);
  await mkdir(dir, { recursive: true });
  for (let number = 1; ; number += 1) {
    const target = number === 1 ? wanted : join(dir, `${name} (${number})${ext}`);
    try {
      await copyFile(source, target, constants.COPYFILE_EXCL);
      return target;
    } catch (error) {
      if (asRecord(error).code !== 'EEXIST') throw error;
    }
  }
}
