import { closeSync, openSync, writeSync } from 'node:fs';
import { z } from 'zod';
import type { StoreDatabase } from '../sdk-storage';

/** The number of a table's first page. */
export const firstPageOf = (db: StoreDatabase, table: string): number =>
  Number(db.prepare('SELECT rootpage FROM sqlite_master WHERE name = ?').pluck().get(table));

/** Overwrites a page of the file that is in use. Fails while somebody reads, who keeps the log alive. */
export function damagePage(db: StoreDatabase, page: number): void {
  const [checkpoint] = z
    .tuple([z.object({ busy: z.number() })])
    .parse(db.pragma('wal_checkpoint(TRUNCATE)'));
  if (checkpoint.busy) throw new Error('The sound page is still in the log');
  const size = Number(db.pragma('page_size', { simple: true }));
  const file = openSync(db.name, 'r+');
  writeSync(file, Buffer.alloc(size, 7), 0, size, (page - 1) * size);
  closeSync(file);
  db.pragma('shrink_memory');
}
