import type { StoreDatabase } from '../store/connection';
import type { WriteAheadLog } from './write-ahead-log';

export interface MirrorDatabase {
  readonly db: StoreDatabase;
  /** When omitted, SQLite checkpoints the log itself. */
  readonly log?: WriteAheadLog;
  /** Omitted by a database without a file. */
  readonly prepareSuccessor?: (place: SuccessorPlace) => Promise<Successor>;
}

/** In memory it needs no room on the disk, but a crash while it is installed loses what it holds. */
export type SuccessorPlace = 'disk' | 'memory';

/** An empty mirror that waits beside the one in use. */
export interface Successor {
  readonly db: StoreDatabase;
  /** Takes the other's place, which every thread must have closed, and opens there. */
  install(): Promise<MirrorDatabase>;
  discard(): Promise<void>;
}
