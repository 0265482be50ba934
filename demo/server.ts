import { BroadcastFaults } from './chat/broadcast-faults';
import type { ServerClock } from './clock';
import { AuditTrail } from './company/audit-trail';
import type { Documents } from './company/documents';
import { Reach } from './company/reach';
import { SyncRows } from './company/sync-rows';
import type { DemoSizeName } from './data/demo-data';
import { exportedBy } from './exported-by';
import { ApiRoutes } from './http/api-routes';
import { Faults } from './http/faults';
import { Journal } from './http/journal';
import { Listener } from './http/listener';
import type { RouteName } from './http/routes';
import { LegalRegister } from './legal/legal-register';
import { Media } from './media/media';
import { MediaFiles } from './media/media-files';
import { ObjectStorage } from './media/object-storage';
import { lockGoals } from './metrics/goal-locks';
import { rollUpGoals } from './metrics/goal-rollup';
import { Accounts } from './people/accounts';
import { Captcha } from './people/captcha';
import { MailedCodes } from './people/mailed-codes';
import { Sessions } from './people/sessions';
import { derivedSecret } from './people/tokens';
import { Broker } from './realtime/broker';
import { ChatEvents } from './realtime/chat-events';
import { Hints } from './realtime/hints';
import { PurgeOrders } from './realtime/purge-orders';
import { ReleaseHost } from './release/release-host';
import type { RouteFamily, ServerParts } from './route-family';
import { newSecret, readSnapshot, SnapshotFile } from './snapshot';
import { stampParents } from './sync/embedded-rows';
import { Handovers } from './sync/handovers';
import { HealthEpochs } from './sync/health-epochs';
import { Interferences } from './sync/interference';
import { MutationWriter } from './sync/mutation-writer';
import { Outcomes } from './sync/outcomes';
import { Pulls } from './sync/pull';
import type { Database } from './tables/database';
import { summariseTraining } from './training/training-summaries';
import { createWorld } from './world';

const ROUTE_FAMILIES = exportedBy(
  import.meta.glob<{ routes?: RouteFamily }>('./*/**/*.routes.ts', { eager: true }),
  'routes',
);

export interface DemoServerOptions {
  /** A free port when left out. */
  readonly port?: number;
  /** How much data there is; `small` when left out. */
  readonly size?: DemoSizeName;
  /** File that keeps the state over a restart. */
  readonly snapshotPath?: string;
  /** Called with each sign-in code that goes out by mail. */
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
  /** The day that the demo's data are relative to. */
  readonly seededAt: Date;
  readonly accounts: readonly DemoAccount[];
  /** The demo account of a role: `owner`, `manager`, `trainer` or `client`. */
  account(role: string): DemoAccount;

  /** Faults for the next requests of a route. */
  readonly faults: Faults;
  /** The request log, which a test can wait on. */
  readonly journal: Journal;
  readonly clock: ServerClock;
  /** Who may sign in; create, disable, change. */
  readonly people: Accounts;
  readonly sessions: Sessions;
  readonly codes: MailedCodes;
  readonly captcha: Captcha;
  /** Reads and writes rows as another device would; staff are notified by hints. */
  readonly database: Database;
  readonly documents: Documents;
  /** Watermark, largest page, unknown sensor options. */
  readonly pulls: Pulls['settings'];
  /** Mutations that go wrong. */
  readonly mutations: Interferences;
  readonly epochs: HealthEpochs;
  /** Publishes new editions of the legal texts. */
  readonly legal: LegalRegister;
  /** Which written rows the responses of other routes leave out. */
  readonly syncRows: SyncRows;
  /** Sets what a route returns, whether it is built or not. */
  readonly answers: Pick<ApiRoutes, 'set'>;
  /** Every route that it serves. */
  readonly routes: readonly RouteName[];
  readonly media: Media;
  /** Media under signed addresses, at a host of its own that runs once a test opens it. */
  readonly storage: ObjectStorage;
  /** Update policy and feeds, at a host of its own that runs once a test opens it. */
  readonly releases: ReleaseHost;
  readonly broker: Broker;
  readonly hints: Hints;
  readonly files: MediaFiles;
  /** The numbered chat events: holes, repetitions, missed ones. */
  readonly chatEvents: ChatEvents;
  /** Recipients whom the next broadcast doesn't reach. */
  readonly broadcastFaults: BroadcastFaults;

  /** Refuses every connection, as a server that is down or out of reach. */
  goOffline(): Promise<void>;
  /** Comes back at the same address. */
  goOnline(): Promise<void>;
  /** Writes the snapshot, when there is a file for it and something has changed. */
  save(): void;
  close(): Promise<void>;
}

