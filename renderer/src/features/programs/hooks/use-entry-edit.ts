import type { StudioEntry, StudioReference, StudioSource } from '@shared/programs/studio-source';
import { useState } from 'react';
import { toggled } from '@/lib/toggled';
import {
  applyStudioEntryEdit,
  type EntryChange,
  entryInWeek,
  exchangeEntries,
  isExceptionOf,
  lineOf,
  makesExceptions,
  reachOf,
  replaceWeekOfEntry,
  type StudioEditScope,
  type StudioPlace,
  studioEntryOccurrences,
  withExercise,
} from '../lib/studio-entry-edit';
import { onItsLine, standsOf } from '../lib/studio-structure';

export type EntryEdit = ReturnType<typeof useEntryEdit>;

/**
 * The edit of one entry and the weeks that it is meant for. A week with an exception opens on its
 * own values: an edit of the pattern would change every week but the one that was clicked.
 * `references` hold what the shown weeks are reckoned with.
 */
export function useEntryEdit(
  source: StudioSource,
  references: StudioReference[],
  place: StudioPlace,
  entry: StudioEntry,
) {
  const hasException = source.exceptions.some(isExceptionOf(place, entry.id));
  const [scope, setScope] = useState<StudioEditScope>(hasException ? 'single' : 'pattern');
  const [changes, setChanges] = useState<readonly EntryChange[]>([]);
  const [selected, setSelected] = useState([place.week]);
  const [resets, setResets] = useState(false);
  const isException = makesExceptions(scope);
  const line = lineOf(source, entry, place.week);

  const withChanges = (start: StudioEntry) =>
    changes.reduce((edited, change) => change(edited), start);
  /** A week has sets and targets of its own, but can neither lose a target nor grow by itself. */
  function editedInWeek(place: StudioPlace, entry: StudioEntry): StudioEntry {
    const start = entryInWeek({ ...source, references }, place, entry);
    const { sets, targets } = withChanges(start);
    const stated = Object.entries({ ...start.targets, ...targets }).map(([metric, target]) => [
      metric,
      { ...target, weekly_increment: undefined },
    ]);
    return { ...start, sets, targets: Object.fromEntries(stated) };
  }
  const options = { ...place, scope, reset_exceptions: resets, change: withChanges };
  const isReached = reachOf(entry, options);
  const chosen = scope === 'single' ? [place.week] : selected;
  const reached = isException
    ? line.filter(({ number }) => chosen.includes(number))
    : standsOf(source.blocks, isReached);
  const own = isException ? editedInWeek(place, entry) : withChanges(entry);
  const isExchanged = own.id !== entry.id;
  const weeks = reached.map(({ week }) => week);
  const edited = isExchanged ? onItsLine(own, source.blocks, weeks) : own;
  const change = (next: EntryChange) => setChanges((latest) => [...latest, next]);

  return {
    edited,
    scope,
    selected,
    /** Where it changes an entry, week by week. */
    reached,
    /** How often the entry's line is trained. */
    total: studioEntryOccurrences(source, entry.track_id),
    /** Those that can be chosen. */
    weeks: line.map(({ number }) => number),
    resets,
    isExchanged,
    hasException,
    isException,
    isChanged: changes.length > 0,
    hasEffect: (changes.length > 0 || (resets && !isException)) && reached.length > 0,
    change,
    /** Puts the picked exercise in the entry's place. */
    exchange: (picked: StudioEntry) => change((latest) => withExercise(latest, entry, picked)),
    setScope,
    toggleWeek: (week: number) => setSelected(toggled(selected, week)),
    setResets,
    result(): StudioSource {
      if (isExchanged) {
        const { track_id } = edited;
        return exchangeEntries(source, isReached, (each) => ({ ...withChanges(each), track_id }));
      }
      if (!isException) return applyStudioEntryEdit(source, edited, options);
      return reached.reduce((latest, { block, session, number, entry }) => {
        const at = { block_id: block.id, session_id: session.id, week: number };
        return replaceWeekOfEntry(latest, references, at, entry, editedInWeek(at, entry));
      }, source);
    },
  };
}
