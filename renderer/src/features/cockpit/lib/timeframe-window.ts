import {
  type ComparisonWindow,
  resolveComparisonWindow,
} from '@shared/analytics/comparison-window';
import { periodForSelection, type TimeframeSelection, timeframeKey } from '@shared/days/timeframe';
import { todayLocalKey } from '@shared/text/format-date';

export interface FeedScope {
  readonly from: string;
  readonly to: string;
  /** The selection's `timeframeKey`. */
  readonly key: string;
}

/** Undefined for a phase, whose days only the main process knows. */
export function windowOfSelection(
  selection: TimeframeSelection,
  lastDay: string,
): ComparisonWindow | undefined {
  const period = periodForSelection(selection, lastDay);
  return period.type === 'phase' ? undefined : resolveComparisonWindow(period, lastDay);
}

/** For a period that has no day to look back on. */
export const emptyWindowText = ({ start }: Pick<ComparisonWindow, 'start'>) =>
  `clients.cockpit.timeframe.${start > todayLocalKey() ? 'notStarted' : 'notKnownYet'}` as const;

export const feedScopeOf = (
  { start, end }: Pick<ComparisonWindow, 'start' | 'end'>,
  selection: TimeframeSelection,
): FeedScope => ({ from: start, to: end, key: timeframeKey(selection) });
