import type { ServerClock } from './clock';
import type { DemoSizeName } from './data/demo-data';
import { exportedBy } from './exported-by';
import { ApiRoutes } from './http/api-routes';
import { Faults } from './http/faults';
import { Journal } from './http/journal';
import { Listener } from './http/listener';
import type { ServerRequest } from './http/request';
import type { RouteName } from './http/routes';
import { LegalRegister } from './legal/legal-register';
import type { ObjectStorage } from './media/object-storage';
import { derivedSecret } from './people/tokens';
import type { Hints } from './realtime/hints';
import { ReleaseHost } from './release/release-host';
import type { RouteFamily, ServerParts } from './route-family';
import { createServerParts } from './server-parts';
import { newSecret, readSnapshot, SnapshotFile } from './snapshot';
import type { Pulls } from './sync/pull';
import { createWorld } from './world';

/** How often the server looks whose substitution or contract has begun or ended. */
const CALENDAR_MS = 1000;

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

/** Parts that routes alone have a use for. */
type Inner = 'access' | 'reach' | 'writer' | 'outcomes' | 'pulls';

/**
 * A running server. Beside its address it gives a test its parts: what they do can be changed and
 * read here, and by no route. Rows that a test writes to `database` come as if from another device.
 */
export interface DemoServer extends Omit<ServerParts, Inner> {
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
  /** Watermark, largest page, unknown sensor options. */
  readonly pulls: Pulls['settings'];
  /** Publishes new editions of the legal texts. */
  readonly legal: LegalRegister;
  /** Sets what a route returns, whether it is built or not. */
  readonly answers: Pick<ApiRoutes, 'set'>;
  /** Every route that it serves. */
  readonly routes: readonly RouteName[];
  /** Media under signed addresses, at a host of its own that runs once a test opens it. */
  readonly storage: ObjectStorage;
  /** Update policy and feeds, at a host of its own that runs once a test opens it. */
  readonly releases: ReleaseHost;
  readonly hints: Hints;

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
  const { clock, database, documents, company } = world;
  const { parts, hints, storage, audit, calendar } = createServerParts(world, {
    secret,
    kept,
    seededAt,
    mediaFolder: snapshotPath === undefined ? null : `${snapshotPath}.media`,
    onMail,
    address: () => listener.url,
  });
  const { people, sessions, outcomes, epochs, broker, chatEvents, pulls } = parts;

  // One password for all, the same after a restart, and written down nowhere.
  const password = readable(derivedSecret(secret, 'password'));
  const accounts = company.accounts.map((account) => ({ ...account, password }));
  if (!kept) await Promise.all(accounts.map((account) => people.create(account)));

  const built = ROUTE_FAMILIES.flatMap((family) => family(parts));
  const routes = new ApiRoutes(built.map((route) => audit.attributed(route)));
  const faults = new Faults();
  const journal = new Journal(remember);
  const callerOf = (request: ServerRequest) => sessions.caller(request.bearer);
  const listener = new Listener({ clock, routes, faults, journal, callerOf });
  const releases = new ReleaseHost();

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
  await listener.open(options.port);
  await broker.open();
  const looking = setInterval(() => calendar.look(), CALENDAR_MS);

  return {
    ...parts,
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
    pulls: pulls.settings,
    legal: new LegalRegister(documents),
    answers: routes,
    routes: built.map(({ name }) => name),
    storage,
    releases,
    hints,
    async goOffline() {
      await Promise.all([listener.close(), broker.pause()]);
    },
    async goOnline() {
      await Promise.all([listener.open(), broker.open()]);
    },
    save,
    async close() {
      clearInterval(looking);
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
