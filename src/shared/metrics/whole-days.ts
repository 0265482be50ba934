import { dailyAggFor } from './catalogue';
import { isNightMetricKey } from './day-keys';
import type { ValuesByDay } from './day-values';

/**
 * Whether a day's value can be judged or averaged. What adds up over a day counts once that is over:
 * nobody has walked much by the morning. Last night's sleep is over at once.
 */
export const isWholeDay = (key: string, day: string, today: string): boolean =>
  dailyAggFor(key) !== 'sum' || day < today || (day === today && isNightMetricKey(key));

export const wholeDaysOf = (key: string, byDay: ValuesByDay, today: string): ValuesByDay =>
  new Map([...byDay].filter(([day]) => isWholeDay(key, day, today)));
