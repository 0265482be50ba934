import { TABLES, type TableName, tableNames } from './schema/tables';

// Plain lists that follow from the catalogue. The build writes them into the bridge script
// ready-made, so that no window loads the catalogue for its names: only strings belong here.

export const knownTables: readonly TableName[] = tableNames;

/** The tables whose rows pages address by name. */
export const channelTables: readonly TableName[] = tableNames.filter(
  (table) => TABLES[table].channel !== false,
);
