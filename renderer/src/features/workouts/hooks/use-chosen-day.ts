import { parseSpecificDates } from '@shared/supplements/schedule';
import type { TemplateDayData } from '@shared/training/template-data';
import { useState } from 'react';
import { clientDay } from '@/hooks/use-client-day';
import type { Id } from '@/lib/query/keys/key';

interface Choice {
  readonly id?: string;
  /** It has just been added, so its name is what comes next. */
  readonly isNew?: boolean;
  /** Chooses the day that holds this entry, once it arrives. */
  readonly entryId?: string;
}

/** Of a program, which has a date for each workout. */
function nextDue(days: readonly TemplateDayData[], today: string): Choice {
  const due = days.flatMap(({ id, specific_dates }) =>
    [...parseSpecificDates(specific_dates)].map((date) => ({ id, date })),
  );
  const ahead = due.filter(({ date }) => date >= today);
  return ahead.sort((a, b) => a.date.localeCompare(b.date))[0] ?? {};
}

/** The day that the editor shows: the client's next one, or else the first, until another is chosen. */
export function useChosenDay(days: readonly TemplateDayData[], clientId: Id) {
  const [chosen, choose] = useState(() => nextDue(days, clientDay(clientId).today));
  const holdsChosenEntry = ({ exercises }: TemplateDayData) =>
    exercises.some(({ id }) => id === chosen.entryId);
  const day = days.find((each) => each.id === chosen.id || holdsChosenEntry(each)) ?? days[0];
  // From then on the day itself is chosen, also when that entry is removed.
  if (day && chosen.entryId && holdsChosenEntry(day)) choose({ id: day.id });
  return { day, isNew: chosen.isNew === true && chosen.id === day?.id, choose };
}

export type ChosenDay = ReturnType<typeof useChosenDay>;
