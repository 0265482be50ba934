import type { TableRow } from '@shared/sdk/table-row';
import { isPlanOpen } from '@shared/supplements/schedule';
import { rulesOf } from './edit-rules';
import { switched } from './switched';

const { kept, completed } = switched<TableRow<'supplement_plans'>>(isPlanOpen);

export const supplementPlans = rulesOf<'supplement_plans'>({
  kept,
  /** Without this day, phones ask for a closed plan until its stamp, which this edit moves. */
  completed(edit, moment) {
    const { before, change } = edit;
    return before && !isPlanOpen(before) && !isPlanOpen({ ...before, ...change })
      ? { archived_at: kept(before).archived_at, ...change }
      : completed(edit, moment);
  },
  /** The day on which a plan is closed is its last. */
  isDoneToday: (plan, _, next) => isPlanOpen(plan) && !isPlanOpen(next),
});
