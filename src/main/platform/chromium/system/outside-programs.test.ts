/*
 * Puts a fake xdg-open in front of the PATH and checks what outsidePrograms hands to it and how
 * failures come back. The script writes its arguments to a file, which the tests read afterwards.
 */
import { chmodSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { temporaryFolder } from '@main/testing/temporary-folder';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { outsidePrograms } from './outside-programs';

describe.skipIf(process.platform !== 'linux')('opening things in other programs', () => {
  let folder: string;
  // Throws while no opener has run, which is how the refused addresses are shown to start nothing.
  const called = () => readFileSync(join(folder, 'called'), 'utf8');

  beforeEach(() => {
    folder = temporaryFolder();
    const program = join(folder, 'xdg-open');
    // Records each argument on its own line; fails for a missing file.
    writeFileSync(
      program,
      `#!/bin/sh\nprintf '%s\\n' "$@" > ${folder}/called\ncase "$1" in *missing*) exit 2;; esac\n`,
    );
    chmodSync(program, 0o755);
    vi.stubEnv('PATH', `${folder}:${process.env.PATH}`);
  });
  afterEach(() => {
    vi.unstubAllEnvs();
  });

  it('passes an address as one argument that no shell parses', async () => {
    await outsidePrograms.openAddress('https://example.org/?a=$(touch x)&b=`id`');
    // The space is encoded by URL.href. The rest arrives literally, where a shell would have run
    // both commands.
    expect(called()).toBe('https://example.org/?a=$(touch%20x)&b=`id`\n');
  });

  it.each(['file:///etc/passwd', 'javascript:alert(1)', '--help', 'ms-settings:privacy'])(
    'never opens %s',
    async (address) => {
      await expect(outsidePrograms.openAddress(address)).rejects.toThrow();
      expect(called).toThrow();
    },
  );

  it('reports why a file was not opened', async () => {
    expect(await outsidePrograms.openFile('/tmp/here.pdf')).toBeNull();
    expect(await outsidePrograms.openFile('/tmp/missing.pdf')).toContain('status 2');
    // This fails before anything is spawned, yet inside failureOf, so it comes back as text and
    // not as a rejection.
    expect(await outsidePrograms.openFile('--version')).toContain('Not an absolute path');
  });
});
