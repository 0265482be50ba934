import type { StudioEntry, StudioSource } from '@shared/programs/studio-source';
import { useState } from 'react';
import { toggled } from '@/lib/toggled';
import {
  applyStudioEntryEdit,
  changeAlongLine,
  entryInWeek,
  isExceptionOf,
  makesExceptions,
  patternInWeek,
  replaceWeekOfEntry,
  type StudioEditScope,
  type StudioPlace,
  statedForWeek,
} from '../lib/studio-entry-edit';

export type EntryEdit = ReturnType<typeof useEntryEdit>;

/**
 * The edit of one entry and the weeks that it is meant for. A week with an exception opens on its
 * own values: an edit of the pattern would change every week but the one that was clicked.
 */
export function useEntryEdit(source: StudioSource, place: StudioPlace, entry: StudioEntry) {
  const hasException = source.exceptions.some(isExceptionOf(place, entry.id));
  const startOf = (scope: StudioEditScope) => {
    if (scope === 'single') return entryInWeek(source, place, entry);
    return scope === 'selected' ? patternInWeek(source, place, entry) : entry;
  };
  const [scope, setScope] = useState<StudioEditScope>(hasException ? 'single' : 'pattern');
  const [changed, setChanged] = useState<StudioEntry>();
  const [selected, setSelected] = useState([place.week]);
  const [resets, setResets] = useState(false);
  const edited = changed ?? startOf(scope);
  const isException = makesExceptions(scope);

  return {
    edited,
    scope,
    selected,
    resets,
    hasException,
    isException,
    isChanged: changed !== undefined,
    hasEffect:
      (changed !== undefined || (resets && !isException)) &&
      (scope !== 'selected' || selected.length > 0),
    change: (part: Partial<StudioEntry>) =>
      setChanged((latest) => ({ ...(latest ?? edited), ...part })),
    /** What was typed comes along; the week's other overrides don't. */
    chooseScope(next: StudioEditScope): void {
      setChanged(changed && changeAlongLine(startOf(scope), changed)(startOf(next)));
      setScope(next);
    },
    toggleWeek: (week: number) => setSelected(toggled(selected, week)),
    setResets,
    result(): StudioSource {
      const result = isException ? statedForWeek(source, place, entry, edited) : edited;
      return scope === 'single'
        ? replaceWeekOfEntry(source, place, entry, result)
        : applyStudioEntryEdit(source, result, {
            ...place,
            scope,
            selected_weeks: selected,
            reset_exceptions: resets,
          });
    },
  };
}
