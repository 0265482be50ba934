import type { UnknownRecord } from '../../core/guards';
import type { Silo } from '../silo';
import { care } from './catalogue/care';
import { exercises } from './catalogue/exercises';
import { habits } from './catalogue/habits';
import { knowledge } from './catalogue/knowledge';
import { messages } from './catalogue/messages';
import { metrics } from './catalogue/metrics';
import { nutrition } from './catalogue/nutrition';
import { people } from './catalogue/people';
import { records, unserved } from './catalogue/records';
import { sessions } from './catalogue/sessions';
import { supplements } from './catalogue/supplements';
import { surveys } from './catalogue/surveys';
import { tasks } from './catalogue/tasks';
import { workouts } from './catalogue/workouts';
import type { ClientScope, ColumnKind, TableDefinition, WriteRoute } from './table-definition';

/**
 * Every table that the server synchronises. No program writes this folder: the catalogue is kept by
 * hand, and what follows from a table is derived when the application starts.
 */
const SERVED = {
  ...people,
  ...care,
  ...workouts,
  ...exercises,
  ...sessions,
  ...nutrition,
  ...habits,
  ...supplements,
  ...metrics,
  ...surveys,
  ...tasks,
  ...knowledge,
  ...messages,
  ...records,
};

const DEFINITIONS = { ...SERVED, ...unserved };

/** The catalogue with its texts as types, from which the row types are made. */
export type TableDefinitions = typeof DEFINITIONS;
export type ServerTable = keyof typeof SERVED;
export type TableName = keyof TableDefinitions;

/** Every table that the application knows, in a fixed order. */
export const TABLES: Readonly<Record<TableName, TableDefinition>> = DEFINITIONS;

export const tableNames = Object.keys(TABLES) as readonly TableName[];
export const serverTables = Object.keys(SERVED) as readonly ServerTable[];

export const isTableName = (name: string): name is TableName => Object.hasOwn(TABLES, name);
export const isServerTable = (name: string): name is ServerTable => Object.hasOwn(SERVED, name);

export interface Column {
  readonly name: string;
  readonly kind: ColumnKind;
  readonly required: boolean;
  readonly maxLength?: number;
}

function parseColumn(kind: ColumnKind, word: string): Column {
  const [name = '', limit] = word.replace('!', '').split(':');
  const column = { name, kind, required: word.includes('!') };
  return limit ? { ...column, maxLength: Number(limit) } : column;
}

function columnsOf(definition: TableDefinition): readonly Column[] | undefined {
  if (!definition.columns) return undefined;
  const stamps =
    definition.softDelete === false ? 'created_at updated_at' : 'created_at updated_at deleted_at';
  const groups: readonly (readonly [ColumnKind, string])[] = [
    ['uuid', `${definition.key ?? 'id'}!`],
    ...(Object.entries(definition.columns) as [ColumnKind, string][]),
    ['instant', stamps],
    ['number', 'sync_version'],
  ];
  return groups.flatMap(([kind, names]) =>
    names
      .trim()
      .split(/\s+/)
      .map((word) => parseColumn(kind, word)),
  );
}

const knownColumns = (): ReadonlyMap<string, readonly Column[]> =>
  new Map(
    tableNames.flatMap((table) => {
      const columns = columnsOf(TABLES[table]);
      return columns ? [[table, columns] as const] : [];
    }),
  );

const columnNames = (): ReadonlyMap<string, ReadonlySet<string>> =>
  new Map(
    [...tableColumns].map(([table, columns]) => [table, new Set(columns.map((c) => c.name))]),
  );

// Marked as pure, so that the pages, which need neither, don't carry them.

/** The columns of every table whose columns are known. */
export const tableColumns = /* @__PURE__ */ knownColumns();

/** Column names by table. A table without an entry takes any column. */
export const tableColumnAllowSets = /* @__PURE__ */ columnNames();

const listedColumns = (
  table: string,
  list: 'documents' | 'texts' | 'together' | 'computed' | 'asks',
): readonly string[] => (isTableName(table) && TABLES[table][list]?.trim().split(/\s+/)) || [];

/** The columns of a table whose edits are merged item by item. */
export const documentColumnsOf = (table: string) => listedColumns(table, 'documents');

/** The columns of a table in which nobody's sentences are replaced unseen. */
export const textColumnsOf = (table: string) => listedColumns(table, 'texts');

