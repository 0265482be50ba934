import {
  type ComparisonWindow,
  resolveComparisonWindow,
} from '@shared/analytics/comparison-window';
import { periodForSelection, type TimeframeSelection, timeframeKey } from '@shared/days/timeframe';

export interface FeedScope {
  readonly from: string;
  readonly to: string;
  /** The selection's `timeframeKey`. */
  readonly key: string;
}

/** Undefined for a phase, whose days only the main process knows. */
export function windowOfSelection(
  selection: TimeframeSelection,
  today: string,
): ComparisonWindow | undefined {
  const period = periodForSelection(selection, today);
  return period.type === 'phase' ? undefined : resolveComparisonWindow(period, today);
}

export const feedScopeOf = (
  { start, end }: Pick<ComparisonWindow, 'start' | 'end'>,
  selection: TimeframeSelection,
): FeedScope => ({ from: start, to: end, key: timeframeKey(selection) });
