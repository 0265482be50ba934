import type { Release } from '@shared/core/release';
import { eventSender } from '../../../broadcast';
import { onHealthPurge } from '../../../persistence/health/purge-listeners';
import { RECORDS_FETCHED_MARK } from '../../../persistence/reader/mirror-reader';
import type { MirrorRow, SdkStorageService } from '../../../persistence/sdk-storage';
import { MainSdkService } from '../../main-sdk-service';
import type { Mutation } from '../../mutations';
import { QuorvandelSDK, type SdkConfig } from '../../quorvandel-sdk';
import type { BatchResponse } from '../../send-batch';
import type { SyncOptions } from '../../sync-options';
import { BaseTableClient, type SyncPage } from '../../table-client';
import { PullGenerations } from '../pull-generation';
import { isUnsentEntry, type UnsentEntry, UnsentLedger } from '../queues/unsent-ledger';
import type { SdkOfflineRepository } from '../repository';
import { SyncBackoff } from '../server/backoff';
import { DroppedRowRegistry } from '../server/dropped-rows';
import type { SyncHooks } from '../sync-hooks';
import type { Chance } from './chance';
import type { ModelServer } from './model-server';
import { Network } from './network';
import { WindowView } from './window-view';
import type { WorldTime } from './world-time';

export interface World {
  readonly time: WorldTime;
  readonly chance: Chance;
  readonly server: ModelServer;
  readonly tables: readonly string[];
}

export interface Person {
  readonly userId: string;
  readonly companyId: string;
}

class SimulatedClient extends BaseTableClient {
  constructor(
    config: SdkConfig,
    table: string,
    private readonly network: Network,
    private readonly server: ModelServer,
    private readonly device: string,
  ) {
    super({ ...config, tableName: table });
  }

  override sync(options: SyncOptions): Promise<SyncPage> {
    return this.network.request(() => this.server.pull(this.tableName, options));
  }

  override async pushBatch(mutations: readonly Mutation[]): Promise<BatchResponse> {
    // Everything is serialised, so no object is shared with the receiver.
    const text = JSON.stringify(mutations);
    return this.network.request(() => this.server.push(JSON.parse(text), this.device));
  }
}

class SimulatedSdk extends QuorvandelSDK {
  private readonly simulated = new Map<string, SimulatedClient>();

  constructor(
    config: SdkConfig,
    private readonly network: Network,
    private readonly server: ModelServer,
    private readonly device: string,
  ) {
    super(config);
  }

  override getTableClient(table: string): BaseTableClient {
    const known = this.simulated.get(table);
    if (known) return known;
    const client = new SimulatedClient(this.config, table, this.network, this.server, this.device);
    this.simulated.set(table, client);
    return client;
  }
}

/** What lives only as long as the application runs. */
interface Process {
  readonly service: MainSdkService;
  /** Ends it as a crash does: nothing runs any more, and no cleanup happens. */
  kill(): void;
}

export interface Announcement {
  readonly event: string;
  readonly payload: unknown;
}

/** A computer with the application on it: a store that stays, and a process that comes and goes. */
export class Device {
  readonly network: Network;
  readonly announcements: Announcement[] = [];
  readonly hooks: SyncHooks = {};
  /** What an open window shows, if it follows the announcements and nothing else. */
  readonly window = new WindowView();
  /** How often the disk refuses a transaction. */
  diskFaults = 0;
  /** How far this computer's clock is from the true time. */
  clockError = 0;
  /** A machine that has never heard from the server takes its own time for the server's. */
  serverTimeError = 0;
  /** A forced sign-out has emptied the mirror, which fills again only by and by. */
  wasEmptied = false;
  /** When its process or its session was last cut off. */
  endedAt = 0;
  private readonly pullGenerations = new PullGenerations();
  private process: Process | null = null;

  constructor(
    readonly name: string,
    readonly person: Person,
    readonly store: SdkStorageService,
    private readonly world: World,
  ) {
    this.network = new Network(world.time, world.chance);
    // Its first synchronisation was long ago.
    this.markFetched();
  }

  private markFetched(): void {
    this.store.setSyncCursor(RECORDS_FETCHED_MARK, new Date(this.world.time.now()).toISOString());
  }

  get signedIn(): boolean {
    return this.process?.service.isAuthenticated() ?? false;
  }

  get ledger(): UnsentEntry[] {
    return new UnsentLedger(this.store).list();
  }

  now(): number {
    return this.world.time.now() + this.clockError;
  }

  repo(table: string): SdkOfflineRepository {
    return this.service.getOfflineRepo(table);
  }

  get service(): MainSdkService {
    if (!this.process) throw new Error(`${this.name} is switched off`);
    return this.process.service;
  }

  // --- life of the process ------------------------------------------------------------

  async start(): Promise<void> {
    this.process ??= this.boot();
    const { service } = this.process;
    service.setUserId(this.person.userId);
    service.setCompanyId(this.person.companyId);
    await service.initialize({ authToken: 'token', userRoles: ['owner'] });
    this.window.open(this.world.tables, this.store);
  }

