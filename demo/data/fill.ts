import { addCare } from './care';
import type { AddRow, DataContext, DemoSize, People } from './demo-data';
import { addGroups } from './groups';
import { addHabits } from './habits';
import { addOffice } from './office';
import { addPeople } from './people';
import type { Seed } from './seed';
import { addSurveys } from './surveys';
import { addTasks } from './tasks';

/** Everything there is beside people, each domain in its own file. */
const CONTENT: readonly ((context: DataContext) => void)[] = [
  addCare,
  addOffice,
  addTasks,
  addSurveys,
  addHabits,
];

/** Lays down the whole demo: first the people, then everything about them. */
export function fillDemo(seed: Seed, size: DemoSize, companyId: string, add: AddRow): People {
  const people = addPeople(seed, size, companyId, add);
  const context = { seed, size, add, people };
  addGroups(context);
  if (size.content) for (const addContent of CONTENT) addContent(context);
  return people;
}
