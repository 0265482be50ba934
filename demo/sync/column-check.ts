import { isRecord, isText, isUuid, parseJson, type UnknownRecord } from '@shared/core/guards';
import { HABIT_KINDS, HABIT_SCHEDULE_KINDS } from '@shared/habits/vocabulary';
import type { ColumnKind } from '@shared/sdk/schema/table-definition';
import { type Column, type TableName, tableColumns } from '@shared/sdk/schema/tables';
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
const CHOICES: Readonly<Record<string, readonly string[]>> = {
  'habits.kind': HABIT_KINDS,
  'habits.schedule_kind': HABIT_SCHEDULE_KINDS,
  'task_generators.schedule_type': ['recurring', 'triggered'],
};

/** Where the server fills in what is left out, and takes no null. */
const FILLED = ['supplement_plan_items.rrule_string', 'workouts.specific_dates'];

const TIME = /^([01]\d|2[0-3]):[0-5]\d(:[0-5]\d)?$/;

const isTime = (item: unknown) => isText(item) && TIME.test(item);

/** Columns that hold a list in every table that has them, with what its items are. */
const ITEMS: Readonly<Record<string, (item: unknown) => boolean>> = {
  weekdays: (item) => /^[1-7]$/.test(String(item)),
  scheduled_times: isTime,
  specific_dates: (item) =>
    isRecord(item) ? FITS.day(item.date) && isTime(item.time ?? '00:00') : FITS.day(item),
};

/** A list travels as it is, as JSON or as text in braces. */
function itemsOf(value: unknown): unknown {
  if (!isText(value)) return value;
  const inner = /^\{(.*)\}$/.exec(value)?.[1];
  return inner === undefined ? parseJson(value) : inner.split(/[",]+/).filter(Boolean);
}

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

function checkValue(
  table: TableName,
  column: Column | undefined,
  name: string,
  value: unknown,
): void {
  if (!column) throw new MutationRefusal('validation_error', `${table} has no column "${name}"`);
  if (value === null && FILLED.includes(`${table}.${name}`)) {
    throw new MutationRefusal('missing_required_field', `${table}.${name} is required`);
  }
  if (value === null) return;
  const { kind, maxLength } = column;
  if (!FITS[kind](value)) {
    throw new MutationRefusal('validation_error', `${table}.${name} must be of the kind ${kind}`);
  }
  const fits = ITEMS[name];
  const items = fits && itemsOf(value);
  if (fits && !(Array.isArray(items) && items.every(fits))) {
    throw new MutationRefusal('validation_error', `${table}.${name} is no list of its kind`);
  }
  const choices = CHOICES[`${table}.${name}`] ?? definitionOf(table).words?.[name];
  if (choices && !choices.includes(String(value))) {
    throw new MutationRefusal('validation_error', `${table}.${name} has no value "${value}"`);
  }
  if (maxLength !== undefined && isText(value) && value.length > maxLength) {
    throw new MutationRefusal('validation_error', `${table}.${name} is longer than ${maxLength}`);
  }
}
