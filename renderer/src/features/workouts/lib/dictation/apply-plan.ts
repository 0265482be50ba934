/** Turns a reviewed draft into the steps that an editor carries out. */

import { resolveActivityType } from '@shared/training/activity-catalogue';
import { defaultActivityPrescription, type EntryKind } from '@shared/training/activity-entry';
import {
  type DictationDraft,
  type DictationEntry,
  type DictationPlan,
  type PlanDictationSetSpec,
  serializeDictationPlan,
} from '@shared/training/dictation-draft';
import { type ExercisePrescription, parsePrescription } from '@shared/training/prescription';
import { defaultPrescription } from '../plan-rows';

/**
 * A new day has no stored id yet, so it is named by its id in the draft; `resolveDayTarget`
 * translates that once the day is created.
 */
export type DictationDayTarget =
  | { readonly kind: 'existing'; readonly dayId: string }
  | { readonly kind: 'new'; readonly ref: string };

interface EntryStep {
  readonly day: DictationDayTarget;
  readonly entryRef: string;
  readonly prescription: ExercisePrescription;
  readonly notes: string | null;
}

export type DictationApplyStep =
  | {
      readonly op: 'addDay';
      readonly ref: string;
      readonly name: string | null;
      readonly rrule: string | null;
    }
  | (EntryStep & { readonly op: 'addExercise'; readonly exerciseId: string })
  | (EntryStep & { readonly op: 'addActivity'; readonly activityType: string });

/**
 * The draft's id and the request that reports which exercises were chosen and which part of the
 * plan was applied.
 */
export interface DictationOutcome {
  readonly draftId: string;
  readonly request: {
    readonly choices: readonly { readonly spoken_name: string; readonly exercise_id: string }[];
    readonly applied_plan: DictationPlan;
  };
}

export interface DictationApplyPlan {
  readonly steps: readonly DictationApplyStep[];
  readonly unresolvedEntryIds: readonly string[];
  readonly outcome?: DictationOutcome;
}

/**
 * Blank text counts as none: "  " becomes null.
 */
const trimmed = (text: string | null) => text?.trim() || null;

/**
 * An entry dictated without sets gets the default prescription of its kind, not an empty one.
 */
export function setSpecsToPrescription(
  sets: readonly PlanDictationSetSpec[],
  kind: EntryKind,
): ExercisePrescription {
  if (sets.length === 0)
    return kind === 'activity' ? defaultActivityPrescription() : defaultPrescription();
  return parsePrescription({
    sets: sets.map((set) => ({ ...set, reps: set.reps_max ?? set.reps })),
  });
}

/**
 * An unmatched entry gives null even if its resolution still carries an exercise id.
 */
export const resolvedExerciseId = ({ resolution }: DictationEntry): string | null =>
  resolution.status === 'unmatched' ? null : resolution.exercise_id;

/**
 * Returns null when the entry can't be carried out: an activity whose type isn't in the catalogue,
 * or an exercise without a resolved id. The caller lists such entries as unresolved.
 */
function entryStep(entry: DictationEntry, day: DictationDayTarget): DictationApplyStep | null {
  const step = {
    day,
    entryRef: entry.id,
    prescription: setSpecsToPrescription(entry.sets, entry.kind),
    notes: trimmed(entry.notes),
  };
  if (entry.kind === 'activity') {
    const type = resolveActivityType(entry.activity_type);
    return type ? { op: 'addActivity', ...step, activityType: type.key } : null;
  }
  const exerciseId = resolvedExerciseId(entry);
  return exerciseId ? { op: 'addExercise', ...step, exerciseId } : null;
}

/**
 * Walks the draft in order and puts a new day's `addDay` step before the steps of its entries,
 * which need the created day's id. Nothing is written here, so it can also be called just to check
 * a draft.
 */
export function buildDictationApplyPlan(
  plan: DictationPlan,
  { existingDayIds }: { existingDayIds: ReadonlySet<string> },
): DictationApplyPlan {
  const steps: DictationApplyStep[] = [];
  const unresolvedEntryIds: string[] = [];
  for (const { id: ref, existing_day_id: dayId, name, rrule, entries } of plan.days) {
    // A day without entries is skipped before its `addDay` step, so no blank day is created.
    if (entries.length === 0) continue;
    // The entries of a day that has vanished meanwhile go into a new one.
    const exists = dayId !== null && existingDayIds.has(dayId);
    if (!exists) steps.push({ op: 'addDay', ref, name: trimmed(name), rrule: trimmed(rrule) });
    for (const entry of entries) {
      const step = entryStep(entry, exists ? { kind: 'existing', dayId } : { kind: 'new', ref });
      if (step) steps.push(step);
      else unresolvedEntryIds.push(entry.id);
    }
  }
  return { steps, unresolvedEntryIds };
}

/**
 * Null means that the new day hasn't been created, or isn't in the given map.
 */
export const resolveDayTarget = (
  target: DictationDayTarget,
  createdDayIds: ReadonlyMap<string, string>,
): string | null =>
  target.kind === 'existing' ? target.dayId : (createdDayIds.get(target.ref) ?? null);

/**
 * Each exercise is listed once, however many entries use it; activities have no exercise id and
 * drop out.
 */
export const applyPlanExerciseIds = ({ steps }: DictationApplyPlan): string[] => [
  ...new Set(steps.flatMap((step) => (step.op === 'addExercise' ? step.exerciseId : []))),
];

/** What became of the draft, from which the server learns which exercise a spoken name means. */
export function buildDictationOutcome(
  draft: DictationDraft,
  { steps }: DictationApplyPlan,
): DictationOutcome | null {
  // Without a draft id there is nothing to which a report could refer.
  if (!draft.draft_id) return null;
  const created = new Set(steps.flatMap((step) => (step.op === 'addDay' ? step.ref : [])));
  // Keyed by entry id, so the draft's entries can be matched to the steps made from them.
  const applied = new Map(
    steps.flatMap((step) => (step.op === 'addDay' ? [] : [[step.entryRef, step] as const])),
  );
  // Reports the plan as applied, not as drafted: entries without a step are dropped, then days
  // left empty. A day that had to be created anew loses its old `existing_day_id`.
  const days = draft.plan.days
    .map((day) => ({
      ...day,
      existing_day_id: created.has(day.id) ? null : day.existing_day_id,
      entries: day.entries.filter(({ id }) => applied.has(id)),
    }))
    .filter(({ entries }) => entries.length > 0);
  const choices = days
    .flatMap(({ entries }) => entries)
    .flatMap(({ id, spoken_name }) => {
      // Activities and entries with a blank spoken name give no choice, as they link no spoken
      // name to an exercise.
      const step = applied.get(id);
      return step?.op === 'addExercise' && spoken_name.trim()
        ? { spoken_name, exercise_id: step.exerciseId }
        : [];
    });
  return {
    draftId: draft.draft_id,
    request: { choices, applied_plan: serializeDictationPlan({ ...draft.plan, days }) },
  };
}
