import type { TableRow } from '@shared/sdk/table-row';
import { isPlanOpen } from '@shared/supplements/dose-slots';
import { rulesOf } from './edit-rules';
import { switched } from './switched';

export const supplementPlans = rulesOf<'supplement_plans'>({
  ...switched<TableRow<'supplement_plans'>>(isPlanOpen),
  /** The day on which a plan is closed is its last. */
  isDoneToday: (plan, _, next) => isPlanOpen(plan) && !isPlanOpen(next),
});
