import { roundTo, sum } from '../core/numbers';
import { addDays } from '../days/civil-day';
import { expandedWeeks } from './expanded-weeks';
import {
  PROGRAM_STUDIO_METRICS,
  type StudioEntry,
  type StudioException,
  type StudioMetric,
  type StudioReference,
  type StudioSession,
  type StudioSource,
  type StudioTarget,
} from './studio-source';

export interface StudioPreviewEntry {
  readonly id: string;
  readonly label: string;
  readonly sets: number;
  readonly exception: boolean;
  /** The values come from the server's simulation. */
  readonly provisional: boolean;
  readonly values: Readonly<Partial<Record<StudioMetric, number>>>;
  /** How each value came about, as a formula that needs no translation. */
  readonly explanations: Readonly<Partial<Record<StudioMetric, string>>>;
  readonly notes?: string;
  readonly exercise_id?: string;
  readonly activity_type?: string;
}

export interface StudioPreviewSession {
  readonly source_id: string;
  readonly day: number;
  readonly name: string;
  readonly date: string;
  readonly entries: readonly StudioPreviewEntry[];
}

export interface StudioPreviewWeek {
  /** From 1, over the whole program. */
  readonly index: number;
  readonly block_id: string;
  readonly block_name: string;
  readonly name: string;
  readonly deload: boolean;
  readonly sessions: readonly StudioPreviewSession[];
}

export interface StudioIssue {
  readonly path: string;
  readonly code:
    | 'unknown_reference'
    | 'empty_program'
    | 'empty_session'
    | 'exception_without_entry';
}

export interface StudioPreview {
  readonly weeks: readonly StudioPreviewWeek[];
  readonly session_count: number;
  readonly issues: readonly StudioIssue[];
}

export interface StudioPreviewOptions {
  readonly start_date: string;
  /** A client's own values by reference key; the examples replace missing ones. */
  readonly reference_values?: Readonly<Record<string, number>>;
}

type References = ReadonlyMap<string | undefined, StudioReference>;

/** Enough to absorb floating-point noise without touching a real value. */
const DECIMALS = 6;

/** A share is multiplied by its reference, and so is what it was rounded by. */
const SHARE_DECIMALS = 10;
/** Of the others, such as repetitions, nobody does a fraction. */
const FRACTIONAL: readonly StudioMetric[] = ['weight_kg', 'expected_rpe', 'distance_m'];

/** A client's own values in place of the examples, where they are known. */
export const referencesOf = (
  { references }: StudioSource,
  values: StudioPreviewOptions['reference_values'] = {},
): StudioReference[] =>
  references.map((reference) => ({
    ...reference,
    example_value: values[reference.key] ?? reference.example_value,
  }));

function rounded(value: number, { round_to: step, rounding }: StudioTarget): number {
  if (!step || step < 0) return roundTo(value, DECIMALS);
  const steps = roundTo(value / step, DECIMALS);
  const round = { down: Math.floor, up: Math.ceil }[rounding ?? ''] ?? Math.round;
  return roundTo(round(steps) * step, DECIMALS);
}

/** What is added from week to week to a target that begins at `start`. */
const stepOf = ({ weekly_increment = 0, increment_mode }: StudioTarget, start: number): number =>
  weekly_increment * (increment_mode === 'percent' ? start : 1);

/** What a target's value is counted in: the metric's own unit, or a reference. */
const unitOf = (target: StudioTarget, references: readonly StudioReference[]): number =>
  (target.mode === 'reference' &&
    references.find(({ key }) => key === target.reference_key)?.example_value) ||
  1;

/** The same target, counted from another start. */
function startingAt(
  target: StudioTarget,
  start: number,
  references: readonly StudioReference[],
): StudioTarget {
  const value = roundTo(start, DECIMALS) / unitOf(target, references);
  return { ...target, value: roundTo(value, SHARE_DECIMALS) };
}

/** A target with the value that it has reached by a week, from which it doesn't grow. */
export function targetInWeek(
  target: StudioTarget,
  weeksIntoBlock: number,
  references: readonly StudioReference[],
): StudioTarget {
  const start = target.value * unitOf(target, references);
  const reached = Math.max(0, start + weeksIntoBlock * stepOf(target, start));
  return { ...startingAt(target, reached, references), weekly_increment: undefined };
}

/** Counts a target in a reference, or in its own unit where none is named, and asks for the same. */
export function withBasis(
  target: StudioTarget,
  key: string,
  references: readonly StudioReference[],
): StudioTarget {
  const basis = key
    ? ({ mode: 'reference', reference_key: key } as const)
    : ({ mode: 'fixed', reference_key: undefined } as const);
  const next = { ...target, ...basis };
  // From one reference to another, the share is what the trainer thinks in.
  if (next.mode === target.mode) return next;
  // A target that is still empty begins with the whole reference.
  if (key && !target.value) return { ...next, value: 1 };
  return startingAt(next, target.value * unitOf(target, references), references);
}

