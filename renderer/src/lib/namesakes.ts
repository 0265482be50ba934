import { groupBy } from '@shared/core/group-by';

interface Named {
  readonly id: string;
  readonly name: string | undefined;
  readonly email?: string | null | undefined;
}

/** The addresses, by id, of those whom their names alone don't tell apart. */
export const namesakeAddresses = (people: Iterable<Named>): ReadonlyMap<string, string> =>
  new Map(
    [...groupBy(people, ({ name }) => name?.toLowerCase()).values()]
      .filter(({ length }) => length > 1)
      .flat()
      .flatMap(({ id, email }) => (email ? [[id, email]] : [])),
  );
