/*
 * Compares a submission with the previous one, question by question, as either a bare count or a
 * full description. Both ways read the questions from the snapshot in each submission's metadata
 * and turn answers into canonical strings, so that differences of notation don't count as changes.
 * The count is given only when the snapshots carry the same hash. The full comparison also handles
 * differing versions: it sets aside the questions that were added, removed or given another type,
 * and describes the rest with labels, words or numbers according to their kind.
 */
import { absoluteComparison, type ComparisonValue } from '../analytics/comparison';
import { asRecord, isOneOf, isRecord, isText, textOrNull } from '../core/guards';
import { jsonRecord } from '../core/json-column';
import { daysBetween } from '../days/civil-day';
import { dayKeyInZone, instantMs, type Zone } from '../days/client-day';
import { markdownWords } from '../text/markdown';
import {
  type Answers,
  answerList,
  answerNumber,
  answerText,
  answerTo,
  CHOICE_TYPES,
  NUMERIC_TYPES,
} from './form-schema';
import { diffWords, type WordDiffSegment } from './word-diff';

export interface DiffableResponse {
  readonly id: string;
  readonly submittedAt: string | null;
  readonly answers: Answers | null;
  /** Its `schema` describes the version of the form that was answered. */
  readonly metadata: unknown;
}

/**
 * `first` means there is no previous submission, `unavailable` that at least one side has no
 * usable snapshot. With two snapshots, equal hashes give `full` and different ones `partial`.
 */
export type DiffAvailability = 'full' | 'partial' | 'unavailable' | 'first';
export type IncomparableReason = 'added' | 'removed' | 'type_changed';
type ComparisonKind = 'numeric' | 'text' | 'boolean' | 'choice' | 'date' | 'file' | 'other';

export interface AnsweredQuestion {
  readonly name: string;
  readonly label: string;
  readonly type: string;
}

export interface SurveyAnswerDiff extends AnsweredQuestion {
  readonly kind: ComparisonKind;
  /** Empty for a side without an answer. */
  readonly previousText: string;
  readonly currentText: string;
  /**
   * Of `words`, `choices` and `numbers` at most one is set: for the kinds `text`, `choice` and
   * `numeric` respectively.
   */
  readonly words?: readonly WordDiffSegment[];
  readonly choices?: { readonly added: readonly string[]; readonly removed: readonly string[] };
  readonly numbers?: { readonly previous: number | null; readonly current: number | null };
  /** In the words of the previous submission. */
  readonly previousLabel: string;
  readonly scaleEnds: Readonly<Record<'previous' | 'current', number | undefined>>;
  readonly metricKey: string | undefined;
  /** Nothing says which direction of an answer is the good one. */
  readonly direction: 'none';
}

export interface SurveyResponseDiff {
  readonly availability: DiffAvailability;
  readonly changed: readonly SurveyAnswerDiff[];
  readonly unchanged: readonly SurveyAnswerDiff[];
  readonly changedCount: number;
  /**
   * The questions with an answer on at least one side, so it equals the lengths of `changed` and
   * `unchanged` together.
   */
  readonly comparedCount: number;
  /**
   * Counted between calendar days in the chosen zone; null if the day of either submission can't
   * be told.
   */
  readonly daysBetween: number | null;
  readonly incomparable: readonly (AnsweredQuestion & { readonly reason: IncomparableReason })[];
}

/** What a version of the form says of its answers, by answer key. */
interface AnsweredVersion {
  /** By value. */
  readonly choiceLabels?: ReadonlyMap<string, ReadonlyMap<string, string>>;
  readonly scaleEnds?: ReadonlyMap<string, number | undefined>;
}

export interface DiffOptions extends AnsweredVersion {
  readonly timezone?: Zone;
  /** Answers from before it are told in the values that they store. */
  readonly surveyUpdatedAt?: string | null;
  /**
   * By question name, like the maps of `AnsweredVersion`.
   */
  readonly metricKeys?: ReadonlyMap<string, string>;
  /** The version of the previous submission, if it isn't that of the current one. */
  readonly previousVersion?: AnsweredVersion;
}

export interface ChangedCount {
  readonly changed: number;
  readonly compared: number;
}

/**
 * Without a textual hash or a record of questions there is nothing to compare by, hence null. A
 * question without a label goes by its name, and one without a type gets an empty type instead of
 * being dropped.
 */
