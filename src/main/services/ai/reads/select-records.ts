import { requireInput } from '@shared/ai/ai-error';
import { type AiDomain, DOMAIN_SOURCES } from '@shared/ai/domain-sources';
import { compareText } from '@shared/core/compare-text';
import { isOneOf, isText, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { todayInZone, workoutDayBy } from '@shared/days/client-day';
import { firstInstantOfDay } from '@shared/days/zoned-clock';
import { dayKeyFnFor } from '@shared/metrics/day-keys';
import { allKeysFor } from '@shared/metrics/keys';
import { wholeOf } from '@shared/sdk/schema/references';
import { key } from '../digests';
import { filterInTurns } from './in-turns';
import type { AiReadSession, AiRecord } from './read-session';
import { shownRecords } from './shown-rows';

export interface Period {
  readonly kind: 'date' | 'instant';
  readonly from: string;
  readonly to_exclusive: string;
}

export interface Selection {
  readonly period?: Period | undefined;
  readonly filters?: UnknownRecord | undefined;
  readonly entity_types?: readonly string[] | undefined;
  /** The key of a row: it and its parts, without what was done about them. */
  readonly owner?: string | undefined;
}

/** What is ticked off on the next morning counts on its day, as on the screens. */
const DATE_FIELDS = [
  ...['measured_at', 'performed_at', 'started_at', 'scheduled_date', 'override_date', 'log_date'],
  ...['completed_at', 'entry_date', 'start_date', 'date'],
  ...['submitted_at', 'swapped_at', 'uploaded_at', 'created_at'],
];
const FILTER_FIELDS = ['status', 'type', 'metric_key'];

export function isInPeriod(
  row: UnknownRecord,
  { kind, from, to_exclusive }: Period,
  zone: string,
): boolean {
  const field = DATE_FIELDS.find((name) => row[name]) ?? '';
  const value = row[field];
  if (!isText(value)) return true;
  // A day may arrive as its UTC midnight, which is the evening before in America.
  const stored = field.endsWith('date') ? value.slice(0, 10) : null;
  if (kind === 'date') {
    const day =
      field === 'started_at'
        ? workoutDayBy(todayInZone(zone), textOrNull(row.scheduled_date), value, zone)
        : (stored ?? dayKeyFnFor(textOrNull(row.metric_key) ?? '', zone)(value));
    return day !== null && day >= from && day < to_exclusive;
  }
  const time = stored ? firstInstantOfDay(stored, zone).getTime() : Date.parse(value);
  return time >= Date.parse(from) && time < Date.parse(to_exclusive);
}

function filtered(all: readonly AiRecord[], field: string, value: unknown) {
  requireInput(
    isOneOf(FILTER_FIELDS, field),
    'Dieser Filter wird für diesen Bereich nicht unterstützt.',
  );
  requireInput(
    all.length === 0 || all.some(({ row }) => field in row),
    'Dieser Filter gehört nicht zum Datenbereich.',
  );
  // Rows spell one metric in several ways, which the screens join.
  const spellings = field === 'metric_key' && isText(value) ? allKeysFor(value) : [value];
  return filterInTurns(all, ({ row }) => spellings.some((each) => each === row[field]));
}

/** Tells of each record whether it has the owner's key, or is a part of what has it. */
export const isWithin = (owner: string, all: readonly AiRecord[]) => {
  const rows = new Map(all.map(({ row }) => [key(row), row]));
  const within = (table: string, row: UnknownRecord): boolean => {
    const whole = wholeOf(table);
    const parent = whole && rows.get(String(row[whole.column]));
    return key(row) === owner || (parent !== undefined && within(whole?.table ?? '', parent));
  };
  return ({ table, row }: AiRecord) => within(table, row);
};

/** A domain's records within a period and filters, in an order that paging can rely on. */
export async function records(
  reads: AiReadSession,
  domain: AiDomain,
  { period, filters = {}, entity_types, owner }: Selection,
) {
  const tables: readonly string[] = DOMAIN_SOURCES[domain].map(({ table }) => table);
  // Nothing found under a wrong name would read as nothing planned.
  requireInput(
    tables.length === 0 || (entity_types ?? []).every((name) => tables.includes(name)),
    `entity_types: In diesem Bereich gibt es ${tables.join(', ')}.`,
  );
  const dataset = await reads.dataset(domain);
  let selected = shownRecords(dataset.records, reads.context);
  if (period) {
    const zone = (await reads.timeZone()) ?? 'UTC';
    const rows = new Map(selected.map(({ row }) => [key(row), row]));
    // The sets of a session count with it, whenever they were entered.
    const datedRow = (row: UnknownRecord): UnknownRecord => {
      const { workout_session_id: session, workout_session_exercise_id: entry = session } = row;
      const whole = rows.get(String(entry));
      return whole ? datedRow(whole) : row;
    };
    selected = await filterInTurns(selected, ({ row }) => isInPeriod(datedRow(row), period, zone));
  }
  if (entity_types) selected = selected.filter(({ table }) => entity_types.includes(table));
  if (owner) selected = selected.filter(isWithin(owner, dataset.records));
  for (const [field, value] of Object.entries(filters))
    selected = await filtered(selected, field, value);
  const rows = selected.toSorted(
    (a, b) => compareText(a.table, b.table) || compareText(key(a.row), key(b.row)),
  );
  return { dataset, rows };
}
