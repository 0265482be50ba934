/*
 * Packages the application for Linux, unpacks the archive into the home of a separate user machine
 * and uses it from there as an installed program. The files and imports are checked first, then
 * the application is started, signed in through a link and shown a newer release. That release is
 * announced on the test server before the launch, and error output is collected from the start
 * because the last checks read it.
 */
import { execFile } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { promisify } from 'node:util';
import { expect, it, onTestFinished } from 'vitest';
import { packageApplication } from '../scripts/packaging/package-application';
import { externalImports } from '../scripts/packaging/runtime-packages';
import { connectToWindows } from './support/connect-to-windows';
import { shownWindow } from './support/running-application';
import { userMachine } from './support/user-machine';

it.runIf(process.platform === 'linux')(
  'runs from its archive without Node.js, signs in by a link and offers the next version',
  async () => {
    const machine = await userMachine();
    onTestFinished(machine.release);
    const { home, env, server, userData } = machine;
    // Rejects when the program ends with an error, so each call is also a check that the command
    // worked.
    const run = async (program: string, ...args: string[]) =>
      (await promisify(execFile)(program, args, { env, cwd: home })).stdout;

    const { archive } = await packageApplication({
      root: resolve('.'),
      flavorId: 'quorvandel',
      version: '1.0.0',
      feed: join(home, 'feed'),
      compression: 0,
    });
    await run('tar', '-xzf', archive);
    const root = join(home, 'quorvandel/versions/1.0.0');
    const files = readdirSync(root, { recursive: true, encoding: 'utf8' });
    // "a.js.map" and "x.test.js" would be caught, while "bridge.cjs" passes, since ".c" counts
    // only at the very end of a name.
    expect(files.filter((file) => /^out\/demo|\.(map|tsx?|c|test\.js)$/.test(file))).toEqual([]);
    expect(files).toContain('resources/mcp/bridge.cjs');
    // Some packages load only on first use, long after this test has ended.
    const imports = externalImports(join(root, 'out/main')).map((name) => `import '${name}';`);
    // The file lies in the unpacked root so that Node.js resolves the bare names from there. One
    // package that cannot be resolved fails the whole run.
    writeFileSync(join(root, 'imports.js'), imports.join('\n'));
    await run(join(root, 'node'), join(root, 'imports.js'));

    server.releases.manifests.set('latest-linux.yml', { version: '2.0.0', path: 'two.tar.gz' });
    const application = machine.launch();
    let errors = '';
    application.stderr.on('data', (text) => {
      errors += text;
    });
    await expect.poll(() => existsSync(join(userData, 'registration.json'))).toBe(true);
    const ownWindows = () => run('xdotool', 'search', '--onlyvisible', '--class', '^quorvandel$');
    await expect.poll(ownWindows, { timeout: 90_000 }).toMatch(/\d/);
    const { browser } = await connectToWindows(userData);
    await shownWindow(browser, 'sign-in');

    const { email } = server.account('trainer');
    server.codes.send(email);
    // `URLSearchParams` escapes the address, turning "@" into "%40", so that it survives as part
    // of the link.
    const link = new URLSearchParams({ email, code: server.codes.sentTo(email) ?? '' });
    await run('xdg-open', `quorvandel://auth/callback?${link}`);
    const page = await shownWindow(browser, 'window');
    const notice = page.getByRole('dialog').filter({ hasText: 'Version 2.0.0' });
    await notice.getByRole('button', { name: /Download|Herunterladen/ }).waitFor();

    // The watchdog is a program of its own, which no import names.
    const journal = () => readFileSync(join(userData, 'performance/journal.jsonl'), 'utf8');
    await expect.poll(journal).toContain('"type":"start"');

    // No debugger may open, and the application goes on.
    application.kill('SIGUSR1');
    await wait(1000);
    expect(errors).not.toMatch(/debugger|inspector/i);
    // Both values are null while the process runs. An exit sets the first and a fatal signal the
    // second, so either ending is noticed.
    expect(application.exitCode ?? application.signalCode).toBeNull();
  },
  // About ten seconds on an idle machine; a limit that only a hang reaches.
  300_000,
);