  crash(): void {
    this.endedAt = this.world.time.now();
    this.process?.kill();
    this.process = null;
  }

  private boot(): Process {
    const releases = new Set<Release>();
    let alive = true;
    const now = () => this.now();
    const service = new MainSdkService({
      now,
      serverNow: () => this.world.time.now() + this.serverTimeError,
      after: (ms, run) => {
        if (!alive) return () => undefined;
        const release = this.world.time.after(ms, () => {
          releases.delete(release);
          run();
        });
        releases.add(release);
        return release;
      },
      isPackaged: () => false,
      language: () => 'de',
      newId: () => this.world.chance.uuid(),
      store: this.disk(() => alive),
      health: { snapshot: () => ({}), assertIntent: () => undefined },
      broadcast: eventSender((event, payload) => {
        this.announcements.push({ event, payload });
        this.window.hear(event, payload, this.store);
      }),
      onHealthPurge,
      onScopePurge: () => () => undefined,
      hooks: this.hooks,
      pullGenerations: this.pullGenerations,
      backoff: new SyncBackoff(now),
      droppedRows: new DroppedRowRegistry(now),
      connect: (config) =>
        new SimulatedSdk(
          config,
          this.wire(() => alive),
          this.world.server,
          this.name,
        ),
      refreshToken: async () => this.world.chance.happens(0.8),
    });
    return {
      service,
      kill: () => {
        alive = false;
        for (const release of releases) release();
      },
    };
  }

  /**
   * The store as one process sees it: what a dead process still tries to write never reaches the
   * disk, and a living one may find it full.
   */
  private disk(isAlive: () => boolean): SdkStorageService {
    const atomicWrite = <T>(write: () => T): T =>
      this.store.atomicWrite(() => {
        const result = write();
        if (this.world.chance.happens(this.diskFaults)) throw new Error('The disk is full');
        return result;
      });
    return new Proxy(this.store, {
      get(store, name) {
        if (!isAlive()) throw new Error('The process has ended');
        if (name === 'atomicWrite') return atomicWrite;
        const member: unknown = Reflect.get(store, name, store);
        return typeof member === 'function' ? member.bind(store) : member;
      },
    });
  }

  /** The network as one process sees it: after its end no response is delivered. */
  private wire(isAlive: () => boolean): Network {
    const { network } = this;
    return Object.assign(Object.create(network) as Network, {
      request: <T>(serve: () => T): Promise<T> =>
        new Promise((resolve, reject) => {
          network.request(serve).then(
            (result) => isAlive() && resolve(result),
            (error) => isAlive() && reject(error),
          );
        }),
    });
  }

  // --- sessions -------------------------------------------------------------------------

  /**
   * The session ends without the user's choice: unsent work waits for the next sign-in. The process
   * goes on, and so does whatever was under way in it.
   */
  forceSignOut(): void {
    this.endedAt = this.world.time.now();
    this.service.clear();
    this.store.clearAll({ keepOutboxFor: this.person.userId });
    this.wasEmptied = true;
  }

  async signIn(): Promise<void> {
    await this.start();
    await this.syncEverything();
    await this.restoreKeptWork();
  }

  /** Rows that their queues could not take yet wait for the next call. */
  async restoreKeptWork(): Promise<void> {
    const { rows } = this.store.takeKeptOutbox(this.person.userId);
    const parked = rows.filter(({ source }) => source === '_unsent_changes').reverse();
    for (const { row } of parked) {
      if (isUnsentEntry(row)) this.repo(row.table).adoptKeptEntry(row);
    }
    this.store.releaseKeptRows(parked);
    const queues = rows.filter(({ source }) => source === '_pending_changes');
    for (const table of this.world.tables) {
      const kept = queues.filter(({ row }) => row.table_name === table);
      const changes = kept.flatMap(({ row }) => JSON.parse(String(row.changes)));
      if (changes.length > 0) this.repo(table).adoptKeptChanges(changes);
      this.store.releaseKeptRows(kept);
    }
  }

  // --- synchronisation --------------------------------------------------------------------

  /** The background pass. Failures are expected here. */
  async syncEverything(): Promise<void> {
    const { endedAt, service } = this;
    await service.drainOutbox('background');
    const outcomes = await Promise.allSettled(
      this.world.tables.map((table) => service.getOfflineRepo(table).sync()),
    );
    const isWhole = outcomes.every(({ status }) => status === 'fulfilled');
    if (isWhole && endedAt === this.endedAt) this.markFetched();
  }

  pull(table: string): void {
    if (this.signedIn)
      this.repo(table)
        .pullFromServer()
        .catch(() => undefined);
  }

  callOffPulls(table: string): void {
    this.pullGenerations.invalidate(table);
  }

  pendingCount(): number {
    return this.world.tables.reduce((sum, table) => sum + this.repo(table).getPendingCount(), 0);
  }

  liveRow(table: string, id: string): MirrorRow | null {
    return this.store.getRowById(table, id);
  }
}
