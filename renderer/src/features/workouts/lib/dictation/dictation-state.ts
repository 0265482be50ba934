/*
 * Holds the state of the dictation dialog as a pure reducer, and derives from it the plan to
 * apply. A request leads from input through sending to review, where names and exercises can be
 * corrected, and then to applying; failures return to a phase in which the user can go on. Changes
 * to days and entries copy the draft instead of mutating it. `applyPlanFor` decides whether the
 * reviewed draft is complete enough to be carried out.
 */
import type {
  DictationDay,
  DictationDraft,
  DictationEntry,
} from '@shared/training/dictation-draft';
import {
  buildDictationApplyPlan,
  buildDictationOutcome,
  type DictationApplyPlan,
} from './apply-plan';
import type { PlanDictationErrorKind } from './dictate-plan';

export type DictationVia = 'audio' | 'text';

/**
 * Adds the failure of applying a draft to the kinds that a request can fail with.
 */
export interface DictationErrorState {
  readonly kind: PlanDictationErrorKind | 'apply_failed';
  readonly retryAfter: number | null;
}

export interface DictationState {
  readonly phase: 'input' | 'sending' | 'review' | 'applying';
  readonly via: DictationVia;
  readonly transcript: string;
  /**
   * Stays set during a new request, so a failed one can return to the earlier draft.
   */
  readonly draft: DictationDraft | null;
  readonly error: DictationErrorState | null;
  /** Asks the view to move the focus into the text field, once. */
  readonly focusText: boolean;
}

export type DictationAction =
  | { type: 'transcript_changed'; text: string }
  | { type: 'request_started'; via: DictationVia }
  | { type: 'request_succeeded'; draft: DictationDraft }
  | { type: 'request_failed'; kind: PlanDictationErrorKind; retryAfter?: number | null }
  | { type: 'day_renamed'; dayId: string; name: string }
  | { type: 'candidate_chosen'; entryId: string; exerciseId: string }
  | { type: 'exercise_picked'; entryId: string; exerciseId: string; name: string }
  | { type: 'entry_removed'; entryId: string }
  | {
      type:
        | 'draft_discarded'
        | 'apply_started'
        | 'apply_cancelled'
        | 'apply_failed'
        | 'error_dismissed'
        | 'text_focused';
    };

export const initialDictationState: DictationState = {
  phase: 'input',
  via: 'text',
  transcript: '',
  draft: null,
  error: null,
  focusText: false,
};

type Resolution = DictationEntry['resolution'];

/** An entry without an exercise takes its best candidate, or is unmatched if it claimed a match. */
function normalizeEntry(entry: DictationEntry): DictationEntry {
  // An ambiguous entry with candidates x and y gets x and stays ambiguous, so the view can still
  // tell that it was a guess. A claimed match without an id or candidates becomes unmatched.
  const { status, exercise_id, candidates } = entry.resolution;
  if (entry.kind === 'activity' || exercise_id || status === 'unmatched') return entry;
  const best = candidates[0]?.exercise_id ?? null;
  return {
    ...entry,
    resolution: {
      candidates,
      exercise_id: best,
      status: !best && status === 'matched' ? 'unmatched' : status,
    },
  };
}

/**
 * Without a draft the same state object is returned, so a late edit changes nothing.
 */
const withDays = (
  state: DictationState,
  change: (day: DictationDay) => DictationDay,
): DictationState =>
  state.draft
    ? {
        ...state,
        draft: {
          ...state.draft,
          plan: { ...state.draft.plan, days: state.draft.plan.days.map(change) },
        },
      }
    : state;

const withResolution = (
  state: DictationState,
  entryId: string,
  change: (resolution: Resolution) => Resolution,
) =>
  withDays(state, (day) => ({
    ...day,
    entries: day.entries.map((entry) =>
      entry.id === entryId ? { ...entry, resolution: change(entry.resolution) } : entry,
    ),
  }));

