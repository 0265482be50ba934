/*
 * Builds, walks and copies the nested program data: blocks hold weeks, weeks hold sessions, and
 * sessions hold entries. It is read in two ways: entriesOf and withEntries visit an entry once as
 * written, while standsOf visits it once for each week it is trained in, so repeats count.
 * Exceptions name an entry by id, session and week number, and rebaseStudioExceptions renumbers
 * them by comparing those stands before and after a change. Nothing here mutates its input. What
 * to duplicate is found by object identity, so callers pass an object taken from the very source
 * they hand in.
 */
import { groupBy } from '@shared/core/group-by';
import { type ExpandedWeek, expandedWeeks } from '@shared/programs/expanded-weeks';
import {
  PROGRAM_STUDIO_METRICS,
  type StudioBlock,
  type StudioEntry,
  type StudioMetric,
  type StudioSession,
  type StudioSource,
  type StudioWeek,
} from '@shared/programs/studio-source';
import { i18n } from '@/i18n';

export const studioId = (): string => crypto.randomUUID();

/**
 * Gives the metrics in the order of PROGRAM_STUDIO_METRICS, whatever the order of the keys. A key
 * that holds undefined counts as absent.
 */
export const metricsOf = (values: Partial<Record<StudioMetric, unknown>>): StudioMetric[] =>
  PROGRAM_STUDIO_METRICS.filter((metric) => values[metric] !== undefined);

/**
 * Each entry comes once, however often its block repeats. Use standsOf where the trained weeks
 * matter.
 */
export const entriesOf = (blocks: readonly StudioBlock[]): StudioEntry[] =>
  blocks.flatMap(({ weeks }) =>
    weeks.flatMap(({ sessions }) => sessions.flatMap(({ entries }) => entries)),
  );

/**
 * Rebuilds every block, week and session object, even where no entry changed; only an entry that
 * `change` returns as it is keeps its identity. A week or session picked before this call is
 * therefore no longer found by comparison in the result.
 */
export const withEntries = (
  blocks: readonly StudioBlock[],
  change: (entry: StudioEntry, block: StudioBlock) => StudioEntry,
): StudioBlock[] =>
  blocks.map((block) => ({
    ...block,
    weeks: block.weeks.map((week) => ({
      ...week,
      sessions: week.sessions.map((session) => ({
        ...session,
        entries: session.entries.map((entry) => change(entry, block)),
      })),
    })),
  }));

export const isSwimming = ({ activity_type }: { readonly activity_type?: string }): boolean =>
  activity_type?.startsWith('swim') ?? false;

/**
 * An activity type wins over an exercise id when both are given. The fresh track_id puts the entry
 * on a line of its own, until onItsLine moves it to an existing one. An activity starts as one set
 * of 1800 seconds, which is 30 minutes.
 */
export const newStudioEntry = (
  label: string,
  exerciseId?: string,
  activityType?: string,
): StudioEntry => ({
  id: studioId(),
  track_id: studioId(),
  label,
  ...(activityType
    ? {
        activity_type: activityType,
        sets: 1,
        targets: { duration_seconds: { mode: 'fixed', value: 1800 } },
      }
    : { exercise_id: exerciseId, sets: 3, targets: { reps: { mode: 'fixed', value: 8 } } }),
});

export const newStudioSession = (day: number): StudioSession => ({
  id: studioId(),
  name: i18n.t('programStudio.newSession'),
  day,
  entries: [],
});

export const newStudioWeek = (): StudioWeek => ({ name: '', sessions: [newStudioSession(0)] });

/**
 * One written week repeated four times, so a new block covers four trained weeks.
 */
export const newStudioBlock = (): StudioBlock => ({
  id: studioId(),
  name: i18n.t('programStudio.newBlock'),
  repeat: 4,
  weeks: [newStudioWeek()],
});

export const newStudioSource = (): StudioSource => ({
  id: studioId(),
  name: i18n.t('programStudio.newProgram'),
  schema_version: 1,
  references: [],
  blocks: [newStudioBlock()],
  rules: [],
  exceptions: [],
});

export type Duplicable = StudioBlock | StudioWeek | StudioSession;

/** Gives the copy of a block, session or entry its id. */
type OwnId = (id: string) => string;

/** Copies stay on the lines of their originals. */
const duplicateStudioSession = (session: StudioSession, own: OwnId): StudioSession => ({
  ...session,
  id: own(session.id),
  entries: session.entries.map((entry) => ({ ...entry, id: own(entry.id) })),
});

const duplicateStudioWeek = (week: StudioWeek, own: OwnId): StudioWeek => ({
  ...week,
  sessions: week.sessions.map((session) => duplicateStudioSession(session, own)),
});

const duplicateStudioBlock = (block: StudioBlock, own: OwnId): StudioBlock => ({
  ...block,
  id: own(block.id),
  weeks: block.weeks.map((week) => duplicateStudioWeek(week, own)),
});

/** An entry in one of the weeks that the client trains. */
export interface Stand extends ExpandedWeek {
  readonly session: StudioSession;
  readonly entry: StudioEntry;
}

/** Tells which entries are meant. */
export type Reach = (entry: StudioEntry, block: StudioBlock) => boolean;

/** Where the meant entries stand, week by week. */
export const standsOf = (blocks: readonly StudioBlock[], isMeant: Reach): Stand[] =>
  expandedWeeks(blocks).flatMap((each) =>
    each.week.sessions.flatMap((session) =>
      session.entries
        .filter((entry) => isMeant(entry, each.block))
        .map((entry) => ({ ...each, session, entry })),
    ),
  );

