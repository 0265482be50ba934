import { isText, isUuid, type UnknownRecord } from '@shared/core/guards';
import type { ColumnKind } from '@shared/sdk/generated/table-definition';
import { type Column, type TableName, tableColumns } from '@shared/sdk/generated/tables';
import { isCalendarDay, parseInstant } from '../clock';
import { definitionOf } from '../tables/database';
import { MutationRefusal } from './mutation';

/** A civil date, also written as its midnight in UTC. */
const DAY = /^\d{4}-\d\d-\d\d(T00:00:00(\.0+)?Z)?$/;

const isNumeric = (value: unknown) =>
  typeof value === 'number' || (isText(value) && value !== '' && Number.isFinite(Number(value)));
const FITS: Readonly<Record<ColumnKind, (value: unknown) => boolean>> = {
  uuid: isUuid,
  text: isText,
  instant: (value) => parseInstant(value) !== null,
  day: (value) => isText(value) && DAY.test(value) && isCalendarDay(value.slice(0, 10)),
  number: (value) => typeof value === 'number',
  decimal: isNumeric,
  boolean: (value) => typeof value === 'boolean',
  list: Array.isArray,
  json: () => true,
};

/** Text columns that are enumerations on the server. */
const CHOICES: Readonly<Record<string, readonly unknown[]>> = {
  'task_generators.schedule_type': ['recurring', 'triggered'],
};

/** What the server sets itself. */
const OWN: ReadonlySet<string> = new Set(['updated_at', 'sync_version']);

/**
 * Refuses a payload with columns that the table doesn't have or values of another kind, and returns
 * what is to be written.
 */
export function checkColumns(
  table: TableName,
  payload: UnknownRecord,
  creates: boolean,
): UnknownRecord {
  const columns = tableColumns.get(table);
  // Child rows only travel inside their parent; they are written to tables of their own.
  const embedded = definitionOf(table).embeds ?? {};
  const given = Object.entries(payload).filter(([name]) => !Object.hasOwn(embedded, name));
  if (columns) {
    const byName = new Map(columns.map((column) => [column.name, column]));
    for (const [name, value] of given) checkValue(table, byName.get(name), name, value);
    const missing = columns.find(
      ({ name, required }) => required && !OWN.has(name) && isMissing(payload, name, creates),
    );
    if (missing) {
      throw new MutationRefusal('missing_required_field', `${table}.${missing.name} is required`);
    }
  }
  return Object.fromEntries(given.filter(([name]) => !OWN.has(name)));
}

const isMissing = (payload: UnknownRecord, name: string, creates: boolean) =>
  creates ? (payload[name] ?? null) === null : payload[name] === null;

function checkValue(table: string, column: Column | undefined, name: string, value: unknown): void {
  if (!column) throw new MutationRefusal('validation_error', `${table} has no column "${name}"`);
  if (value === null) return;
  const { kind, maxLength } = column;
  if (!FITS[kind](value)) {
    throw new MutationRefusal('validation_error', `${table}.${name} must be of the kind ${kind}`);
  }
  if (CHOICES[`${table}.${name}`]?.includes(value) === false) {
    throw new MutationRefusal('validation_error', `${table}.${name} has no value "${value}"`);
  }
  if (maxLength !== undefined && isText(value) && value.length > maxLength) {
    throw new MutationRefusal('validation_error', `${table}.${name} is longer than ${maxLength}`);
  }
}
