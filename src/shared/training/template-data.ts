/**
 * The `data` column of a workout template: its days, entries and progression rules. The mobile
 * app writes it too, so every level keeps the keys that it doesn't know.
 */

import {
  asArray,
  asRecord,
  isFiniteNumber,
  isRecord,
  isText,
  textOrNull,
  type UnknownRecord,
} from '../core/guards';
import { decodedDocument, isUnreadable, jsonRecord, jsonRecordOrNull } from '../core/json-column';
import { withMadeUpIds } from '../core/made-up-ids';
import { overlayOnWireRaw, WIRE_RAW, type WireRawCarrier } from '../core/wire-raw';
import { canonicalActivityType } from './activity-catalogue';
import { type EntryKind, normalizeEntryKind } from './activity-entry';
import { parsePrescription, serializePrescription } from './prescription';

/**
 * Each save writes this number over the stored one; the parsers here don't look at it.
 */
export const WORKOUT_TEMPLATE_DATA_VERSION = 1;

/**
 * An entry carries the stored object it was read from under `WIRE_RAW`, over which `writeEntry`
 * lays the known keys. A copy made by spreading keeps it; one built key by key would lose the keys
 * of other apps.
 */
export interface TemplateExerciseData extends WireRawCarrier {
  readonly id: string;
  readonly exercise_id: string | null;
  readonly order_index: number;
  readonly notes: string | null;
  /** In its stored form. */
  readonly prescription: UnknownRecord;
  /**
   * Decides which reference counts: the parser sets `exercise_id` to null for an activity, and
   * `activity_type` to null for everything else.
   */
  readonly kind: EntryKind;
  readonly activity_type: string | null;
  /** The machine. Only an entry of a client's plan has one. */
  readonly equipment_variant_id?: string | null;
}

export interface TemplateDayData extends WireRawCarrier {
  readonly id: string;
  readonly name: string;
  readonly day_index: number;
  readonly order_in_day: number;
  readonly rrule: string | null;
  /**
   * Missing when the stored day has no such key, so that a save doesn't add one; null when the
   * stored value isn't a list.
   */
  readonly specific_dates?: readonly string[] | null;
  readonly scheduled_time: string | null;
  readonly notes: string | null;
  readonly exercises: readonly TemplateExerciseData[];
}

export interface TemplateProgressionRuleData extends WireRawCarrier {
  readonly id: string;
  readonly name: string;
  readonly type: string;
  readonly config: UnknownRecord;
  readonly is_active: boolean;
  /** Null: the rule applies to every entry. */
  readonly exercise_id: string | null;
  readonly exercise_name: string | null;
}

/**
 * A made-up id is random, so two calls for the same stored object give different ones. The blob
 * parsers pass their lists through `withMadeUpIds` afterwards.
 */
const idOf = (stored: UnknownRecord) => textOrNull(stored.id) ?? crypto.randomUUID();
/**
 * Tests for a finite number and not for truthiness, so a stored 0 is kept.
 */
const numberOr = (value: unknown, fallback: number) => (isFiniteNumber(value) ? value : fallback);
const anyText = (value: unknown) => (isText(value) ? value : null);

export const defaultDayName = (dayIndex: number): string => `Workout ${dayIndex + 1}`;

/** Also reads a `workout_exercises` row, which has the same keys. */
export function parseTemplateEntry(value: unknown, position: number): TemplateExerciseData {
  // `position` is just the fallback for `order_index`: the third entry of a list gets 2 when it
  // has no number of its own.
  const stored = asRecord(value);
  // Settled first, since two keys below depend on it.
  const kind = normalizeEntryKind(stored.kind);
  return {
    [WIRE_RAW]: stored,
    id: idOf(stored),
    exercise_id: kind === 'activity' ? null : anyText(stored.exercise_id),
    order_index: numberOr(stored.order_index, position),
    notes: anyText(stored.notes),
    prescription: serializePrescription(parsePrescription(stored.prescription)),
    kind,
    activity_type: kind === 'activity' ? canonicalActivityType(stored.activity_type) : null,
  };
}

/** Also reads a `workouts` row. */
export function parseTemplateDay(value: unknown, position: number): TemplateDayData {
  // An empty name gets the default as well, so the first day of a list becomes "Workout 1".
  // `order_in_day` falls back to 0 and not to the position, which already serves as `day_index`.
  const stored = asRecord(value);
  // Decoded up front, because the value may be a list or its JSON text, and because undefined has
  // to leave the key out altogether. Items that aren't text are dropped from the list.
  const dates = decodedDocument(stored.specific_dates);
  return {
    [WIRE_RAW]: stored,
    id: idOf(stored),
    name: anyText(stored.name) || defaultDayName(position),
    day_index: numberOr(stored.day_index, position),
    order_in_day: numberOr(stored.order_in_day, 0),
    rrule: anyText(stored.rrule),
    ...(dates !== undefined && {
      specific_dates: Array.isArray(dates) ? dates.filter(isText) : null,
    }),
    scheduled_time: anyText(stored.scheduled_time),
    notes: anyText(stored.notes),
    exercises: asArray(stored.exercises).map(parseTemplateEntry),
  };
}

/**
 * Can answer null, where `parseTemplateData` returns a list in either case, so a caller can tell a
 * blob that gives no object from one without days.
 */
