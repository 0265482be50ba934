import { groupBy } from '@shared/core/group-by';
import { expandedWeeks } from '@shared/programs/expanded-weeks';
import { studioTargetFingerprint } from '@shared/programs/studio-fingerprint';
import { targetInWeek } from '@shared/programs/studio-preview';
import type {
  StudioEntry,
  StudioException,
  StudioMetric,
  StudioReference,
  StudioSource,
} from '@shared/programs/studio-source';
import { activityTypeHasDistance } from '@shared/training/activity-catalogue';
import {
  entriesOf,
  isSameExercise,
  metricsOf,
  type Reach,
  rebaseStudioExceptions,
  type Stand,
  standsOf,
  studioId,
  withEntries,
} from './studio-structure';

export const STUDIO_EDIT_SCOPES = ['single', 'selected', 'pattern', 'block', 'track'] as const;

export type StudioEditScope = (typeof STUDIO_EDIT_SCOPES)[number];

/** Where an entry was opened. `week` counts from 1, over the whole program. */
export interface StudioPlace {
  readonly block_id: string;
  readonly session_id: string;
  readonly week: number;
}

export interface StudioEditOptions extends StudioPlace {
  readonly scope: StudioEditScope;
  readonly selected_weeks?: readonly number[];
  readonly reset_exceptions?: boolean;
  /** What was typed, for the other entries of the line: a rounding keeps each week's own weight. */
  readonly change?: EntryChange;
}

/** One step of an edit. It changes only what was typed, so that it holds for another week too. */
export type EntryChange = (entry: StudioEntry) => StudioEntry;

/** The entries that an edit of `opened` changes in the program itself. */
export const reachOf =
  (
    opened: StudioEntry,
    { scope, block_id }: Pick<StudioEditOptions, 'scope' | 'block_id'>,
  ): Reach =>
  (entry, block) =>
    scope === 'pattern'
      ? entry.id === opened.id
      : entry.track_id === opened.track_id && (scope === 'track' || block.id === block_id);

export const makesExceptions = (scope: StudioEditScope): boolean =>
  scope === 'single' || scope === 'selected';

export const isExceptionOf =
  ({ week, session_id }: Omit<StudioPlace, 'block_id'>, entryId: string) =>
  (exception: StudioException): boolean =>
    exception.week === week &&
    exception.session_id === session_id &&
    exception.entry_id === entryId;

const changedMetrics = (before: StudioEntry | undefined, edited: StudioEntry): StudioMetric[] =>
  metricsOf({ ...before?.targets, ...edited.targets }).filter(
    (metric) =>
      studioTargetFingerprint(before?.targets[metric]) !==
      studioTargetFingerprint(edited.targets[metric]),
  );

function withExceptions(
  source: StudioSource,
  before: StudioEntry | undefined,
  edited: StudioEntry,
  session_id: string,
  weeks: readonly number[],
): StudioSource {
  const changed = changedMetrics(before, edited).filter((metric) => edited.targets[metric]);
  const overrides = Object.fromEntries(changed.map((metric) => [metric, edited.targets[metric]]));
  let { exceptions } = source;
  for (const week of weeks) {
    const isHere = isExceptionOf({ week, session_id }, edited.id);
    const known = exceptions.find(isHere);
    const sets = edited.sets === before?.sets ? known?.sets : edited.sets;
    const exception: StudioException = {
      week,
      session_id,
      entry_id: edited.id,
      ...(sets !== undefined && { sets }),
      targets: { ...known?.targets, ...overrides },
      ...(known?.rule_id && {
        rule_id: known.rule_id,
        manual_targets: [...new Set([...(known.manual_targets ?? []), ...changed])],
      }),
    };
    exceptions = [...exceptions.filter((other) => !isHere(other)), exception];
  }
  return { ...source, exceptions };
}

/** Carries over only what was changed, so that the differences between weeks survive. */
function changeAlongLine(
  before: StudioEntry,
  edited: StudioEntry,
  change: EntryChange = () => edited,
): EntryChange {
  const metrics = changedMetrics(before, edited);
  const fields = (['label', 'sets', 'notes', 'track_id'] as const).filter(
    (name) => before[name] !== edited[name],
  );
  const changes = Object.fromEntries(fields.map((name) => [name, edited[name]]));
  return (entry) => {
    const targets = { ...entry.targets };
    const next = change(entry).targets;
    for (const metric of metrics) {
      if (next[metric]) targets[metric] = next[metric];
      else delete targets[metric];
    }
    return { ...entry, ...changes, targets };
  };
}