type Exercise = Pick<StudioEntry, 'exercise_id' | 'activity_type'>;

export const isSameExercise = (a: Exercise, b: Exercise): boolean =>
  a.exercise_id === b.exercise_id && a.activity_type === b.activity_type;

/** A new entry goes on with its exercise's only line, unless that has a place in these weeks already. */
export function onItsLine(
  entry: StudioEntry,
  blocks: readonly StudioBlock[],
  weeks: readonly StudioWeek[],
): StudioEntry {
  // Exercises are compared by id and activity type, not by label, so a renamed entry still counts
  // as alike.
  const alike = standsOf(blocks, (other) => isSameExercise(entry, other));
  // Without an entry alike, the set is empty and the default keeps the entry's own line. With two
  // or more lines, the choice would be arbitrary, so the entry stays on its own as well.
  const [line = entry.track_id, ...others] = new Set(alike.map((stand) => stand.entry.track_id));
  // Weeks are compared as objects, so `weeks` has to come from the same `blocks`. A second entry
  // on the line in one week would make it ambiguous which is which.
  const isTaken = alike.some(({ week }) => weeks.includes(week));
  return others.length > 0 || isTaken ? entry : { ...entry, track_id: line };
}

/** The weeks of these entries, each once. */
export const weeksOf = (stands: readonly Stand[]): number[] => [
  ...new Set(stands.map(({ number }) => number)),
];

/**
 * Gives a source new blocks. An exception moves with its entry's round, or goes with it. `copies` names
 * the copy of each duplicated entry, which gets the same exceptions.
 */
export function rebaseStudioExceptions(
  source: StudioSource,
  blocks: StudioBlock[],
  copies: ReadonlyMap<string, string> = new Map(),
): StudioSource {
  // Holds the ids of the copies too, because their stands are looked up in the new blocks further
  // down.
  const excepted = new Set(
    source.exceptions.flatMap(({ entry_id }) => [entry_id, copies.get(entry_id)]),
  );
  // Lists the stands of each excepted entry by its id. The position in that list is the round: in
  // a week that is trained three times, week 3 of the block is at index 2.
  const roundsIn = (all: readonly StudioBlock[]) =>
    groupBy(
      standsOf(all, ({ id }) => excepted.has(id)),
      ({ entry }) => entry.id,
    );
  const [before, after] = [roundsIn(source.blocks), roundsIn(blocks)];
  // The round stays while the week number may move. An exception at index 2, in week 3, lands in
  // week 5 once two trained weeks are put in front. If the block now repeats only twice, index 2
  // is empty and the exception goes.
  const exceptions = source.exceptions.flatMap((exception) => {
    const { entry_id, week } = exception;
    // An entry that doesn't stand in the exception's week gives -1, which finds no stand below, so
    // such an exception is dropped.
    const round = before.get(entry_id)?.findIndex(({ number }) => number === week) ?? -1;
    return [entry_id, copies.get(entry_id)].flatMap((entry_id = '') => {
      const stand = after.get(entry_id)?.[round];
      // The session is read from the new stand, so the exception follows an entry that was moved
      // to another session.
      return stand
        ? { ...exception, entry_id, session_id: stand.session.id, week: stand.number }
        : [];
    });
  });
  return { ...source, blocks, exceptions };
}

/** Adds a copy behind a block, week or session, together with its exceptions, and a block's tests. */
export function withDuplicate(source: StudioSource, original: Duplicable): StudioSource {
  // Filled by `own` while the blocks are copied, so the rules and exceptions below may read it
  // only after `blocks` is built.
  const copies = new Map<string, string>();
  function own(id: string): string {
    const copy = studioId();
    copies.set(id, copy);
    return copy;
  }
  const duplicated = <Item extends object>(
    items: readonly Item[],
    duplicate: (item: Item, own: OwnId) => Item,
  ) => items.flatMap((item) => (item === original ? [item, duplicate(item, own)] : item));
  // Each level compares its items with `original`, and only one level can match. The copy consists
  // of new objects, so it isn't copied again further in.
  const blocks = duplicated(source.blocks, duplicateStudioBlock).map((block) => ({
    ...block,
    weeks: duplicated(block.weeks, duplicateStudioWeek).map((week) => ({
      ...week,
      sessions: duplicated(week.sessions, duplicateStudioSession),
    })),
  }));
  const isBlock = source.blocks.some((block) => block === original);
  // Only a block's copy brings rules along, and only those whose test entry was copied. The new
  // rule gets its own id and points at the copied entry, but keeps its other fields, such as the
  // reference key.
  const tests = source.rules.flatMap((rule) => {
    const test_entry_id = copies.get(rule.test_entry_id ?? '');
    return isBlock && test_entry_id ? { ...rule, id: studioId(), test_entry_id } : [];
  });
  const rules = [...source.rules, ...tests];
  return rebaseStudioExceptions({ ...source, rules }, blocks, copies);
}

/**
 * Looks through the exceptions as well, since a reference may be used in a single week only and
 * not in the program's own targets.
 */
export const isReferenceUsed = (source: StudioSource, key: string): boolean =>
  source.rules.some(({ reference_key }) => reference_key === key) ||
  [...entriesOf(source.blocks), ...source.exceptions].some(({ targets }) =>
    Object.values(targets).some(({ reference_key }) => reference_key === key),
  );
