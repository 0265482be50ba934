import { ServerClock } from './clock';
import { type DemoSizeName, type People, rowAdder, SIZES } from './data/demo-data';
import { demoFiles } from './data/files';
import { fillDemo } from './data/fill';
import { MassOfMeasurements } from './data/masses';
import { Seed } from './data/seed';
import type { MediaFile } from './media/media-files';
import type { Snapshot } from './snapshot';
import { Database } from './tables/database';
import { Relations } from './tables/relations';
import { RowAccess } from './tables/row-access';

/** The company's data and the rules of who may see them. */
export interface World {
  readonly clock: ServerClock;
  readonly database: Database;
  readonly relations: Relations;
  readonly access: RowAccess;
  readonly company: People;
  readonly files: readonly MediaFile[];
}

/** Lays down the demo's data as of the given moment, and what was written since over them. */
export function createWorld(
  size: DemoSizeName,
  realm: string,
  seededAt: Date,
  written: Snapshot['rows'],
): World {
  const clock = new ServerClock();
  const database = new Database(clock);
  const relations = new Relations(database);
  const seed = new Seed(realm, seededAt);
  const companyId = seed.id('company');
  const add = rowAdder((table, row) => database.seed(table, row), companyId);
  const company = fillDemo(seed, SIZES[size], companyId, add);
  const masses = new MassOfMeasurements(seed, company, SIZES[size].extraMeasurements);
  database.table('metric_entries').generate(masses);
  for (const change of written) database.restore(...change);
  const access = new RowAccess(database, relations);
  const files = SIZES[size].content ? demoFiles(seed, company) : [];
  return { clock, database, relations, access, company, files };
}
