import { groupBy } from '@shared/core/group-by';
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

export const metricsOf = (values: Partial<Record<StudioMetric, unknown>>): StudioMetric[] =>
  PROGRAM_STUDIO_METRICS.filter((metric) => values[metric] !== undefined);

export const entriesOf = (blocks: readonly StudioBlock[]): StudioEntry[] =>
  blocks.flatMap(({ weeks }) =>
    weeks.flatMap(({ sessions }) => sessions.flatMap(({ entries }) => entries)),
  );

export const isSwimming = ({ activity_type }: { readonly activity_type?: string }): boolean =>
  activity_type?.startsWith('swim') ?? false;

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

/** Copies stay on the lines of their originals. */
export const duplicateStudioSession = (session: StudioSession): StudioSession => ({
  ...session,
  id: studioId(),
  entries: session.entries.map((entry) => ({ ...entry, id: studioId() })),
});

export const duplicateStudioWeek = (week: StudioWeek): StudioWeek => ({
  ...week,
  sessions: week.sessions.map(duplicateStudioSession),
});

export const duplicateStudioBlock = (block: StudioBlock): StudioBlock => ({
  ...block,
  id: studioId(),
  weeks: block.weeks.map(duplicateStudioWeek),
});

export interface ExpandedWeek {
  /** From 1, in the whole program. */
  readonly number: number;
  readonly week: StudioWeek;
  readonly block: StudioBlock;
  /** The place of the week in the block's pattern. */
  readonly position: number;
}

/** Every week that the client trains, with each repetition of a block. */
export const expandedWeeks = (blocks: readonly StudioBlock[]): ExpandedWeek[] =>
  blocks
    .flatMap((block) =>
      Array.from({ length: block.repeat }, () =>
        block.weeks.map((week, position) => ({ block, week, position })),
      ).flat(),
    )
    .map((each, index) => ({ ...each, number: index + 1 }));

export const occurrencesBySession = (blocks: readonly StudioBlock[]) =>
  groupBy(
    expandedWeeks(blocks).flatMap(({ week, number }) =>
      week.sessions.map((session) => ({ session, number })),
    ),
    ({ session }) => session.id,
  );

/** Gives a source new blocks. An exception moves with its session's round, or goes when that does. */
export function rebaseStudioExceptions(source: StudioSource, blocks: StudioBlock[]): StudioSource {
  const [before, after] = [occurrencesBySession(source.blocks), occurrencesBySession(blocks)];
  const exceptions = source.exceptions.flatMap((exception) => {
    const round = before
      .get(exception.session_id)
      ?.findIndex(({ number }) => number === exception.week);
    const moved = after.get(exception.session_id)?.[round ?? -1];
    return moved?.session.entries.some(({ id }) => id === exception.entry_id)
      ? { ...exception, week: moved.number }
      : [];
  });
  return { ...source, blocks, exceptions };
}

export const isReferenceUsed = (source: StudioSource, key: string): boolean =>
  source.rules.some(({ reference_key }) => reference_key === key) ||
  [...entriesOf(source.blocks), ...source.exceptions].some(({ targets }) =>
    Object.values(targets).some(({ reference_key }) => reference_key === key),
  );
