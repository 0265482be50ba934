import type { TableName } from './schema/tables';
import { channelTables } from './table-lists';

type Capitalised<S extends string> = S extends `${infer Head}_${infer Tail}`
  ? `${Head}${Capitalize<Capitalised<Tail>>}`
  : S;

/** `client_notes` is `clientNotes` in channel names, query keys and accessors. */
export type EntityName<T extends string = TableName> = Capitalised<T>;

export function entityNameOf<T extends string>(table: T): EntityName<T> {
  return table.replace(/_([a-z0-9])/g, (_, letter: string) =>
    letter.toUpperCase(),
  ) as EntityName<T>;
}

export const tableOfEntity = (entity: string): string =>
  entity.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/** The entities that the generic channels serve, in alphabetical order. */
export const entityChannels: readonly string[] = channelTables
  .map((table) => entityNameOf(table))
  .sort();
