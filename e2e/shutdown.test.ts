import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { connectToWindows } from './support/connect-to-windows';
import { button, expandPanel } from './support/controls';
import { shownWindow } from './support/running-application';
import { enterPassword } from './support/sign-in';
import { userMachine } from './support/user-machine';

const TEXT = 'Half a thought when the computer shuts down';

it.runIf(process.platform === 'linux')('saves what is typed when its session ends', async () => {
  const machine = await userMachine();
  onTestFinished(machine.release);
  const { env, server, userData } = machine;
  const start = () => {
    const started = spawn(process.execPath, ['out/main/index.js'], { env, stdio: 'ignore' });
    const ended = once(started, 'exit');
    const end = () => {
      started.kill();
      return ended;
    };
    onTestFinished(async () => void (await end()));
    return end;
  };

  const end = start();
  const hasBrowser = () => existsSync(join(userData, 'browser/DevToolsActivePort'));
  await expect.poll(hasBrowser, { timeout: 90_000 }).toBe(true);
  const { browser } = await connectToWindows(userData);
  await enterPassword(await shownWindow(browser, 'sign-in'), server.account('trainer'));
  const page = await shownWindow(browser, 'window');
  await page.getByRole('button', { name: 'Clients', exact: true }).click();
  await page.getByRole('main').getByText('Aylin Krämer').first().click();
  const notes = await expandPanel(page, 'notes');
  await button(notes, 'Add note').click();
  await notes.getByRole('textbox').fill(TEXT);
  await end();

  start();
  const saved = () => server.database.find('client_notes', ({ content }) => content === TEXT);
  await expect.poll(saved, { timeout: 90_000 }).toHaveLength(1);
});
