import { exportedBy } from '../exported-by';
import type { DataContext, People } from './demo-data';
import { addGroups } from './groups';
import { addPeople } from './people';

/**
 * Every `*.data.ts` of the demo exports a `fill`. None may depend on running after another: to
 * refer to another file's row, derive the same id from the seed.
 */
const CONTENT = exportedBy(
  import.meta.glob<{ fill?: (context: DataContext) => void }>('../*/**/*.data.ts', { eager: true }),
  'fill',
);

/** Creates the whole demo: first the people, then everything about them. */
export function fillDemo(companyId: string, base: Omit<DataContext, 'people'>): People {
  const people = addPeople(base.seed, base.size, companyId, base.add);
  const context = { ...base, people };
  if (people.clients.length > 0) addGroups(context);
  if (base.size.content) for (const fill of CONTENT) fill(context);
  return people;
}