/** The columns of a table that are only ever taken from one version of a row. */
export const joinedColumnsOf = (table: string) => listedColumns(table, 'together');

/** A number that means the same whatever stands beside it, unlike a unit. */
export const isFigure = (table: string, column: string): boolean =>
  isTableName(table) && new RegExp(`\\b${column}\\b`).test(TABLES[table].columns?.decimal ?? '');

/** The columns of a table that follow from others, and that nobody types. */
export const computedColumnsOf = (table: string) => listedColumns(table, 'computed');

/** The columns of a table whose earlier values still count for the days on which they held. */
export const askedColumnsOf = (table: string) => listedColumns(table, 'asks');

/** Whether a row of a table about single clients belongs to the whole company, as a template does. */
export const belongsToCompany = (
  { sharedWhen, sharedWithout }: ClientScope,
  row: UnknownRecord,
): boolean =>
  (sharedWhen !== undefined && Boolean(row[sharedWhen])) ||
  (sharedWithout !== undefined && row[sharedWithout] == null);

/** The column whose value another one dates. */
export const datedBy = (table: string, column: string): string | undefined =>
  isTableName(table) ? TABLES[table].since?.[column] : undefined;

/** What the catalogue says of documents' members, by their names, which mean the same everywhere. */
const ofMembers = <Rule>(
  rulesOf: (table: TableDefinition) => Readonly<Record<string, Rule>> | undefined,
) => new Map(Object.values(TABLES).flatMap((table) => Object.entries(rulesOf(table) ?? {})));

export const memberMeanings = /* @__PURE__ */ ofMembers(({ meanings }) => meanings);
export const memberSums = /* @__PURE__ */ ofMembers(({ sums }) => sums);

/**
 * An edit of `row` with all columns that give it its meaning: an amount says nothing without its unit.
 * What follows from them stays out: a client who no longer shares it still has it.
 */
export function withJoinedColumns<Edit extends object>(
  table: string,
  row: UnknownRecord,
  edit: Edit,
): Edit {
  const computed = computedColumnsOf(table);
  const names = joinedColumnsOf(table).filter((name) => !computed.includes(name));
  if (!names.some((name) => name in edit)) return edit;
  return { ...Object.fromEntries(names.map((name) => [name, row[name] ?? null])), ...edit };
}

export interface TableConfig {
  readonly table: TableName;
  readonly primaryKey: string;
  readonly updatedAt: 'updated_at';
  readonly fullMirror: boolean;
  readonly hydrate: boolean;
}

export const tableConfigs: readonly TableConfig[] = tableNames.map((table) => {
  const { key = 'id', fullMirror = true, hydrate = true } = TABLES[table];
  return { table, primaryKey: key, updatedAt: 'updated_at', fullMirror, hydrate };
});

/** The tables that the server synchronises; only these ever announce a change. */
export const syncRegistry: { readonly tables: readonly { readonly table: ServerTable }[] } = {
  tables: serverTables.map((table) => ({ table })),
};

const hyphenated = (table: string): string => table.replaceAll('_', '-');

const siloed = tableNames.flatMap((table) => {
  const { silos } = TABLES[table];
  return silos ? [[table, silos] as const] : [];
});

/** The version-2 silos that expose a table; a table without an entry is pulled under version 1. */
export const TABLE_NAMESPACES: Readonly<Record<string, readonly Silo[] | undefined>> =
  Object.fromEntries(siloed);

/** Path of a table's pull below `/api/v2/<silo>/`. */
export const TABLE_V2_SYNC_PATHS: Readonly<Record<string, string | undefined>> = Object.fromEntries(
  siloed.map(([table]) => [table, `sync/${hyphenated(table)}`]),
);

export type WriteRoutes = { readonly [R in WriteRoute]?: string };

/** Version-2 write routes; `:ns` is the silo, `:id` the row. */
export const TABLE_MUTATIONS: Readonly<Record<string, WriteRoutes | undefined>> =
  Object.fromEntries(
    tableNames.flatMap((table) => {
      const { writes } = TABLES[table];
      if (!writes) return [];
      const base = `/api/v2/:ns/${hyphenated(table)}`;
      return [
        [table, Object.fromEntries(writes.map((w) => [w, w === 'create' ? base : `${base}/:id`]))],
      ];
    }),
  );
