import { addCare } from './care';
import { addChat } from './chat';
import { addCourses } from './courses';
import type { AddRow, DataContext, DemoSize, People } from './demo-data';
import { addExercises } from './exercises';
import { addFiles } from './files';
import { addGroups } from './groups';
import { addHabits } from './habits';
import { addMeasurements } from './measurements';
import { addNutrition } from './nutrition';
import { addOffice } from './office';
import { addPeople } from './people';
import { addPlans } from './plans';
import type { Seed } from './seed';
import { addSessions } from './sessions';
import { addSupplements } from './supplements';
import { addSurveys } from './surveys';
import { addTasks } from './tasks';

/** Everything there is beside people, each domain in its own file. */
const CONTENT: readonly ((context: DataContext) => void)[] = [
  addCare,
  addOffice,
  addTasks,
  addSurveys,
  addHabits,
  addExercises,
  addPlans,
  addSessions,
  addMeasurements,
  addNutrition,
  addSupplements,
  addChat,
  addCourses,
  addFiles,
];

/** Lays down the whole demo: first the people, then everything about them. */
export function fillDemo(seed: Seed, size: DemoSize, companyId: string, add: AddRow): People {
  const people = addPeople(seed, size, companyId, add);
  const context = { seed, size, add, people };
  addGroups(context);
  if (size.content) for (const addContent of CONTENT) addContent(context);
  return people;
}
