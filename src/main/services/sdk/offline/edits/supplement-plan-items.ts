import { localMoment } from '@shared/days/client-day';
import { rulesOf } from './edit-rules';

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  /** The server refuses null for no rule. */
  completed: ({ change: { rrule_string, ...change } }) =>
    typeof rrule_string === 'string' ? { ...change, rrule_string } : change,
  /** Each form is kept: its client may have taken a dose of which nobody here has heard yet. */
  keptUntil: (item, { now, calendarOf }) => localMoment(now, calendarOf(item).zone),
});
