import { existsSync, mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { type DemoServer, startDemoServer } from '../../demo/server';
import { appPageAddress } from './platform/page-address';
import { createStandInDesktop, type StandInDesktop } from './platform/testing/stand-in-desktop';
import { captureLog } from './services/persistence/testing/captured-log';
import { LEGACY_USER_DATA_DIR_NAME } from './user-data-folder';

let server: DemoServer;
let desktop: StandInDesktop;
let folder: string;
const log = captureLog();

/** The window whose page has this address, as soon as it is there. */
const shown = (page: 'window' | 'sign-in') =>
  vi.waitFor(() => {
    const found = desktop.windows.all().find((window) => window.page.url === appPageAddress(page));
    if (!found) throw new Error(`No ${page} window yet`);
    return found;
  });

const ask = (channel: string, ...args: unknown[]) => desktop.requests.invoke(channel, ...args);

beforeAll(async () => {
  server = await startDemoServer();
  // Read once, when the modules load.
  process.env.QUORVANDEL_API_URL = server.url;
  folder = mkdtempSync(join(tmpdir(), 'application-'));
  desktop = createStandInDesktop();
  Object.assign(desktop.app.paths, { appData: folder });
  const { startApplication } = await import('./application');
  await startApplication(desktop);
});

afterAll(async () => {
  log.release();
  await server.close();
  rmSync(folder, { recursive: true, force: true });
});

describe('the application, from start to sign-out', () => {
  it('opens the sign-in window without a session and refuses whoever is no staff', async () => {
    await shown('sign-in');
    const client = server.account('client');
    expect(await ask('login', client.email, client.password)).toMatchObject({
      success: false,
      code: 'DESKTOP_STAFF_ONLY',
      status: 403,
    });
    await shown('sign-in');
  });

  it('signs a trainer in, fills the mirror and hears of changes made elsewhere', async () => {
    const trainer = server.account('trainer');
    expect(await ask('login', trainer.email, trainer.password)).toMatchObject({ success: true });
    const main = await shown('window');
    expect(desktop.windows.all()).toHaveLength(1);

    await server.journal.ended('GET /api/v2/legal/status', 1);
    expect(await ask('sync:startInitialSync')).toEqual({ success: true });
    const page = await ask('profiles:getPage', { limit: 5 });
    expect(page).toMatchObject({ success: true, data: { total: expect.any(Number) } });

    const client = server.database.find('client_contracts', (row) => row.status === 'active')[0];
    await vi.waitFor(() => expect(main.page.received('realtime:connected')).toHaveLength(1));
    server.database.write('profiles', { id: String(client?.client_id), first_name: 'Renate' });
    await vi.waitFor(async () =>
      expect(await ask('profiles:get', client?.client_id)).toMatchObject({
        data: { first_name: 'Renate' },
      }),
    );
  });

  it('forgets a client whom the trainer may no longer see', async () => {
    const assignment = server.database.find(
      'client_trainer_assignments',
      (row) => row.trainer_id === server.account('trainer').userId,
    )[0];
    const contract = String(assignment?.client_contract_id);
    expect(await ask('clientContracts:get', contract)).toMatchObject({ data: { id: contract } });
    server.database.delete('client_trainer_assignments', String(assignment?.id));
    await vi.waitFor(
      async () => expect(await ask('clientContracts:get', contract)).toMatchObject({ data: null }),
      3000,
    );
  });

  it('signs out: the sign-in window is back and nothing of the account stays', async () => {
    const main = await shown('window');
    const signedOut = ask('logout');
    const [lease] = await vi.waitFor(() => {
      const asked = main.page.received('editor-save:request');
      expect(asked).toHaveLength(1);
      return asked;
    });
    await desktop.requests.invokeFrom(main, 'editor-save:complete', lease, true);
    expect(await signedOut).toEqual({ success: true });
    await shown('sign-in');
    expect(desktop.windows.all()).toHaveLength(1);
    expect(await ask('auth:getSession')).toMatchObject({ data: { userId: null } });
    expect(await ask('profiles:getPage', { limit: 5 })).toMatchObject({ data: { total: 0 } });
  });
});

it('leaves the folder alone when another instance holds it', async () => {
  const second = createStandInDesktop();
  second.app.singleInstance = false;
  second.app.paths.appData = join(folder, 'second');
  mkdirSync(join(folder, 'second', LEGACY_USER_DATA_DIR_NAME), { recursive: true });
  const { startApplication } = await import('./application');
  await startApplication(second);
  expect(second.app.quitted).toBe(true);
  expect(existsSync(second.app.userData)).toBe(false);
});