export const parseTemplateRoot = (blob: unknown): UnknownRecord | null => jsonRecordOrNull(blob);

/**
 * Days go first, since the id a day ends up with is passed on when its entries get theirs.
 */
export const parseTemplateData = (blob: unknown): TemplateDayData[] =>
  withMadeUpIds(asArray(jsonRecord(blob).workouts).map(parseTemplateDay)).map((day) => ({
    ...day,
    exercises: withMadeUpIds(day.exercises, day.id),
  }));

/** A rule without name or type is dropped, so that it never reaches a client's plan. */
export const parseTemplateProgressionRules = (blob: unknown): TemplateProgressionRuleData[] =>
  withMadeUpIds(
    asArray(jsonRecord(blob).progression_rules)
      .filter(isRecord)
      .flatMap((stored) => {
        // A name of spaces counts as missing, but a valid one is kept untrimmed. Only a stored
        // `false` makes a rule inactive, so one without `is_active` is active.
        const { name, type } = stored;
        if (!isText(name) || !name.trim() || !isText(type) || !type) return [];
        return {
          [WIRE_RAW]: stored,
          id: idOf(stored),
          name,
          type,
          config: jsonRecord(stored.config),
          is_active: stored.is_active !== false,
          exercise_id: anyText(stored.exercise_id),
          exercise_name: anyText(stored.exercise_name),
        };
      }),
  );

/**
 * Keys named here replace the stored ones, and undefined removes a key: an `activity_type` left on
 * an exercise is gone after a save. Keys not named here stay.
 */
function writeEntry(entry: TemplateExerciseData) {
  const { id, exercise_id, order_index, notes, kind } = entry;
  const isActivity = kind === 'activity';
  // Parsing can't carry a damaged text such as `{"sets":[{"re` through, so the stored value itself
  // is written back.
  const stored = entry[WIRE_RAW]?.prescription;
  return overlayOnWireRaw(entry, {
    id,
    exercise_id,
    order_index,
    notes,
    prescription: isUnreadable(stored) ? stored : entry.prescription,
    // A template from before entry kinds comes back unchanged.
    kind: isActivity || entry[WIRE_RAW]?.kind !== undefined ? kind : undefined,
    activity_type: isActivity ? entry.activity_type : undefined,
  });
}

/**
 * Numbers go out as they are: moving a day or an entry within its array doesn't change `day_index`
 * or `order_index`, so whoever reorders has to set them.
 */
function writeDay(day: TemplateDayData) {
  const { id, name, day_index, order_in_day, rrule, specific_dates, scheduled_time, notes } = day;
  return overlayOnWireRaw(day, {
    id,
    name,
    day_index,
    order_in_day,
    rrule,
    specific_dates,
    scheduled_time,
    notes,
    exercises: day.exercises.map(writeEntry),
  });
}

function writeRule(rule: TemplateProgressionRuleData) {
  const { id, name, type, config, is_active, exercise_id, exercise_name } = rule;
  return overlayOnWireRaw(rule, { id, name, type, config, is_active, exercise_id, exercise_name });
}

/** `previous` is the stored blob that days and rules were read from. */
export const serializeTemplateData = (
  days: readonly TemplateDayData[],
  progressionRules: readonly TemplateProgressionRuleData[] = [],
  previous?: unknown,
): UnknownRecord =>
  overlayOnWireRaw(
    { [WIRE_RAW]: jsonRecord(previous) },
    {
      version: WORKOUT_TEMPLATE_DATA_VERSION,
      progression_rules: progressionRules.length > 0 ? progressionRules.map(writeRule) : undefined,
      workouts: days.map(writeDay),
    },
  );

/**
 * An empty record takes every fallback of the parser: index 1 gives "Workout 2" with a fresh id,
 * no dates and no entries.
 */
export const newTemplateDay = (dayIndex: number): TemplateDayData => parseTemplateDay({}, dayIndex);

/**
 * `prescription` has to be in its stored form already, as it replaces the parsed one without
 * passing through the parser.
 */
export const newTemplateExercise = (
  exerciseId: string | null,
  orderIndex: number,
  prescription: UnknownRecord,
): TemplateExerciseData => ({
  ...parseTemplateEntry({}, orderIndex),
  exercise_id: exerciseId,
  prescription,
});

/**
 * Sets kind and type together, because `writeEntry` drops the type of anything but an activity.
 * `activityType` has to be in the catalogue's spelling; only the parser converts it.
 */
export const newTemplateActivity = (
  activityType: string,
  orderIndex: number,
  prescription: UnknownRecord,
): TemplateExerciseData => ({
  ...newTemplateExercise(null, orderIndex, prescription),
  kind: 'activity',
  activity_type: activityType,
});

/**
 * Neither `name` nor `type` may be blank: such a rule would be written, then dropped by the next
 * read.
 */
export const newTemplateProgressionRule = (
  name: string,
  type: string,
  config: UnknownRecord,
  exerciseId: string | null,
  exerciseName: string | null = null,
): TemplateProgressionRuleData => ({
  id: crypto.randomUUID(),
  name,
  type,
  config,
  is_active: true,
  exercise_id: exerciseId,
  exercise_name: exerciseName,
});