export async function startDemoServer(options: DemoServerOptions = {}): Promise<DemoServer> {
  const { snapshotPath, size = 'small', onMail = () => {}, remember = 10_000 } = options;
  const kept = snapshotPath === undefined ? null : readSnapshot(snapshotPath);
  if (kept && kept.size !== size) {
    throw new Error(`${snapshotPath} holds a demo of the size "${kept.size}", not "${size}"`);
  }
  const secret = kept?.secret ?? newSecret();
  const seededAt = new Date(kept?.seededAt ?? Date.now());
  const world = createWorld(size, derivedSecret(secret, 'ids'), seededAt, kept);
  const { clock, database, documents, relations, access, company } = world;

  const people = new Accounts(kept?.accounts);
  // One password for all, the same after a restart, and written down nowhere.
  const password = readable(derivedSecret(secret, 'password'));
  const newcomers = kept ? [] : company.accounts;
  await Promise.all(newcomers.map((person) => people.create({ ...person, password })));

  const sessions = new Sessions(secret, clock, people, kept?.sessions);
  const codes = new MailedCodes(clock, onMail);
  const captcha = new Captcha();
  const broker = new Broker((token) => sessions.caller(token, 'realtime'));
  const hints = new Hints(people, access, broker);
  const purges = new PurgeOrders(database, relations, people, broker);
  const chatEvents = new ChatEvents(database, broker, kept?.chatEvents);
  const handovers = new Handovers(database, relations, access, hints.announceTo.bind(hints));
  database.onCommit((commits) => chatEvents.follow(commits));
  database.onCommit((commits) => hints.announce(commits));
  database.onCommit((commits) => purges.follow(commits));
  database.onCommit(() => handovers.follow());
  database.onCommit((commits) => stampParents(database, commits));
  database.onCommit((commits) => rollUpGoals(database, commits));
  database.onCommit((commits) => summariseTraining(database, commits));
  database.onCommit((commits) => lockGoals(database, documents, commits));

  const mutations = new Interferences();
  const outcomes = new Outcomes(kept?.outcomes);
  const epochs = new HealthEpochs(kept?.epochs);
  const pulls = new Pulls(database, access, handovers);
  const writer = new MutationWriter(database, access);

  const reach = new Reach(database, access);
  const syncRows = new SyncRows();
  const folder = snapshotPath === undefined ? null : `${snapshotPath}.media`;
  const files = new MediaFiles(folder, world.files);
  const storage = new ObjectStorage(files, secret);
  const media = new Media(files, storage, () => listener.url);
  const releases = new ReleaseHost();

  const parts: ServerParts = {
    database,
    documents,
    reach,
    access,
    syncRows,
    writer,
    people,
    sessions,
    codes,
    captcha,
    pulls,
    mutations,
    outcomes,
    epochs,
    media,
    files,
    broker,
    chatEvents,
    broadcastFaults: new BroadcastFaults(),
  };
  const audit = new AuditTrail(database);
  database.onCommit((commits) => audit.follow(commits));
  const built = ROUTE_FAMILIES.flatMap((family) => family(parts));
  const routes = new ApiRoutes(built.map((route) => audit.attributed(route)));

  const faults = new Faults();
  const journal = new Journal(remember);
  const listener = new Listener({
    routes,
    faults,
    journal,
    callerOf: (request) => sessions.caller(request.bearer),
  });

  const snapshot = snapshotPath === undefined ? null : new SnapshotFile(snapshotPath);
  const save = () =>
    snapshot?.write({
      secret,
      size,
      seededAt: seededAt.toISOString(),
      accounts: people.all,
      sessions: sessions.state,
      outcomes: outcomes.state,
      epochs: epochs.state,
      documents: documents.state,
      chatEvents: chatEvents.state,
      rows: [...database.changes()],
    });
  const accounts = company.accounts.map((account) => ({ ...account, password }));
  await listener.open(options.port);
  await broker.open();

  return {
    url: listener.url,
    companyId: company.companyId,
    seededAt,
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
    documents,
    pulls: pulls.settings,
    mutations,
    legal: new LegalRegister(documents),
    epochs,
    syncRows,
    answers: routes,
    routes: built.map(({ name }) => name),
    media,
    storage,
    releases,
    broker,
    hints,
    files,
    chatEvents,
    broadcastFaults: parts.broadcastFaults,
    async goOffline() {
      await Promise.all([listener.close(), broker.pause()]);
    },
    async goOnline() {
      await Promise.all([listener.open(), broker.open()]);
    },
    save,
    async close() {
      const hosts = [listener, storage.host, releases.host, broker];
      await Promise.all(hosts.map((host) => host.close()));
      save();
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
