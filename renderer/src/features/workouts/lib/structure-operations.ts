/*
 * Offers the edits of a workout structure without holding the structure itself. The caller
 * supplies `edit`, and each operation hands it a function that makes the next structure from the
 * present one. Edits are nested: a change to an entry goes through its day, and a change to a day
 * through the list of days. Nothing is altered in place, so whatever an edit doesn't touch keeps
 * its identity. Operations that add a day or an entry also return its id.
 */
import { arrayMove } from '@dnd-kit/sortable';
import type { UnknownRecord } from '@shared/core/guards';
import { withActivityChoice } from '@shared/training/activity-entry';
import { withoutLoads } from '@shared/training/set-metrics';
import {
  newTemplateActivity,
  newTemplateDay,
  newTemplateExercise,
  newTemplateProgressionRule,
  type TemplateDayData,
  type TemplateExerciseData,
  type TemplateProgressionRuleData,
} from '@shared/training/template-data';
import { nextIndex } from './plan-rows';

/** A template or a client's plan as the editor holds it. */
export interface WorkoutStructure {
  readonly name: string;
  readonly description: string | null;
  readonly days: readonly TemplateDayData[];
  /** A template's own. The rules of a plan are rows, and are written at once. */
  readonly rules: readonly TemplateProgressionRuleData[];
  /** The stored blob of a template. */
  readonly root: UnknownRecord | null;
}

type Change<T> = (value: T) => T;

/**
 * Without an id a random one is made. An empty or null name leaves the one that `newTemplateDay`
 * gives.
 */
export interface NewDay {
  readonly id?: string;
  readonly name?: string | null;
  readonly rrule?: string | null;
}

/** Only a changed entry gets a new object: the others aren't drawn again. */
const changed = <T extends { readonly id: string }>(
  items: readonly T[],
  id: string,
  change: Change<T>,
) => items.map((item) => (item.id === id ? change(item) : item));

const without = <T extends { readonly id: string }>(items: readonly T[], id: string) =>
  items.filter((item) => item.id !== id);

/**
 * Moves by position in the list, then numbers the entries from 0. One whose number is right
 * already stays the same object: with a, b and c at 0, 1 and 2, moving a to 1 renews a and b, but
 * not c.
 */
export const reorderExercises = (
  entries: readonly TemplateExerciseData[],
  fromIndex: number,
  toIndex: number,
): TemplateExerciseData[] =>
  arrayMove([...entries], fromIndex, toIndex).map((entry, order_index) =>
    entry.order_index === order_index ? entry : { ...entry, order_index },
  );

