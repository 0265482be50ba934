import type { TemplateDayData } from '@shared/training/template-data';
import { useState } from 'react';

interface Choice {
  readonly id?: string;
  /** It has just been added, so its name is what comes next. */
  readonly isNew?: boolean;
  /** Chooses the day that holds this entry, once it arrives. */
  readonly entryId?: string;
}

/** The day that the editor shows: the first one until another is chosen. */
export function useChosenDay(days: readonly TemplateDayData[]) {
  const [chosen, choose] = useState<Choice>({});
  const holdsChosenEntry = ({ exercises }: TemplateDayData) =>
    exercises.some(({ id }) => id === chosen.entryId);
  const day = days.find((each) => each.id === chosen.id || holdsChosenEntry(each)) ?? days[0];
  // From then on the day itself is chosen, also when that entry is removed.
  if (day && chosen.entryId && holdsChosenEntry(day)) choose({ id: day.id });
  return { day, isNew: chosen.isNew === true && chosen.id === day?.id, choose };
}

export type ChosenDay = ReturnType<typeof useChosenDay>;
