import { createRequire } from 'node:module';
import { Worker } from 'node:worker_threads';
import { logger } from '@main/logger';
import { heavyTurn } from '@main/services/heavy-turn';
import type { StoreDatabase } from '../store/connection';

/** In pages of 4 KB, as is every length here. */
const WORTH_COPYING = 2_000;
const LEAST_ROOM = 4_000;
const ROOM_STEP = 2_000;
/** A page and its frame header. */
const FRAME_BYTES = 4_120;
const IDLE_MS = 10_000;

/** Passed as source text: a thread takes neither typed code nor a part of our bundle. */
const COPYING_THREAD = `
  const { parentPort, workerData: { engine, path, key } } = require('node:worker_threads');
  const Database = require(engine);
  const db = new Database(path, { fileMustExist: true });
  db.pragma("key = '" + key + "'");
  parentPort.on('message', () => {
    db.pragma('wal_checkpoint(PASSIVE)');
    parentPort.postMessage('copied');
  });`;

const engine = createRequire(import.meta.url).resolve('better-sqlite3-multiple-ciphers');

interface Extent {
  readonly log: number;
  readonly checkpointed: number;
}

/**
 * The log to which the engine appends every commit before its pages go into the database file.
 * The engine would copy them at the end of some commit, which then takes several times as long
 * and keeps all windows waiting. Here a thread with a connection of its own copies them.
 */
export class WriteAheadLog {
  readonly #extent;
  #thread: Worker | null = null;
  #round: Promise<void> | null = null;
  #endRound = () => {};
  #idle: NodeJS.Timeout | undefined;
  #isOurs = true;
  #turns = Promise.resolve();
  #length = 0;
  #keptRoom = 0;

  constructor(
    private readonly db: StoreDatabase,
    private readonly key: string,
    /** Writes pause while a full log is checkpointed, so a shorter one slows down a long download. */
    private readonly longest = 65_536,
  ) {
    db.pragma('wal_autocheckpoint = 0');
    this.#keepRoom(LEAST_ROOM);
    this.#extent = db.prepare<[], Extent>('PRAGMA wal_checkpoint(NOOP)');
  }

  /** Call after each commit. */
  committed(): void {
    const { log, checkpointed } = this.#measure();
    if (log - checkpointed >= WORTH_COPYING) void this.#copy();
    if (log === 0) return;
    if (log > this.#keptRoom) this.#keepRoom(log + ROOM_STEP);
    else if (log < this.#length) this.#keepRoom(Math.max(LEAST_ROOM, this.#keptRoom - ROOM_STEP));
    this.#length = log;
  }

  /**
   * The commit that restarts the log truncates its file to this length. Truncating a long file at
   * once takes that commit 50 ms, so it shrinks by a step each time.
   */
  #keepRoom(pages: number): void {
    if (pages === this.#keptRoom) return;
    this.#keptRoom = pages;
    this.db.pragma(`journal_size_limit = ${pages * FRAME_BYTES}`);
  }

  /** Serialises large writes, yielding to the event loop before each. */
  nextTurn(): Promise<void> {
    this.#turns = this.#turns.then(heavyTurn).then(() => this.#room());
    return this.#turns;
  }

  /**
   * The log restarts only when all of it is checkpointed: without a pause now and then it would
   * grow for as long as somebody writes. An edit may come in between, so it takes more than one
   * round.
   */
  async #room(): Promise<void> {
    for (let round = 0; round < 3 && this.#length >= this.longest; round += 1) {
      const { log, checkpointed } = this.#measure();
      if (log < this.longest || checkpointed === log) return;
      await this.#copy();
    }
  }

  /** Ends the thread; if the database is closed already, that copies and deletes the whole log. */
  async close(): Promise<void> {
    this.#isOurs = false;
    await this.#endThread();
  }

  /** Copies what is in the log now. Afterwards the thread has the database open for a while. */
  copyNow(): Promise<void> {
    return this.#copy();
  }

  #measure(): Extent {
    const isFree = this.#isOurs && this.db.open && !this.db.inTransaction;
    return (isFree && this.#extent.get()) || { log: 0, checkpointed: 0 };
  }

  #copy(): Promise<void> {
    clearTimeout(this.#idle);
    this.#round ??= new Promise<void>((resolve) => {
      this.#endRound = resolve;
      this.#thread ??= this.#startThread();
      this.#thread.postMessage('copy');
    }).then(() => {
      this.#round = null;
      this.#idle = setTimeout(() => void this.#endThread(), IDLE_MS).unref();
      this.committed();
    });
    return this.#round;
  }

  #startThread(): Worker {
    const workerData = { engine, path: this.db.name, key: this.key };
    // An inherited `--input-type=module` would take the source for a module, which has no `require`.
    const thread = new Worker(COPYING_THREAD, { eval: true, execArgv: [], workerData });
    thread.unref();
    thread.on('message', () => this.#endRound());
    thread.on('error', (error) => this.#leaveToEngine(error));
    thread.on('exit', () => this.#endRound());
    return thread;
  }

  async #endThread(): Promise<void> {
    clearTimeout(this.#idle);
    const thread = this.#thread;
    this.#thread = null;
    await thread?.terminate();
  }

  #leaveToEngine(error: unknown): void {
    logger.warn('[SdkStorage] The engine copies the log of the database itself again:', error);
    this.#isOurs = false;
    this.#thread = null;
    if (!this.db.open) return;
    this.db.pragma(`wal_autocheckpoint = ${WORTH_COPYING}`);
    this.#keepRoom(LEAST_ROOM);
  }
}
