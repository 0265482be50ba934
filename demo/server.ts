import { ServerClock } from './clock';
import { type DemoSizeName, rowSink, SIZES } from './data/demo-data';
import { fillDemo } from './data/fill';
import { Seed } from './data/seed';
import { Faults } from './http/faults';
import { Journal } from './http/journal';
import { Listener } from './http/listener';
import { json } from './http/reply';
import { type Route, RouteTable, route } from './http/routes';
import { Accounts } from './people/accounts';
import { Captcha } from './people/captcha';
import { MailedCodes } from './people/mailed-codes';
import { ownAccountRoutes } from './people/own-account-routes';
import { Sessions } from './people/sessions';
import { signInRoutes } from './people/sign-in-routes';
import { Throttle } from './people/throttle';
import { derivedSecret } from './people/tokens';
import { Broker } from './realtime/broker';
import { Hints } from './realtime/hints';
import { newSecret, readSnapshot, type Snapshot, writeSnapshot } from './snapshot';
import { HealthEpochs } from './sync/health-epochs';
import { Interferences } from './sync/interference';
import { MutationWriter } from './sync/mutation-writer';
import { Outcomes } from './sync/outcomes';
import { Pulls } from './sync/pull';
import { Pushes } from './sync/push';
import { Database } from './tables/database';
import { Relations } from './tables/relations';
import { RowAccess } from './tables/row-access';

const KEEPALIVE_SECONDS = 30;

export interface DemoServerOptions {
  /** A free port when left out. */
  readonly port?: number;
  /** How much data there is; `small` when left out. */
  readonly size?: DemoSizeName;
  /** File that keeps the state over a restart. */
  readonly snapshotPath?: string;
  /** Is told each sign-in code that goes out by mail. */
  readonly onMail?: (email: string, code: string) => void;
  /** How many requests the journal remembers. */
  readonly remember?: number;
}

/** Somebody who can sign in to the demo. */
export interface DemoAccount {
  readonly userId: string;
  readonly email: string;
  readonly password: string;
  readonly role: string;
  readonly name: string;
}

/**
 * A running server. Beside its address it gives a test its parts: what they do can be changed and
 * read here, and by no route.
 */
export interface DemoServer {
  readonly url: string;
  readonly companyId: string;
  readonly accounts: readonly DemoAccount[];
  /** The demo account of a role: `owner`, `manager`, `trainer` or `client`. */
  account(role: string): DemoAccount;

  /** Troubles for the next requests of a route. */
  readonly faults: Faults;
  /** What was asked, and waiting for it. */
  readonly journal: Journal;
  readonly clock: ServerClock;
  /** Who may sign in; create, disable, change. */
  readonly people: Accounts;
  readonly sessions: Sessions;
  readonly codes: MailedCodes;
  readonly captcha: Captcha;
  /** Reads and writes rows as another device would; staff are told by hints. */
  readonly database: Database;
  /** Watermark, largest page, unknown sensor options. */
  readonly pulls: Pulls['settings'];
  /** Mutations that go wrong. */
  readonly mutations: Interferences;
  readonly epochs: HealthEpochs;
  readonly broker: Broker;
  readonly hints: Hints;

  /** Refuses every connection, as a server that is down or out of reach. */
  goOffline(): Promise<void>;
  /** Comes back at the same address. */
  goOnline(): Promise<void>;
  /** Writes the snapshot, when there is a file for it. */
  save(): void;
  close(): Promise<void>;
}

