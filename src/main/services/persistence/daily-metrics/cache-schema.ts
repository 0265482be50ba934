import { DAILY_MIRROR_SOURCES } from '@shared/metrics/daily-mirror';
import { DAILY_READ_VIEW } from './read-rewrite';

/** Names of the private tables, which hold the caches of every account and company side by side. */
export const ROWS = '_metric_daily_rows';
export const COVERAGE = '_metric_daily_coverage';
export const DENIALS = '_metric_daily_denials';
export const ACCESS = '_metric_daily_access';
/** Row 0 names the one scope whose cache is visible to queries. */
export const CONTEXT = '_metric_daily_context';

/** One client as one viewer sees them in one company, and one metric of that client. */
export const OF_SUBJECT = 'actor = ? AND company = ? AND subject = ?';
export const OF_KEY = `${OF_SUBJECT} AND metric_key = ?`;

const field = (name: string, row = ''): string => `json_extract(${row}data, '$.${name}')`;

export const CREATE_TABLES = `
  CREATE TABLE IF NOT EXISTS ${ROWS} (
    id TEXT NOT NULL, actor TEXT NOT NULL, company TEXT NOT NULL, subject TEXT NOT NULL,
    metric_key TEXT NOT NULL, day TEXT NOT NULL, data TEXT NOT NULL, updated_at TEXT NOT NULL,
    deleted_at TEXT, _indexed_at TEXT DEFAULT (datetime('now')),
    PRIMARY KEY (actor, company, id));
  CREATE INDEX IF NOT EXISTS ${ROWS}_scope ON ${ROWS} (actor, company, subject, metric_key, day);
  CREATE INDEX IF NOT EXISTS ${ROWS}_user_measured ON ${ROWS}
    (actor, company, deleted_at, ${field('user_id')}, ${field('measured_at')});
  CREATE INDEX IF NOT EXISTS ${ROWS}_user_key_measured ON ${ROWS}
    (actor, company, deleted_at, ${field('user_id')}, ${field('metric_key')}, ${field('measured_at')});
  CREATE INDEX IF NOT EXISTS ${ROWS}_size ON ${ROWS} (octet_length(data));
  CREATE TABLE IF NOT EXISTS ${COVERAGE} (
    id TEXT PRIMARY KEY, actor TEXT NOT NULL, company TEXT NOT NULL, subject TEXT NOT NULL,
    metric_key TEXT NOT NULL, from_day TEXT NOT NULL, to_day TEXT NOT NULL,
    utc_start TEXT NOT NULL, utc_end TEXT NOT NULL, as_of TEXT NOT NULL, timezone TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS ${COVERAGE}_scope ON ${COVERAGE} (actor, company, subject, metric_key);
  CREATE TABLE IF NOT EXISTS ${DENIALS} (
    actor TEXT NOT NULL, company TEXT NOT NULL, subject TEXT NOT NULL, metric_key TEXT NOT NULL,
    as_of TEXT NOT NULL, PRIMARY KEY (actor, company, subject, metric_key));
  CREATE TABLE IF NOT EXISTS ${ACCESS} (
    actor TEXT NOT NULL, company TEXT NOT NULL, subject TEXT NOT NULL, touched INTEGER NOT NULL,
    PRIMARY KEY (actor, company, subject));
  CREATE TABLE IF NOT EXISTS ${CONTEXT} (id INTEGER PRIMARY KEY, actor TEXT, company TEXT);
`;

/** Whether the active scope's cache covers a raw row's client, key and company. */
const concerns = (table: string): string => `
  EXISTS (SELECT 1 FROM ${CONTEXT} AS context JOIN ${table} AS held
    ON held.actor = context.actor AND held.company = context.company
    WHERE context.id = 0
      AND held.subject = ${field('user_id', 'entry.')}
      AND held.metric_key = ${field('metric_key', 'entry.')}
      AND held.company = ${field('company_id', 'entry.')}`;

const stamp = `qvd_daily_stamp(${field('measured_at', 'entry.')})`;
const sensorSources = DAILY_MIRROR_SOURCES.map((source) => `'${source}'`).join(', ');

/** Condition on the column `data`: the row comes from a sensor source. */
export const IS_SENSOR_ROW = `${field('source_type')} IN (${sensorSources})`;

/**
 * The raw rows without those that the server withholds and those that a certified range replaces,
 * then the cached days. Negated row numbers keep the two halves apart.
 */
export const CREATE_READ_VIEW = `CREATE VIEW ${DAILY_READ_VIEW} AS
  SELECT entry._rowid_ AS _rowid_, entry._rowid_ AS rowid, entry.id AS id, entry.data AS data,
    entry.updated_at AS updated_at, entry.deleted_at AS deleted_at, entry._indexed_at AS _indexed_at
  FROM metric_entries AS entry
  WHERE NOT ${concerns(DENIALS)})
    AND NOT (coalesce(${field('source_type', 'entry.')}, '') IN (${sensorSources})
      AND ${concerns(COVERAGE)}
      AND ${stamp} >= held.utc_start AND ${stamp} < held.utc_end))
  UNION ALL
  SELECT -cached._rowid_, -cached._rowid_, cached.id, cached.data,
    cached.updated_at, cached.deleted_at, cached._indexed_at
  FROM ${CONTEXT} AS context JOIN ${ROWS} AS cached
    ON cached.actor = context.actor AND cached.company = context.company
  WHERE context.id = 0`;