function snapshotOf({ metadata }: DiffableResponse) {
  const { hash, questions } = asRecord(jsonRecord(metadata).schema);
  if (!isText(hash) || !isRecord(questions)) return null;
  const listed = Object.entries(questions).map(([name, entry]): AnsweredQuestion => {
    const { label, type } = asRecord(entry);
    return { name, label: textOrNull(label) ?? name, type: textOrNull(type) ?? '' };
  });
  return { hash, questions: listed };
}

/** The questions of the version that was answered; null without a record of it. */
export const answeredQuestions = (response: DiffableResponse): readonly AnsweredQuestion[] | null =>
  snapshotOf(response)?.questions ?? null;

function kindOf(type: string): ComparisonKind {
  if (isOneOf(NUMERIC_TYPES, type)) return 'numeric';
  if (isOneOf(CHOICE_TYPES, type)) return 'choice';
  if (['text', 'textarea', 'richtext'].includes(type)) return 'text';
  if (type === 'switch') return 'boolean';
  return type === 'date' || type === 'file' ? type : 'other';
}

/** Equal for answers that mean the same; empty for none. */
function canonical(type: string, value: unknown): string {
  // The blank check comes first because `compare` takes an empty string for "no answer". A numeric
  // answer that can't be read as a number falls back to its text, so two unreadable ones can still
  // differ.
  const kind = kindOf(type);
  const text = answerText(value).trim();
  if (text === '') return '';
  if (type === 'richtext') return markdownWords(text);
  if (kind === 'numeric') return String(answerNumber(value) ?? text);
  if (kind === 'boolean') return String(Boolean(value));
  // Sorting makes the order of picking irrelevant: `['a', 'b']` equals `['b', 'a']`. JSON keeps
  // the values apart, so the single value `a,b` doesn't equal the two values `a` and `b`.
  return kind === 'choice' ? JSON.stringify(answerList(value).map(answerText).sort()) : text;
}

/** The questions with an answer on either side, and whether the two sides differ. */
const compare = (
  questions: readonly AnsweredQuestion[],
  current: DiffableResponse,
  previous: DiffableResponse,
) =>
  questions.flatMap((question) => {
    const [now, before] = [current, previous].map(({ answers }) =>
      canonical(question.type, answerTo(answers, question.name)),
    );
    // Both sides are strings here, so an answer of 0 or false is the truthy `'0'` or `'false'` and
    // stays in. Only a question that is blank on both sides drops out.
    return now || before ? [{ question, differs: now !== before }] : [];
  });

/** Cheap enough for every row of a list. Null unless both answered the same version. */
export function changedCountBetween(
  current: DiffableResponse,
  previous: DiffableResponse | null,
): ChangedCount | null {
  const now = snapshotOf(current);
  // The hashes are checked before any answer is read. A snapshot missing on either side ends here
  // as well, since undefined never equals a textual hash.
  if (!previous || !now || now.hash !== snapshotOf(previous)?.hash) return null;
  const compared = compare(now.questions, current, previous);
  return { changed: compared.filter(({ differs }) => differs).length, compared: compared.length };
}

/**
 * Reads one side of a question for display. `compare` decides whether the sides differ, so a new
 * label for the same stored value is no change.
 */
function sideOf(
  response: DiffableResponse,
  { name, type }: AnsweredQuestion,
  { choiceLabels, scaleEnds, surveyUpdatedAt }: DiffOptions,
) {
  const value = answerTo(response.answers, name);
  const [edited, submitted] = [instantMs(surveyUpdatedAt), instantMs(response.submittedAt)];
  // Labels may have been reworded by an edit, so they're used only for answers submitted at or
  // after it. Without a known time of the edit they fit; with one, a submission of unknown time
  // keeps its stored values.
  const labelsFit = edited === null || (submitted !== null && edited <= submitted);
  const labels = labelsFit ? choiceLabels?.get(name) : undefined;
  // The stored value stays next to the label because `pickedOnlyBy` matches by value: the two
  // sides may name the same choice differently.
  const picked = answerList(value)
    .map(answerText)
    .map((each) => ({ value: each, label: labels?.get(each) ?? each }));
  const kind = kindOf(type);
  const text =
    kind === 'choice' ? picked.map(({ label }) => label).join(', ') : canonical(type, value);
  return { text, picked, number: answerNumber(value), scaleEnd: scaleEnds?.get(name) };
}

type Side = ReturnType<typeof sideOf>;

/**
 * Called both ways round: what only the current side has was added, what only the previous side
 * has was removed.
 */