export async function startDemoServer(options: DemoServerOptions = {}): Promise<DemoServer> {
  const { snapshotPath, size = 'small', onMail = () => {}, remember = 10_000 } = options;
  const kept = snapshotPath === undefined ? null : readSnapshot(snapshotPath);
  const secret = kept?.secret ?? newSecret();
  const seededAt = new Date(kept?.seededAt ?? Date.now());

  const clock = new ServerClock();
  const database = new Database(clock);
  const relations = new Relations(database);
  const access = new RowAccess(database, relations);
  const seed = new Seed('nordhang', seededAt);
  const sink = rowSink((table, row) => database.seed(table, row));
  const { companyId, accounts: members } = fillDemo(seed, SIZES[kept?.size ?? size], sink);
  for (const change of kept?.rows ?? []) database.restore(...change);

  const people = new Accounts(kept?.accounts);
  // One password for all, the same after a restart, and written down nowhere.
  const password = readable(derivedSecret(secret, 'password'));
  if (!kept) await Promise.all(members.map((member) => people.create({ ...member, password })));

  const sessions = new Sessions(secret, clock, people, kept?.sessions);
  const codes = new MailedCodes(clock, onMail);
  const captcha = new Captcha();
  const failures = new Throttle(
    clock,
    'AUTH_LOGIN_RATE_LIMITED',
    'Too many sign-in attempts',
    10,
    900,
  );
  const broker = new Broker((token) => sessions.caller(token, 'realtime'));
  const hints = new Hints(people, access, broker);
  database.onCommit((commits) => hints.announce(commits));

  const pulls = new Pulls(database, access);
  const mutations = new Interferences();
  const outcomes = new Outcomes(kept?.outcomes);
  const epochs = new HealthEpochs(kept?.epochs);
  const writer = new MutationWriter(database, access);
  const pushes = new Pushes({
    database,
    writer,
    outcomes,
    interferences: mutations,
    epochs,
    pulls,
  });

  const faults = new Faults();
  const journal = new Journal(remember);
  const routes: readonly Route[] = [
    ...signInRoutes({ accounts: people, sessions, codes, captcha, failures }),
    ...captcha.routes,
    ...ownAccountRoutes(people, sessions, database),
    ...pulls.routes,
    ...pushes.routes,
    route('GET /api/v2/mqtt/credentials', ({ caller }) =>
      json({
        url: broker.url,
        username: caller.userId,
        password: sessions.realtimeToken(caller),
        keepalive: KEEPALIVE_SECONDS,
      }),
    ),
  ];
  const listener = new Listener({
    routes: new RouteTable(routes),
    faults,
    journal,
    callerOf: (request) => sessions.caller(request.bearer),
  });

  const state = (): Omit<Snapshot, 'version'> => ({
    secret,
    size: kept?.size ?? size,
    seededAt: seededAt.toISOString(),
    accounts: people.all,
    sessions: sessions.state,
    outcomes: outcomes.state,
    epochs: epochs.state,
    rows: [...database.changes()],
  });
  const save = () => {
    if (snapshotPath !== undefined) writeSnapshot(snapshotPath, state());
  };

  const accounts = members.map(({ userId = '', email, roles = [], name }) => ({
    userId,
    email,
    password,
    role: roles[0] ?? '',
    name,
  }));
  await Promise.all([listener.open(options.port), broker.open()]);

  return {
    url: listener.url,
    companyId,
    accounts,
    account(role) {
      const account = accounts.find((candidate) => candidate.role === role);
      if (!account) throw new Error(`No demo account with the role ${role}`);
      return account;
    },
    faults,
    journal,
    clock,
    people,
    sessions,
    codes,
    captcha,
    database,
    pulls: pulls.settings,
    mutations,
    epochs,
    broker,
    hints,
    async goOffline() {
      await Promise.all([listener.close(), broker.pause()]);
    },
    async goOnline() {
      await Promise.all([listener.open(), broker.open()]);
    },
    save,
    async close() {
      save();
      await Promise.all([listener.close(), broker.close()]);
    },
  };
}

/** Letters and digits that are easy to type, in three groups. */
const readable = (secret: string): string =>
  secret
    .toLowerCase()
    .replace(/[^a-hjkmnp-z2-9]/g, '')
    .slice(0, 12)
    .replace(/(....)(?=.)/g, '$1-');
