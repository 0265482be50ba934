import { logger } from '@main/logger';
import type { StoreDatabase } from '../store/connection';
import { createBookkeepingTables, ensureCatalogueTables } from '../store/layout';
import { runLocalMigrations } from '../store/migrations';
import { copySurvivors } from '../store/wipe';
import type { MirrorDatabase, Successor, SuccessorPlace } from './mirror-database';
import type { OpenStore } from './open-store';

interface ConnectionSteps {
  openDatabase(): Promise<MirrorDatabase>;
  /** The tables are there. */
  connect(database: MirrorDatabase): OpenStore;
  /** Just before the connection closes; forget what was read through it. */
  released(): void;
}

/** The one connection to the mirror: opens it, closes it, and replaces its file by an empty one. */
export class MirrorConnection {
  #store: OpenStore | null = null;
  #opening: Promise<void> | null = null;
  /** How often it was closed: an opening that began before must not succeed any more. */
  #closings = 0;

  constructor(private readonly steps: ConnectionSteps) {}

  /** Null while it is closed. */
  get store(): OpenStore | null {
    return this.#store;
  }

  /** Callers that arrive while it opens wait for the same opening. */
  open(): Promise<void> {
    if (this.#store) return Promise.resolve();
    this.#opening ??= this.#connect().finally(() => {
      this.#opening = null;
    });
    return this.#opening;
  }

  async #connect(openDatabase = this.steps.openDatabase): Promise<void> {
    const closings = this.#closings;
    let opened: MirrorDatabase | null = null;
    try {
      opened = await openDatabase();
      const { db } = opened;
      if (this.#closings !== closings) throw new Error('Storage was closed while it opened');
      createBookkeepingTables(db);
      runLocalMigrations(db);
      ensureCatalogueTables(db);
      this.#store = this.steps.connect(opened);
      logger.info('[SdkStorage] Initialized successfully');
    } catch (error) {
      void opened?.log?.close();
      opened?.db.close();
      logger.error('[SdkStorage] Failed to initialize:', error);
      throw error;
    }
  }

  close(): void {
    this.#closings += 1;
    void this.#release();
  }

  /** Nobody can use the connection from here on; resolves once the file is free. */
  #release(): Promise<void> | undefined {
    this.steps.released();
    const released = this.#store?.close();
    this.#store = null;
    return released;
  }

  /**
   * Goes on with an empty mirror in a new file. `open` waits meanwhile. False when the old mirror
   * is still, or again, in use, and has to be emptied.
   */
  async replace(place: SuccessorPlace, keepOutboxFor?: string): Promise<boolean> {
    const store = this.#store;
    const successor = await store?.prepareSuccessor(place).catch((error) => {
      logger.warn('[SdkStorage] Could not prepare an empty mirror:', error);
      return null;
    });
    if (!store || !successor) return false;
    if (this.#store !== store) {
      await successor.discard();
      return false;
    }
    const replacing = this.#replaceBy(successor, store.db, keepOutboxFor);
    this.#opening = replacing
      .then(() => {})
      .finally(() => {
        this.#opening = null;
      });
    await this.#opening;
    return replacing;
  }

  async #replaceBy(
    successor: Successor,
    db: StoreDatabase,
    keepOutboxFor?: string,
  ): Promise<boolean> {
    const closings = this.#closings;
    try {
      copySurvivors(db, successor.db, keepOutboxFor);
      // In the same turn, so that nothing is written to the old mirror after the copy.
      const released = this.#release();
      await this.#connect(async () => {
        await released;
        return successor.install();
      });
      return true;
    } catch (error) {
      logger.warn('[SdkStorage] Could not replace the mirror:', error);
      await successor.discard();
      if (this.#closings !== closings) throw error;
      if (!this.#store) await this.#connect();
      return false;
    }
  }
}