const pickedOnlyBy = (side: Side, other: Side) =>
  side.picked
    .filter(({ value }) => !other.picked.some((each) => each.value === value))
    .map(({ label }) => label);

function describe(
  question: AnsweredQuestion,
  current: DiffableResponse,
  previous: DiffableResponse,
  options: DiffOptions,
): Omit<SurveyAnswerDiff, 'previousLabel'> {
  const kind = kindOf(question.type);
  const now = sideOf(current, question, options);
  // `previousVersion` replaces the options as a whole for this side; its maps aren't merged with
  // those of the current version. As its type has no `surveyUpdatedAt`, its labels apply without
  // the check of dates.
  const before = sideOf(previous, question, options.previousVersion ?? options);
  return {
    ...question,
    kind,
    scaleEnds: { previous: before.scaleEnd, current: now.scaleEnd },
    previousText: before.text,
    currentText: now.text,
    metricKey: options.metricKeys?.get(question.name),
    direction: 'none',
    ...(kind === 'text' && { words: diffWords(before.text, now.text) }),
    ...(kind === 'numeric' && { numbers: { previous: before.number, current: now.number } }),
    ...(kind === 'choice' && {
      choices: { added: pickedOnlyBy(now, before), removed: pickedOnlyBy(before, now) },
    }),
  };
}

function incomparableBetween(
  now: readonly AnsweredQuestion[],
  before: readonly AnsweredQuestion[],
): SurveyResponseDiff['incomparable'] {
  // Undefined means that the version lacks the question. A listed question without a type has an
  // empty string, so the two cases stay distinct.
  const typeIn = (questions: readonly AnsweredQuestion[], name: string) =>
    questions.find((each) => each.name === name)?.type;
  return [
    ...now
      .filter(({ name, type }) => typeIn(before, name) !== type)
      .map((each) => ({
        ...each,
        reason:
          typeIn(before, each.name) === undefined ? ('added' as const) : ('type_changed' as const),
      })),
    ...before
      .filter(({ name }) => typeIn(now, name) === undefined)
      .map((each) => ({ ...each, reason: 'removed' as const })),
  ];
}

const NOTHING_COMPARED = {
  changed: [],
  unchanged: [],
  changedCount: 0,
  comparedCount: 0,
  incomparable: [],
};

/** What differs from the same person's previous submission, as far as the two can be compared. */
export function diffSurveyResponses(
  current: DiffableResponse,
  previous: DiffableResponse | null,
  options: DiffOptions = {},
): SurveyResponseDiff {
  if (!previous) return { ...NOTHING_COMPARED, availability: 'first', daysBetween: null };
  // The previous submission goes first here, so that the days run from the older to the newer one.
  const [from, to] = [previous, current].map(({ submittedAt }) =>
    dayKeyInZone(submittedAt, options.timezone),
  );
  const days = from && to ? daysBetween(from, to) : null;
  const [now, before] = [snapshotOf(current), snapshotOf(previous)];
  if (!now || !before)
    return { ...NOTHING_COMPARED, availability: 'unavailable', daysBetween: days };

  const isSameForm = now.hash === before.hash;
  const incomparable = isSameForm ? [] : incomparableBetween(now.questions, before.questions);
  // Taken from the current version, so type and label are the current ones. Leaving out what is
  // incomparable ensures that both answers are read by the same type.
  const shared = now.questions.filter(
    ({ name }) => !incomparable.some((each) => each.name === name),
  );
  const compared = compare(shared, current, previous);
  // Run once for each half of `compared`, keeping the order of the form. The earlier label is
  // looked up by name, as a question may have been reworded between versions.
  const described = (differs: boolean) =>
    compared
      .filter((each) => each.differs === differs)
      .map(({ question }) => ({
        ...describe(question, current, previous, options),
        previousLabel:
          before.questions.find(({ name }) => name === question.name)?.label ?? question.label,
      }));
  const changed = described(true);
  return {
    availability: isSameForm ? 'full' : 'partial',
    changed,
    unchanged: described(false),
    changedCount: changed.length,
    comparedCount: compared.length,
    daysBetween: days,
    incomparable,
  };
}

/**
 * For a question that isn't numeric `numbers` is missing, and both arguments are undefined.
 */
export const answerComparisonValue = ({ numbers }: SurveyAnswerDiff): ComparisonValue =>
  absoluteComparison(numbers?.current, numbers?.previous);
