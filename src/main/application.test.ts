import { existsSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { LEGACY_USER_DATA_DIR_NAME } from './adopt-shared-user-data';
import { createStandInDesktop } from './platform/testing/stand-in-desktop';
import { StandInWindow } from './platform/testing/stand-in-windows';
import { type RunningMain, runMain } from './testing/running-main';

let app: RunningMain;

beforeAll(async () => {
  app = await runMain();
});
// Reads `app` only when it runs, so it releases the application that the last test has put there.
afterAll(() => app.release());

describe('the application, from start to sign-out', () => {
  it("opens the sign-in window without a session and refuses anyone who isn't staff", async () => {
    (await app.shown('sign-in')).destroy();
    // Started again by whoever has closed it by mistake.
    app.desktop.app.launchAgain();
    await app.shown('sign-in');
    const client = app.server.account('client');
    // A refusal is an ordinary reply with a code and a status, not a rejected request, and it
    // leaves the sign-in window open.
    expect(await app.ask('login', client.email, client.password)).toMatchObject({
      success: false,
      code: 'DESKTOP_STAFF_ONLY',
      status: 403,
    });
    await app.shown('sign-in');
  });

  it('signs a trainer in, fills the mirror and receives changes made elsewhere', async () => {
    const trainer = app.server.account('trainer');
    expect(await app.ask('login', trainer.email, trainer.password)).toMatchObject({
      success: true,
    });
    const main = await app.shown('window');
    // Exactly one window is left, so the sign-in window has closed and not merely gone behind the
    // main one.
    expect(app.desktop.windows.all()).toHaveLength(1);

    await app.server.journal.ended('GET /api/v2/legal/status', 1);
    expect(await app.ask('sync:startInitialSync')).toEqual({ success: true });
    const page = await app.ask('profiles:getPage', { limit: 5 });
    expect(page).toMatchObject({ success: true, data: { total: expect.any(Number) } });

    const client = app.server.database.find(
      'client_contracts',
      (row) => row.status === 'active',
    )[0];
    // Both ends have to be ready before the write: the page has heard of the connection, and the
    // broker delivers to this trainer. The write happens once, so a hint sent too early could be
    // missed.
    await vi.waitFor(() => expect(main.page.received('realtime:connected')).toHaveLength(1));
    await vi.waitFor(() => expect(app.server.broker.deliversHintsTo(trainer.userId)).toBe(true));
    // Written straight into the server's database, past the application, so the new name can only
    // come back through the sync.
    app.server.database.write('profiles', { id: String(client?.client_id), first_name: 'Renate' });
    await vi.waitFor(
      async () =>
        expect(await app.ask('profiles:get', client?.client_id)).toMatchObject({
          data: { first_name: 'Renate' },
        }),
      10_000,
    );
  });

  it('forgets a client whom the trainer may no longer see', async () => {
    const assignment = app.server.database.find(
      'client_trainer_assignments',
      (row) => row.trainer_id === app.server.account('trainer').userId,
    )[0];
    const contract = String(assignment?.client_contract_id);
    // Read once while it is still allowed. Otherwise the null further down could also mean that
    // the contract had never been in the mirror.
    expect(await app.ask('clientContracts:get', contract)).toMatchObject({
      data: { id: contract },
    });
    app.server.database.delete('client_trainer_assignments', String(assignment?.id));
    await vi.waitFor(
      async () =>
        expect(await app.ask('clientContracts:get', contract)).toMatchObject({ data: null }),
      10_000,
    );
  });

  it('signs out: the sign-in window is back and nothing of the account stays', async () => {
    expect(await app.signOut()).toEqual({ success: true });
    await app.shown('sign-in');
    expect(app.desktop.windows.all()).toHaveLength(1);
    expect(await app.ask('auth:getSession')).toMatchObject({ data: { userId: null } });
    // Holds for an empty list as well as for a refusal without any data; what counts is that no
    // first item comes back.
    expect(await app.ask('profiles:getPage', {})).not.toHaveProperty('data.items.0');
  });
});

// Each row names what the other instances answer and how many message boxes follow.
// `startApplication` reports only `older` and `frozen`; after `received` it quits without a word.
it.each([
  ['has received the launch', ['received'], 0],
  ['is an older version, which the user is told', ['older'], 1],
  ['is frozen, which the user is told', ['frozen'], 1],
  ['is frozen, which the user is being told', ['frozen', 'received'], 0],
] as const)('leaves the folder alone when another instance %s', async (_, others, messages) => {
  const second = createStandInDesktop();
  second.app.otherInstances.push(...others);
  second.app.paths.appData = join(app.desktop.app.paths.appData, 'second');
  // With the shared folder in place there is something to adopt. Adoption would create the user
  // data folder even without copying a file, so its absence at the end shows that the start
  // stopped before that.
  mkdirSync(join(second.app.paths.appData, LEGACY_USER_DATA_DIR_NAME), { recursive: true });
  const { startApplication } = await import('./application');
  await startApplication(second);
  expect(second.app.quitted).toBe(true);
  expect(second.dialogs.messages).toHaveLength(messages);
  expect(existsSync(second.app.userData)).toBe(false);
});

it('says that the windows have gone when their browser dies', () => {
  app.desktop.loseWindows();
  // The whole list is compared, so a second alert about the same loss would fail here too.
  expect(app.desktop.dialogs.alerts).toEqual([expect.stringMatching(/browser|Browser/)]);
});

it('takes a start that a quit has cut short for no failure', async () => {
  const { startApplication } = await import('./application');
  const cutShort = createStandInDesktop();
  const failing = () => Promise.reject(new Error('The browser has ended'));
  cutShort.app.holdSingleInstance = failing;
  // The counterpart comes first: without a quit, the same error has to reach the caller.
  await expect(startApplication(cutShort)).rejects.toThrow('The browser has ended');
  // Now the quit has begun before the error arrives, so `startApplication` finds `quitting` set
  // and resolves instead of throwing.
  cutShort.app.holdSingleInstance = () => cutShort.app.quit().then(failing);
  await startApplication(cutShort);
});

// Each pattern accepts the English or the German text, so the result doesn't hang on the language
// of the machine.
it.each([
  ['SQLITE_IOERR_SHMSIZE', /no storage left|kein Speicherplatz/],
  ['SQLITE_CANTOPEN', /rights of the folder|Rechte des Ordners/],
  ['EACCES', /rights of the folder|Rechte des Ordners/],
  ['NO_BROWSER', /Google Chrome/],
])(
  'says why a packaged application does not start, which has no terminal: %s',
  async (code, text) => {
    const { startApplication } = await import('./application');
    const desktop = createStandInDesktop();
    const failure = Object.assign(new Error('for the log'), { code });
    desktop.app.holdSingleInstance = () => Promise.reject(failure);
    // Unpackaged, the error is only logged and thrown. The same desktop then fails once more as a
    // packaged one, and that adds the single alert.
    await expect(startApplication(desktop)).rejects.toThrow(failure);
    expect(desktop.dialogs.alerts).toEqual([]);
    desktop.app.packaged = true;
    await expect(startApplication(desktop)).rejects.toThrow(failure);
    expect(desktop.dialogs.alerts).toEqual([expect.stringMatching(text)]);
  },
);

it('looks for a newer release although the first window of this one never opens', async () => {
  let open = () => {};
  // The executor runs at once, so `open` is already the real resolver when the window starts to
  // load.
  const opening = new Promise<void>((resolve) => {
    open = resolve;
  });
  const load = vi.spyOn(StandInWindow.prototype, 'load').mockReturnValue(opening);
  const request = vi.spyOn(globalThis, 'fetch');
  // Not awaited yet: this start can't finish before `open` is called, and the request for the
  // policy has to be seen before that.
  const starting = runMain(app, undefined, { packaged: true });
  await vi.waitFor(() => expect(load).toHaveBeenCalled(), 20_000);
  await vi.waitFor(() =>
    expect(request).toHaveBeenCalledWith(expect.stringMatching(/policy/), expect.anything()),
  );
  open();
  app = await starting;
});
