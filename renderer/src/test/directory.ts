import { PERSON_COLUMNS, type Person } from '@shared/people/person';

/** People as the main process sends them. */
export const valuesOf = (...people: readonly Partial<Person>[]) =>
  people.map((person) => PERSON_COLUMNS.map((column) => person[column] ?? null));
