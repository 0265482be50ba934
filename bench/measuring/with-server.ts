import { join } from 'node:path';
import { provideDisplay } from '../../e2e/support/display';
import { startKeyring } from '../../e2e/support/keyring';
import { type OwnProcess, startProcess } from './own-process';
import type { Access } from './workstation';

/**
 * Runs a server of `bench/processes/`, and what windows need on a machine without a desktop. `home`
 * keeps their data.
 */
export async function withServer<Server extends { access(): Access }, T>(
  program: string,
  home: string,
  work: (server: OwnProcess<Server>, home: string) => Promise<T>,
): Promise<T> {
  const releases: (() => unknown)[] = [];
  try {
    // That of the demo company: in any other, the main window would first ask which one applies.
    process.env.TZ = 'Europe/Berlin';
    releases.push(await provideDisplay());
    if (process.platform === 'linux' && !process.env.DBUS_SESSION_BUS_ADDRESS) {
      const keyring = await startKeyring(join(home, 'keyring'));
      releases.push(keyring.release, () => delete process.env.DBUS_SESSION_BUS_ADDRESS);
      Object.assign(process.env, keyring.env);
    }
    const server = await startProcess<Server>(program, join(home, 'server.json'));
    releases.push(server.end);
    const reached: OwnProcess<{ access(): Access }> = server;
    process.env.QUORVANDEL_API_URL = (await reached.call('access')).url;
    return await work(server, home);
  } finally {
    for (const release of releases.reverse()) await release();
  }
}