export function dictationReducer(state: DictationState, action: DictationAction): DictationState {
  switch (action.type) {
    case 'transcript_changed':
      return { ...state, transcript: action.text };
    case 'request_started':
      // The old error is cleared, but the draft and transcript stay. `via` is kept because both
      // outcomes of the request depend on it.
      return { ...state, phase: 'sending', via: action.via, error: null, focusText: false };
    case 'request_succeeded': {
      const { draft } = action;
      // A long plan may be dictated in parts, and then be drafted from the text of all.
      const texts = [state.transcript, state.via === 'audio' ? draft.transcript : ''];
      const transcript = texts.filter((text) => text.trim()).join('\n') || draft.transcript;
      return withDays({ ...state, phase: 'review', draft, transcript, error: null }, (day) => ({
        ...day,
        entries: day.entries.map(normalizeEntry),
      }));
    }
    case 'request_failed': {
      // For a text, a 503 is an overloaded server and not one that can't transcribe.
      const kind =
        action.kind === 'dictation_unavailable' && state.via === 'text' ? 'network' : action.kind;
      // With an earlier draft the user returns to reviewing it, otherwise to the input. When
      // transcription isn't available the focus moves to the text field, since typing still works.
      return {
        ...state,
        phase: state.draft ? 'review' : 'input',
        error: { kind, retryAfter: action.retryAfter ?? null },
        focusText: state.focusText || kind === 'dictation_unavailable',
      };
    }
    case 'day_renamed':
      return withDays(state, (day) =>
        day.id === action.dayId ? { ...day, name: action.name } : day,
      );
    case 'candidate_chosen':
      // An id that isn't among the entry's candidates is ignored. The status stays as it was;
      // `exercise_picked` is the action that sets it to matched.
      return withResolution(state, action.entryId, (resolution) =>
        resolution.candidates.some(({ exercise_id }) => exercise_id === action.exerciseId)
          ? { ...resolution, exercise_id: action.exerciseId }
          : resolution,
      );
    case 'exercise_picked':
      // The picked exercise goes to the front, and an older candidate with the same id is removed
      // so that it isn't listed twice.
      return withResolution(state, action.entryId, ({ candidates }) => ({
        status: 'matched',
        exercise_id: action.exerciseId,
        candidates: [
          { exercise_id: action.exerciseId, name: action.name, band: 'exact' },
          ...candidates.filter(({ exercise_id }) => exercise_id !== action.exerciseId),
        ],
      }));
    case 'entry_removed':
      return withDays(state, (day) => ({
        ...day,
        entries: day.entries.filter(({ id }) => id !== action.entryId),
      }));
    case 'draft_discarded':
      // The transcript is kept, so the text can be corrected and sent again.
      return { ...state, phase: 'input', draft: null, error: null };
    case 'apply_started':
      return { ...state, phase: 'applying', error: null };
    case 'apply_failed':
      // The draft survives a failed attempt, so it can be applied again after review.
      return { ...state, phase: 'review', error: { kind: 'apply_failed', retryAfter: null } };
    case 'apply_cancelled':
      return { ...state, phase: 'review' };
    case 'error_dismissed':
      return { ...state, error: null };
    case 'text_focused':
      return { ...state, focusText: false };
  }
}

export const draftEntryCount = (draft: DictationDraft | null): number =>
  draft?.plan.days.flatMap((day) => day.entries).length ?? 0;

/**
 * Runs the same plan builder as applying does, so the entries marked in the review are those that
 * block it.
 */
export const unresolvedEntryIds = (
  draft: DictationDraft | null,
  existingDayIds: ReadonlySet<string>,
): readonly string[] =>
  draft ? buildDictationApplyPlan(draft.plan, { existingDayIds }).unresolvedEntryIds : [];

/** Null while there is nothing to apply, or an entry still lacks its exercise. */
export function applyPlanFor(
  { draft }: DictationState,
  existingDayIds: ReadonlySet<string>,
): DictationApplyPlan | null {
  if (!draft) return null;
  const plan = buildDictationApplyPlan(draft.plan, { existingDayIds });
  // Entries that can't be resolved block the whole draft rather than being dropped silently. A
  // draft without entries has no steps, for which `every` is true, so it gives null as well.
  if (plan.unresolvedEntryIds.length > 0 || plan.steps.every(({ op }) => op === 'addDay'))
    return null;
  // The outcome is left out when the draft has no id; the plan can still be applied.
  const outcome = buildDictationOutcome(draft, plan);
  return outcome ? { ...plan, outcome } : plan;
}