/** Null when the target names an unknown reference. */
function resolveTarget(target: StudioTarget, weeksIntoBlock: number, references: References) {
  const reference = target.mode === 'reference' ? references.get(target.reference_key) : null;
  if (reference === undefined) return null;
  const start = target.value * (reference?.example_value ?? 1);
  const step = stepOf(target, start);
  const value = Math.max(0, rounded(start + weeksIntoBlock * step, target));
  const startText = reference
    ? `${roundTo(target.value * 100, 3)} % × ${reference.label} (${reference.example_value})`
    : String(start);
  const stepText = step && weeksIntoBlock ? ` + ${weeksIntoBlock} × ${roundTo(step, 3)}` : '';
  return { value, explanation: `${startText}${stepText} → ${value}` };
}

function previewEntry(
  { id, label, notes, exercise_id, activity_type, ...entry }: StudioEntry,
  exception: StudioException | undefined,
  weeksIntoBlock: number,
  references: References,
): StudioPreviewEntry {
  const values: Partial<Record<StudioMetric, number>> = {};
  const explanations: Partial<Record<StudioMetric, string>> = {};
  for (const metric of PROGRAM_STUDIO_METRICS) {
    const override = exception?.targets[metric];
    const target = override ?? entry.targets[metric];
    if (!target) continue;
    const round_to = target.round_to || (FRACTIONAL.includes(metric) ? 0 : 1);
    // An exception states the value of its own week, so no increment is added to it.
    const weeks = override ? 0 : weeksIntoBlock;
    const resolved = resolveTarget({ ...target, round_to }, weeks, references);
    if (!resolved) continue;
    values[metric] = resolved.value;
    explanations[metric] = resolved.explanation;
  }
  const sets = exception?.sets ?? entry.sets;
  const flags = { exception: exception !== undefined, provisional: false };
  return { id, label, notes, exercise_id, activity_type, sets, ...flags, values, explanations };
}

const placeKey = (week: number, sessionId: string, entryId: string) =>
  `${week}/${sessionId}/${entryId}`;

function expandWeeks(source: StudioSource, startDate: string, references: References) {
  const exceptions = new Map(
    source.exceptions.map((one) => [placeKey(one.week, one.session_id, one.entry_id), one]),
  );
  return expandedWeeks(source.blocks).map((expanded): StudioPreviewWeek => {
    const { block, week, number: index, weeksIntoBlock } = expanded;
    const workOut = ({ id, day, name, entries }: StudioSession): StudioPreviewSession => ({
      source_id: id,
      day,
      name,
      date: addDays(startDate, (index - 1) * 7 + day),
      entries: entries.map((entry) =>
        previewEntry(
          entry,
          exceptions.get(placeKey(index, id, entry.id)),
          weeksIntoBlock,
          references,
        ),
      ),
    });
    let sessions: readonly StudioPreviewSession[] | undefined;
    return {
      index,
      block_id: block.id,
      block_name: block.name,
      name: week.name,
      deload: week.deload ?? false,
      // On first use: an editor compiles after every keystroke, and shows one week of a year.
      get sessions() {
        sessions ??= week.sessions.map(workOut);
        return sessions;
      },
    };
  });
}

function* issuesOf(
  source: StudioSource,
  weeks: readonly StudioPreviewWeek[],
  references: References,
): Generator<StudioIssue> {
  const refersToUnknown = ({ targets }: Pick<StudioEntry, 'targets'>) =>
    Object.values(targets).some(
      (target) => target.mode === 'reference' && !references.has(target.reference_key),
    );
  const sessions = source.blocks.flatMap((block) => block.weeks).flatMap((week) => week.sessions);
  if (sessions.length === 0) yield { path: 'blocks', code: 'empty_program' };
  for (const { id, entries } of sessions) {
    if (entries.length === 0) yield { path: `sessions/${id}`, code: 'empty_session' };
    for (const entry of entries.filter(refersToUnknown)) {
      yield { path: `entries/${entry.id}`, code: 'unknown_reference' };
    }
  }
  const entryIds = sessions.flatMap(({ entries }) => entries.map(({ id }) => id));
  for (const { id, reference_key, test_entry_id: test } of source.rules) {
    if (!references.has(reference_key) || (test && !entryIds.includes(test)))
      yield { path: `rules/${id}`, code: 'unknown_reference' };
  }
  for (const [index, exception] of source.exceptions.entries()) {
    const path = `exceptions/${index}`;
    const session = weeks[exception.week - 1]?.sessions.find(
      ({ source_id }) => source_id === exception.session_id,
    );
    if (!session?.entries.some(({ id }) => id === exception.entry_id)) {
      yield { path, code: 'exception_without_entry' };
    }
    if (refersToUnknown(exception)) yield { path, code: 'unknown_reference' };
  }
}

/** Lays a source out on the calendar with its values worked out. */
export function compileStudioPreview(
  source: StudioSource,
  { start_date, reference_values }: StudioPreviewOptions,
): StudioPreview {
  const references: References = new Map(
    referencesOf(source, reference_values).map((reference) => [reference.key, reference]),
  );
  const weeks = expandWeeks(source, start_date, references);
  return {
    weeks,
    session_count: sum(
      source.blocks.flatMap(({ repeat, weeks }) =>
        weeks.map((week) => repeat * week.sessions.length),
      ),
    ),
    issues: [...issuesOf(source, weeks, references)],
  };
}
