/*
 * Runs the built application as a real process, types a note without saving it, ends the processes
 * with signals and starts again on the same user data. What is ended decides the outcome: if just
 * the application's process gets the signal, the note ends up on the server; if its whole process
 * group does, the next start offers the text and sends nothing by itself. Both tests begin with
 * the same helper, which hands back the page, the ways to end it and a second start.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { dataOf } from './support/bridge-calls';
import { connectToWindows } from './support/connect-to-windows';
import { button, expandPanel } from './support/controls';
import { shownWindow } from './support/running-application';
import { enterPassword } from './support/sign-in';
import { userMachine } from './support/user-machine';

const TEXT = 'Half a thought when the computer shuts down';

async function typeNote() {
  const machine = await userMachine();
  // These hooks run in reverse order, so processes that are started later end before the machine's
  // folder and server are released.
  onTestFinished(machine.release);
  const { env, server, userData } = machine;
  // Listens before it kills, so the exit can't be missed. A process that has already gone would
  // never emit it again, hence the check of both codes: a process ended by a signal has a
  // signalCode and no exitCode.
  const end = async (application: ChildProcess, kill: () => unknown) => {
    const ended = once(application, 'exit');
    if (application.exitCode === null && application.signalCode === null && kill()) await ended;
  };
  const port = join(userData, 'browser/DevToolsActivePort');
  async function start() {
    // A file left by the previous start would let the wait below pass at once, with a port that is
    // no longer served.
    rmSync(port, { force: true });
    // Detached makes the process the leader of its own group, which endAllProcesses relies on.
    const application = spawn(process.execPath, ['out/main/index.js'], {
      env,
      stdio: 'ignore',
      detached: true,
    });
    onTestFinished(() => end(application, () => application.kill()));
    // The file can exist before its content does, so an empty one doesn't count.
    const isWritten = () => existsSync(port) && readFileSync(port, 'utf8') !== '';
    await expect.poll(isWritten, { timeout: 90_000 }).toBe(true);
    const { browser } = await connectToWindows(userData);
    return { application, browser };
  }

  const { application, browser } = await start();
  await enterPassword(await shownWindow(browser, 'sign-in'), server.account('trainer'));
  const page = await shownWindow(browser, 'window');
  await page.getByRole('button', { name: 'Clients', exact: true }).click();
  await page.getByRole('main').getByText('Aylin Krämer').first().click();
  const notes = await expandPanel(page, 'notes');
  await button(notes, 'Add note').click();
  await notes.getByRole('textbox').fill(TEXT);
  // Looks afresh at each call, so that callers can poll it.
  const saved = () => server.database.find('client_notes', ({ content }) => content === TEXT);
  return {
    page,
    saved,
    start,
    endApplication: () => end(application, () => application.kill()),
    // A negative id addresses the process group instead of the single process.
    endAllProcesses: () => end(application, () => process.kill(-Number(application.pid))),
  };
}

it.runIf(process.platform === 'linux')('saves what is typed when its session ends', async () => {
  const { endApplication, start, saved } = await typeNote();
  await endApplication();
  const { browser } = await start();
  // Polled after the second start, as the note may be sent by then or only now; one row means that
  // it wasn't sent both times.
  await expect.poll(saved, { timeout: 90_000 }).toHaveLength(1);
  const page = await shownWindow(browser, 'window');
  await page.getByRole('main').getByText('Aylin Krämer').first().waitFor();
  expect(await page.getByRole('status').getByText(TEXT).count()).toBe(0);
});

it.runIf(process.platform === 'linux')(
  'offers what was typed when a shutdown ends the browser as well',
  async () => {
    const { endAllProcesses, page, start, saved } = await typeNote();
    const kept = async () => JSON.stringify(await dataOf(page, 'getPageItems'));
    // The draft has to be kept on disk or in the application before everything is killed; killed
    // earlier, there would be nothing to offer.
    await expect.poll(kept).toContain(TEXT);
    await endAllProcesses();
    const { browser } = await start();
    const next = await shownWindow(browser, 'window');
    const offer = next.getByRole('status').filter({ hasText: 'Your last session ended' });
    await offer.getByText(TEXT).waitFor();
    await button(offer, 'Close').click();
    await offer.waitFor({ state: 'detached' });
    // Closing the offer must not save the note.
    expect(saved()).toHaveLength(0);
  },
);
