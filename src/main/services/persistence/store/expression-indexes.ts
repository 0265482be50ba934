import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { linkColumnsOf } from '@shared/sdk/schema/references';
import { isTableName, TABLES, type TableName, tableNames } from '@shared/sdk/schema/tables';
import { PROGRAM_ADOPTIONS } from './queue-tables';
import { notAmongWordsSql } from './word-lists';

type Fields = readonly string[];

export interface MirrorIndex {
  readonly name: string;
  readonly sql: string;
  /** The index's statistics for the planner, in the format of `sqlite_stat1`. */
  readonly statistics?: string;
}

const ASSUMED_ROWS = 1_000_000;
const ROWS_PER_KEY = 10;

const expressionIndexName = (table: string, fields: Fields): string =>
  `idx_${table}_je_${fields.join('_')}`;

/**
 * Indexes that begin with a column: who withdrew which consent is read from the index alone, since the
 * rows themselves would have to be decrypted.
 */
const EXPRESSION_INDEX_COLUMN_PREFIXES: Readonly<Record<string, 'deleted_at'>> = {
  idx_health_data_consent_je_revoked_at_updated_at_user_id_category: 'deleted_at',
};

/**
 * Indexes cut down to few rows. Each full index on a million metric entries costs the
 * first sync a third of its time, and live entries are queried by client and metric key. Only what
 * doesn't come from a sensor is also listed by time, and that index alone tells when each client
 * measured something.
 */
const EXPRESSION_INDEX_PREDICATES: Readonly<Record<string, string>> = {
  idx_metric_entries_je_user_id: "deleted_at > ''",
  idx_metric_entries_je_metric_id: "deleted_at > ''",
  // A withdrawn consent may take any computed value, whatever its key.
  idx_metric_entries_je_user_id_source_type: "json_extract(data, '$.source_type') = 'formula'",
  // Who answered questionnaires is asked of all clients, most of whom have only other entries.
  idx_metric_entries_je_user_id_source_type_measured_at:
    "deleted_at IS NULL AND json_extract(data, '$.source_type') = 'survey'",
  idx_metric_entries_je_user_id_measured_at_source_type: `deleted_at IS NULL
    AND ${notAmongWordsSql("json_extract(data, '$.source_type')", DAILY_MIRROR_SOURCES)}`,
};

const declaredFields = (table: TableName): Fields[] =>
  (TABLES[table].indexes ?? []).map((line) => line.trim().split(/\s+/));

function indexedFields(table: TableName): Fields[] {
  const declared = declaredFields(table);
  const links = linkColumnsOf(table).filter(
    (link) =>
      expressionIndexName(table, [link]) in EXPRESSION_INDEX_PREDICATES ||
      !declared.some(([first]) => first === link),
  );
  return [...declared, ...links.map((link) => [link])];
}

/** By table, the fields of each index: the declared ones, and one per link that begins none. */
export const EXPRESSION_INDEXES: Readonly<Record<string, readonly Fields[]>> = Object.fromEntries(
  tableNames.map((table) => [table, indexedFields(table)]),
);

/**
 * Paths into the rows of this machine's own tables, of which only this one grows with the years. The
 * others are small, and each edit would write their indexes too.
 */
const LOCAL_INDEXES: Readonly<Record<string, Fields>> = {
  [PROGRAM_ADOPTIONS]: ['status', 'program.user_id', 'updated_at'],
};

/**
 * Without statistics the planner assumes that a status is as selective as a client's id, and would
 * walk all open tasks to find those of one client.
 */
function assumedStatistics(fields: Fields): string {
  let rows = ASSUMED_ROWS;
  const perPrefix = fields.map((field) => {
    const isKey = field.endsWith('_id') && field !== 'company_id';
    rows = isKey && rows > ROWS_PER_KEY ? ROWS_PER_KEY : Math.ceil(rows / 2);
    return rows;
  });
  return [ASSUMED_ROWS, ...perPrefix].join(' ');
}

const fieldSql = (field: string): string =>
  field === 'id' || field === 'updated_at' ? field : `json_extract(data, '$.${field}')`;

function expressionIndex(table: TableName, fields: Fields): MirrorIndex {
  const name = expressionIndexName(table, fields);
  const prefix = EXPRESSION_INDEX_COLUMN_PREFIXES[name];
  const columns = [...(prefix ? [prefix] : []), ...fields.map(fieldSql)].join(', ');
  // Purges look up deleted rows by their links too; lists only ever show live ones.
  const isByLink = linkColumnsOf(table).some((link) => link === fields[0]);
  const predicate = EXPRESSION_INDEX_PREDICATES[name] ?? (isByLink ? '' : 'deleted_at IS NULL');
  return {
    name,
    sql: `CREATE INDEX "${name}" ON "${table}" (${columns})${predicate && ` WHERE ${predicate}`}`,
    ...(!isByLink && { statistics: assumedStatistics(fields) }),
  };
}

function localIndex(table: string, path: string): MirrorIndex {
  const name = expressionIndexName(table, [path]);
  return { name, sql: `CREATE INDEX "${name}" ON "${table}" (${fieldSql(path)})` };
}

function columnIndex(table: string, column: string): MirrorIndex {
  const name = `idx_${table}_${column}`;
  return { name, sql: `CREATE INDEX "${name}" ON "${table}" (${column})` };
}

export const indexesOf = (table: string): readonly MirrorIndex[] =>
  isTableName(table)
    ? [
        columnIndex(table, 'updated_at'),
        // "Not deleted" selects nearly every row. Unless told so, the planner prefers this index to one
        // on a client and walks the whole table through it.
        { ...columnIndex(table, 'deleted_at'), statistics: `${ASSUMED_ROWS} ${ASSUMED_ROWS}` },
        ...(EXPRESSION_INDEXES[table] ?? []).map((fields) => expressionIndex(table, fields)),
      ]
    : (LOCAL_INDEXES[table] ?? []).map((path) => localIndex(table, path));
