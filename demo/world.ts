/*
 * Builds the demo's data in memory and returns it together with the objects that read it. The
 * database, the relations and the row access share one set of tables, so a later write shows in
 * them all. The order of steps matters: base rows come first, then what is computed from them, and
 * last the changes kept from an earlier run.
 */
import { ServerClock } from './clock';
import { Documents } from './company/documents';
import { type DemoSizeName, type People, rowAdder, SIZES } from './data/demo-data';
import { fillDemo } from './data/fill';
import { MassOfMeasurements } from './data/masses';
import { Seed } from './data/seed';
import { DERIVED } from './derived';
import type { MediaFile } from './media/media-files';
import { rollUpSeededGoals } from './metrics/goal-rollup';
import type { Snapshot } from './snapshot';
import { Database } from './tables/database';
import { seedDerived } from './tables/derived-rows';
import { Relations } from './tables/relations';
import { RowAccess } from './tables/row-access';

/** The company's data and the rules of who may see them. */
export interface World {
  readonly clock: ServerClock;
  readonly database: Database;
  readonly documents: Documents;
  readonly relations: Relations;
  readonly access: RowAccess;
  readonly company: People;
  readonly files: readonly MediaFile[];
}

/** Seeds the demo's data as of the given moment, then applies what was written since. */
export function createWorld(
  size: DemoSizeName,
  realm: string,
  seededAt: Date,
  kept: Pick<Snapshot, 'rows' | 'documents'> | null,
): World {
  const clock = new ServerClock();
  const database = new Database(clock);
  const relations = new Relations(database);
  const seed = new Seed(realm, seededAt);
  const companyId = seed.id('company');
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  const documents = new Documents();
  const files: MediaFile[] = [];
  const company = fillDemo(companyId, {
    seed,
    size: SIZES[size],
    add,
    // A file arrives without its company, so the id is added here.
    addFile: (file) => void files.push({ ...file, companyId }),
    documents,
  });
  // Works on rows already in the database, so it has to follow the filling.
  rollUpSeededGoals(database);
  seedDerived(DERIVED, database, seed, add);
  const masses = new MassOfMeasurements(seed, company, SIZES[size].extraMeasurements);
  database.table('metric_entries').generate(masses);
  // Kept changes go in after the seeded and generated rows, so that they have the last word.
  // Without a snapshot both loops of restoring get an empty list.
  for (const change of kept?.rows ?? []) database.restore(...change);
  documents.restore(kept?.documents ?? []);
  const access = new RowAccess(database, relations);
  return { clock, database, documents, relations, access, company, files };
}
