import type { StudioEntry, StudioReference, StudioSource } from '@shared/programs/studio-source';
import { useState } from 'react';
import { toggled } from '@/lib/toggled';
import {
  applyStudioEntryEdit,
  type EntryChange,
  entryInWeek,
  exchangeEntry,
  isExceptionOf,
  makesExceptions,
  replaceWeekOfEntry,
  type StudioEditScope,
  type StudioPlace,
} from '../lib/studio-entry-edit';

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

  const withChanges = (start: StudioEntry) =>
    changes.reduce((edited, change) => change(edited), start);
  /** A week has sets and targets of its own, but can neither lose a target nor grow by itself. */
  function editedInWeek(week: number): StudioEntry {
    const start = entryInWeek({ ...source, references }, { ...place, week }, entry);
    const { sets, targets } = withChanges(start);
    const stated = Object.entries({ ...start.targets, ...targets }).map(([metric, target]) => [
      metric,
      { ...target, weekly_increment: undefined },
    ]);
    return { ...start, sets, targets: Object.fromEntries(stated) };
  }
  const edited = isException ? editedInWeek(place.week) : withChanges(entry);

  return {
    edited,
    scope,
    selected,
    resets,
    hasException,
    isException,
    isChanged: changes.length > 0,
    hasEffect:
      (changes.length > 0 || (resets && !isException)) &&
      (scope !== 'selected' || selected.length > 0),
    change: (change: EntryChange) => setChanges((latest) => [...latest, change]),
    setScope,
    toggleWeek: (week: number) => setSelected(toggled(selected, week)),
    setResets,
    result(): StudioSource {
      if (edited.id !== entry.id) return exchangeEntry(source, entry, edited);
      if (!isException)
        return applyStudioEntryEdit(source, edited, {
          ...place,
          scope,
          reset_exceptions: resets,
          change: withChanges,
        });
      return (scope === 'single' ? [place.week] : selected).reduce(
        (latest, week) =>
          replaceWeekOfEntry(latest, references, { ...place, week }, entry, editedInWeek(week)),
        source,
      );
    },
  };
}
