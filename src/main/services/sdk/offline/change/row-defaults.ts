import { isText, textOrNull } from '@shared/core/guards';
import { extractLocalizedNameMap } from '@shared/exercises/exercise-columns';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { joinName } from '@shared/people/display-name';
import { wholeOf } from '@shared/sdk/schema/references';
import { tableColumnAllowSets, tableColumns } from '@shared/sdk/schema/tables';
import { joinFacts } from '@shared/text/join-facts';
import type { Language } from '@shared/text/language';
import type { MirrorRow } from '../../../persistence/sdk-storage';

/** Columns that the server alone writes; sending them could only be refused or ignored. */
const SERVER_OWNED_PUSH_COLUMNS: Readonly<Record<string, readonly string[]>> = {
  profiles: ['reliability_score', 'reliability_last_calculated_at', 'token_epoch'],
};

const SERVER_OWNED_EVERYWHERE: ReadonlySet<string> = new Set(['sync_version']);

const ALWAYS_KEEP_PAYLOAD_KEYS: ReadonlySet<string> = new Set([
  'id',
  'created_at',
  'updated_at',
  'deleted_at',
]);

/** The part of a row that the server accepts for this table. */
export function filterPayloadToColumns(table: string, payload: MirrorRow): MirrorRow {
  const allowed = tableColumnAllowSets.get(table);
  const owned = SERVER_OWNED_PUSH_COLUMNS[table] ?? [];
  return Object.fromEntries(
    Object.entries(payload).filter(
      ([column]) =>
        !owned.includes(column) &&
        !SERVER_OWNED_EVERYWHERE.has(column) &&
        (!allowed || allowed.has(column) || ALWAYS_KEEP_PAYLOAD_KEYS.has(column)),
    ),
  );
}

/** The fields of a write that would be neither sent nor read back, unless that is intended. */
export function unknownColumns(table: string, fields: MirrorRow): string[] {
  const allowed = tableColumnAllowSets.get(table);
  if (!allowed) return [];
  const owned = SERVER_OWNED_PUSH_COLUMNS[table] ?? [];
  return Object.keys(fields).filter(
    (name) =>
      fields[name] !== undefined &&
      !allowed.has(name) &&
      !ALWAYS_KEEP_PAYLOAD_KEYS.has(name) &&
      !owned.includes(name),
  );
}

const DATE_NAME = /(_at|_date|_on|^date_.+)$/;

/** A cleared date field of a form arrives as an empty string, which no date column accepts. */
export function coerceEmptyDatesToNull(table: string, fields: MirrorRow): void {
  const columns = tableColumns.get(table);
  const dates = columns
    ? columns.filter(({ kind }) => kind === 'day' || kind === 'instant').map(({ name }) => name)
    : Object.keys(fields).filter((name) => DATE_NAME.test(name));
  for (const name of dates) if (fields[name] === '') fields[name] = null;
}

/** A table without known columns takes the stamps of every table, but no owner. */
const hasColumn = (table: string, column: string, whenUnknown: boolean): boolean =>
  tableColumnAllowSets.get(table)?.has(column) ?? whenUnknown;

type ReadRow = (table: string, id: string) => MirrorRow | null;

export function parentOf(table: string, row: MirrorRow, read: ReadRow): MirrorRow | null {
  const whole = wholeOf(table);
  const id = whole && textOrNull(row[whole.column]);
  return id ? read(whole.table, id) : null;
}

const clientOfContract = (contractId: unknown, read: ReadRow): string | null => {
  const id = textOrNull(contractId);
  return id ? textOrNull(read('client_contracts', id)?.client_id) : null;
};

/** Whose record a row is. Made where its contract wasn't known, a plan names its author instead. */
export function clientOf(table: string, row: MirrorRow, read: ReadRow): string | null {
  const parent = parentOf(table, row, read);
  return (
    clientOfContract(row.client_contract_id, read) ??
    (parent && clientOf(wholeOf(table)?.table ?? '', parent, read)) ??
    textOrNull(row.user_id) ??
    textOrNull(row.client_id) ??
    textOrNull(row.assigned_to)
  );
}

/** What a row is called. A custom field's value is known by the field, a planned run by its workout. */
export function nameOf(row: MirrorRow | null, read: ReadRow): string | null {
  const nameIn = (table: string, id: unknown) =>
    isText(id) ? nameOf(read(table, id), read) : null;
  return (
    ['name', 'full_name', 'title', 'display_name', 'source_template_name']
      .map((column) => textOrNull(row?.[column]))
      .find(Boolean) ??
    nameIn('custom_field_definitions', row?.field_definition_id) ??
    nameIn('workouts', row?.workout_id)
  );
}

/** What people recognise a row by: what it is called, and whose it is unless it is `self`'s. */
export function aboutRow(
  table: string,
  row: MirrorRow,
  read: ReadRow,
  self: string | null,
  language: Language,
): string {
  // Of a supervision, whose trainer it is about.
  const person = clientOf(table, row, read) ?? textOrNull(row.trainer_id);
  const profile = person && person !== self ? read('profiles', person) : null;
  const named = read('exercises', textOrNull(row.exercise_id) ?? '') ?? row;
  const name = nameOf(named, read) ?? '';
  const nameI18n = extractLocalizedNameMap(named.j_name_i18n);
  return joinFacts(
    exerciseDisplayName({ name, nameI18n }, language),
    joinName(profile?.first_name, profile?.last_name),
  );
}

export interface RowAuthor {
  readonly userId: string | null;
  readonly companyId: string | null;
}

/** Fills in what the server expects of a new row: who made it, for which company and client. */
export function withOwners(
  table: string,
  given: MirrorRow,
  { userId, companyId }: RowAuthor,
  read: ReadRow,
): MirrorRow {
  const row = { ...given };
  if (userId && hasColumn(table, 'created_by', true)) row.created_by = userId;
  if (hasColumn(table, 'company_id', true)) row.company_id = companyId;
  if (table === 'exercises' && row.company_id) {
    row.user_id = null;
  } else if (!row.user_id && hasColumn(table, 'user_id', false)) {
    row.user_id = clientOf(table, row, read) ?? userId;
  }
  return row;
}
