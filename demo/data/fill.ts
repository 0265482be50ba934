import type { DataSink, DemoSize, People } from './demo-data';
import { addPeople } from './people';
import type { Seed } from './seed';

/** Lays down the whole demo: first the people, then everything about them. */
export function fillDemo(seed: Seed, size: DemoSize, sink: DataSink): People {
  return addPeople(seed, size, sink);
}
