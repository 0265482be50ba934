/*
 * Checks that starting fails, instead of waiting, when each program tried ends at once and leaves
 * a lock behind.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { hostname } from 'node:os';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { expect, it } from 'vitest';
import { BrowserProcess } from './browser-process';

it.skipIf(process.platform === 'win32')(
  'does not wait for a browser that has ended, whatever mark it left in the folder',
  async () => {
    const folder = temporaryFolder();
    const program = join(folder, 'program');
    // $$ is the shell's own process number, so the mark names this machine and a process that ends
    // right after making it.
    const script = `echo start >> '${folder}/starts'; ln -s ${hostname()}-$$ '${folder}/SingletonLock'`;
    writeFileSync(program, `#!/bin/sh\n${script}\n`, { mode: 0o755 });
    const programs = [program, program];
    await expect(BrowserProcess.start({ programs, folder, automation: false })).rejects.toThrow(
      'No browser starts here',
    );
    expect(readFileSync(join(folder, 'starts'), 'utf8')).toBe('start\nstart\n');
  },
);