/** One user action. Sources are never mutated, so the result shares whatever it didn't change. */
export function applyStudioEntryEdit(
  source: StudioSource,
  edited: StudioEntry,
  options: StudioEditOptions,
): StudioSource {
  const { scope, session_id, week, selected_weeks = [] } = options;
  const before = entriesOf(source.blocks).find(({ id }) => id === edited.id);
  if (makesExceptions(scope)) {
    const weeks = scope === 'single' ? [week] : selected_weeks;
    return withExceptions(source, before, edited, session_id, weeks);
  }

  const isReached = reachOf(before ?? edited, options);
  const change =
    before && scope !== 'pattern'
      ? changeAlongLine(before, edited, options.change)
      : ({ id }: StudioEntry) => ({ ...edited, id });
  const reached = new Set<string>();
  const blocks = withEntries(source.blocks, (entry, block) => {
    if (!isReached(entry, block)) return entry;
    reached.add(entry.id);
    return change(entry);
  });
  const exceptions = source.exceptions.filter(
    ({ entry_id }) => !options.reset_exceptions || !reached.has(entry_id),
  );
  return { ...source, blocks, exceptions };
}

export const studioEntryOccurrences = ({ blocks }: StudioSource, trackId: string): number =>
  standsOf(blocks, ({ track_id }) => track_id === trackId).length;

/** An entry in each week of its line. Where a week has that twice, the first belongs to the first. */
export function lineOf({ blocks }: StudioSource, entry: StudioEntry, week: number): Stand[] {
  const stands = standsOf(blocks, ({ track_id }) => track_id === entry.track_id);
  const weeks = groupBy(stands, ({ number }) => number);
  const rank = weeks.get(week)?.findIndex((stand) => stand.entry.id === entry.id) ?? -1;
  return [...weeks.values()].flatMap((inWeek) => inWeek[rank] ?? []);
}

/** Undoes what a trainer set for one week. What a rule set stays. */
export function resetStudioManualException(
  source: StudioSource,
  place: StudioPlace,
  entryId: string,
): StudioSource {
  const exceptions = source.exceptions.flatMap((exception) => {
    if (!isExceptionOf(place, entryId)(exception)) return exception;
    if (!exception.rule_id) return [];
    const { manual_targets = [], sets: _, targets, ...rest } = exception;
    const ofRule = Object.entries(targets).filter(([metric]) => !manual_targets.includes(metric));
    return { ...rest, targets: Object.fromEntries(ofRule) };
  });
  return { ...source, exceptions };
}

/** An entry as one week has it: with the increments until then, and what is excepted there. */
export function entryInWeek(
  { blocks, references, exceptions }: StudioSource,
  place: StudioPlace,
  entry: StudioEntry,
): StudioEntry {
  const weeksIntoBlock = expandedWeeks(blocks)[place.week - 1]?.weeksIntoBlock ?? 0;
  const pattern = Object.entries(entry.targets).map(([metric, target]) => [
    metric,
    targetInWeek(target, weeksIntoBlock, references),
  ]);
  const exception = exceptions.find(isExceptionOf(place, entry.id));
  const targets = { ...Object.fromEntries(pattern), ...exception?.targets };
  return { ...entry, sets: exception?.sets ?? entry.sets, targets };
}

/** Makes one week differ as `edited` does. What it has without a trainer's word needs no exception. */
export function replaceWeekOfEntry(
  source: StudioSource,
  references: StudioReference[],
  place: StudioPlace,
  entry: StudioEntry,
  edited: StudioEntry,
): StudioSource {
  const reset = resetStudioManualException(source, place, entry.id);
  const before = entryInWeek({ ...reset, references }, place, entry);
  const isSame = edited.sets === before.sets && changedMetrics(before, edited).length === 0;
  return isSame ? reset : withExceptions(reset, before, edited, place.session_id, [place.week]);
}

/**
 * An edit of `entry` with what was picked in its place. Another exercise is trained in the same way,
 * but neither as heavy nor as fast, nor by a share of what the client does in this one; the entry's
 * own gives back what it took. An activity has no repetitions, many have no distance, and an exercise
 * has no duration.
 */
export function withExercise(
  edited: StudioEntry,
  entry: StudioEntry,
  picked: StudioEntry,
): StudioEntry {
  const { label, exercise_id, activity_type } = picked;
  const isOwn = isSameExercise(picked, entry);
  const { id, track_id, sets, notes, targets: start } = isOwn ? entry : picked;
  const next = { ...edited, id, track_id, label, notes, exercise_id, activity_type };
  if (!activity_type !== !edited.activity_type) return { ...next, sets, targets: start };
  const lost = ['weight_kg', 'pace', 'power'];
  if (!activityTypeHasDistance(activity_type)) lost.push('distance_m');
  const kept = Object.entries(edited.targets).filter(
    ([metric, { mode }]) => mode === 'fixed' && !lost.includes(metric),
  );
  return { ...next, targets: { ...(isOwn && start), ...Object.fromEntries(kept) } };
}

/** Puts another exercise in the place of entries. Their exceptions and rules aren't the new one's. */
export const exchangeEntries = (
  source: StudioSource,
  isReached: Reach,
  exchange: EntryChange,
): StudioSource =>
  rebaseStudioExceptions(
    source,
    withEntries(source.blocks, (entry, block) =>
      isReached(entry, block) ? { ...exchange(entry), id: studioId() } : entry,
    ),
  );
