/** The demo's server with the large company. Its argument is the file that keeps its state. */
import { setTimeout as pause } from 'node:timers/promises';
import { startDemoServer } from '../../demo/server';
import { type Records, TAB_SCREENS } from '../../e2e/support/walk/screens';
import { offerCommands } from '../measuring/own-process';
import { replayCards } from '../measuring/replay-cards';

const server = await startDemoServer({
  size: 'large',
  remember: 10,
  snapshotPath: process.argv[2],
});
const owner = server.account('owner');
// Otherwise the first request for a client's sensors would wait until a million rows are sorted.
server.database.findOfUser('metric_entries', owner.userId, () => true);

const find: Records['find'] = (table, fits) => {
  const [row] = server.database.find(table, fits);
  if (!row) throw new Error(`The demo has no fitting row in ${table}`);
  return row;
};
const idOf = (name: string) => String(find('profiles', ({ full_name }) => full_name === name).id);

/** Longer than any pause inside a download. */
const QUIET_MS = 3000;

const commands = {
  access: () => ({ url: server.url, email: owner.email, password: owner.password }),

  /** Every screen as a tab; those about one client show the one with the longest history. */
  tabs() {
    const { id, full_name } = find('profiles', ({ first_name }) => first_name === 'Aylin');
    const records = { userId: owner.userId, clientId: String(id), find };
    return TAB_SCREENS.map(({ name, type, params }) => ({
      id: name,
      type,
      title: type === 'client-detail' ? String(full_name) : name,
      params: params(records),
    }));
  },

  clientTabs: (count: number) =>
    server.database
      .find('profiles', ({ account_type }) => account_type === 'client')
      .slice(0, count)
      .map(({ id }) => ({
        id: `client-${id}`,
        type: 'client-detail',
        title: 'Client',
        params: { clientId: String(id) },
      })),

  replayCards: () => replayCards(server),

  /** Resolves once nobody downloads anything any more. */
  async untilQuiet() {
    const { requests } = server.journal;
    let last: (typeof requests)[number] | undefined;
    do {
      last = requests.at(-1);
      await pause(QUIET_MS);
    } while (last !== requests.at(-1));
  },

  withdrawConsent() {
    const clientId = idOf('Felix Seidel');
    const { id } = find(
      'health_data_consent',
      (row) => row.user_id === clientId && !row.revoked_at,
    );
    server.database.write('health_data_consent', { id, revoked_at: new Date().toISOString() });
  },
};

export type LargeServer = typeof commands;
offerCommands(commands, () => server.close());