/** Everything that can be done to a structure. An unknown id changes nothing. */
export function structureOperations(edit: (change: Change<WorkoutStructure>) => void) {
  // Merges into the structure that `edit` passes in, not into one remembered here, so edits that
  // follow each other build on one another.
  const set = (fields: Partial<WorkoutStructure>) =>
    edit((structure) => ({ ...structure, ...fields }));
  const editDays = (change: Change<WorkoutStructure['days']>) =>
    edit((structure) => ({ ...structure, days: change(structure.days) }));
  const editRules = (change: Change<WorkoutStructure['rules']>) =>
    edit((structure) => ({ ...structure, rules: change(structure.rules) }));
  const setDay = (dayId: string, fields: Partial<TemplateDayData>) =>
    editDays((days) => changed(days, dayId, (day) => ({ ...day, ...fields })));
  const editEntries = (dayId: string, change: Change<TemplateDayData['exercises']>) =>
    editDays((days) =>
      changed(days, dayId, (day) => ({ ...day, exercises: change(day.exercises) })),
    );
  const editEntry = (dayId: string, entryId: string, change: Change<TemplateExerciseData>) =>
    editEntries(dayId, (entries) => changed(entries, entryId, change));
  // The fields replace the entry's own as a whole. Nothing inside them is merged.
  const setEntry = (dayId: string, entryId: string, fields: Partial<TemplateExerciseData>) =>
    editEntry(dayId, entryId, (entry) => ({ ...entry, ...fields }));

  // Adds an entry at the end of a day. The id comes from the caller and is returned even if no day
  // matches `dayId`, in which case nothing is added.
  function append(
    dayId: string,
    id: string,
    create: (orderIndex: number) => TemplateExerciseData,
  ): string {
    // The index is worked out inside the edit, from the numbers in use and not from their count,
    // because removing an entry leaves a gap. `id` stands last so that it wins over one that
    // `create` may set.
    editEntries(dayId, (entries) => [
      ...entries,
      { ...create(nextIndex(entries.map((entry) => entry.order_index))), id },
    ]);
    return id;
  }

  return {
    rename: (name: string) => set({ name }),
    describe: (description: string | null) => set({ description }),

    // The id is settled before the edit, so it can be returned without waiting for the new
    // structure.
    addDay({ id = crypto.randomUUID(), name, rrule = null }: NewDay = {}): string {
      editDays((days) => [
        ...days,
        {
          ...newTemplateDay(nextIndex(days.map((day) => day.day_index))),
          id,
          rrule,
          ...(name && { name }),
        },
      ]);
      return id;
    },
    renameDay: (dayId: string, name: string) => setDay(dayId, { name }),
    // The exercises go with their day, as they are nested in it. The days that remain keep their
    // `day_index`.
    deleteDay: (dayId: string) => editDays((days) => without(days, dayId)),
    /** It takes the place of fixed dates, which `before` gives back when there is no rule again. */
    setDayRrule: (dayId: string, rrule: string | null, before?: TemplateDayData) =>
      editDays((days) =>
        changed(days, dayId, (day) => ({
          ...day,
          rrule,
          ...(day.specific_dates && {
            specific_dates: rrule ? [] : (before ?? day).specific_dates,
          }),
        })),
      ),
    setDayScheduledTime: (dayId: string, scheduled_time: string | null) =>
      setDay(dayId, { scheduled_time }),

    addExercise: (
      dayId: string,
      exerciseId: string | null,
      prescription: UnknownRecord,
      entryId: string = crypto.randomUUID(),
    ) => append(dayId, entryId, (index) => newTemplateExercise(exerciseId, index, prescription)),
    addActivity: (
      dayId: string,
      activityType: string,
      prescription: UnknownRecord,
      entryId: string = crypto.randomUUID(),
    ) => append(dayId, entryId, (index) => newTemplateActivity(activityType, index, prescription)),
    /** Whoever has mistaken the type, and puts it right, loses nothing. */
    setActivityType: (dayId: string, entryId: string, activity_type: string) =>
      editEntry(dayId, entryId, ({ prescription: former, ...entry }) => {
        // Needs the old type as well as the new one, so it reads `entry.activity_type` before the
        // line below replaces it.
        const prescription = withActivityChoice(former, entry.activity_type, activity_type);
        return { ...entry, activity_type, prescription };
      }),
    /**
     * Between kilograms the loads stay. Else it becomes an entry of its own: what single days ask for, and
     * what is suggested next, was meant for the other machine.
     */
    setMachine: (
      dayId: string,
      entryId: string,
      equipment_variant_id: string | null,
      inKilograms: boolean,
    ) =>
      editEntry(dayId, entryId, (entry) => ({
        ...entry,
        equipment_variant_id,
        ...(!inKilograms && {
          id: crypto.randomUUID(),
          prescription: withoutLoads(entry.prescription),
        }),
      })),
    // Takes the complete prescription. To change only its sets, spread the parsed old one first,
    // or the rest of it is lost.
    updateExercisePrescription: (dayId: string, entryId: string, prescription: UnknownRecord) =>
      setEntry(dayId, entryId, { prescription }),
    updateExerciseNotes: (dayId: string, entryId: string, notes: string | null) =>
      setEntry(dayId, entryId, { notes }),
    // The others keep their `order_index`. The gap closes with the next reordering, which numbers
    // anew.
    removeExercise: (dayId: string, entryId: string) =>
      editEntries(dayId, (entries) => without(entries, entryId)),
    // Both are positions in the list, which after a removal may differ from the `order_index` of
    // an entry.
    reorderDayExercises: (dayId: string, fromIndex: number, toIndex: number) =>
      editEntries(dayId, (entries) => reorderExercises(entries, fromIndex, toIndex)),

    addProgressionRule: (...rule: Parameters<typeof newTemplateProgressionRule>) =>
      editRules((rules) => [...rules, newTemplateProgressionRule(...rule)]),
    // Flips what the rule holds when the edit runs, so toggling twice brings back the first state.
    toggleProgressionRule: (ruleId: string) =>
      editRules((rules) =>
        changed(rules, ruleId, (rule) => ({ ...rule, is_active: !rule.is_active })),
      ),
    deleteProgressionRule: (ruleId: string) => editRules((rules) => without(rules, ruleId)),
  };
}

/**
 * Inferred from the object returned above, so a new operation becomes part of it by itself.
 */
export type StructureOperations = ReturnType<typeof structureOperations>;
