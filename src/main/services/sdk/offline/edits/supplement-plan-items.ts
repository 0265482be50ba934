import { localClock } from '@shared/days/zoned-clock';
import { rulesOf } from './edit-rules';

export const supplementPlanItems = rulesOf<'supplement_plan_items'>({
  /** Each form is kept: its client may have taken a dose of which nobody here has heard yet. */
  keptUntil(item, { now, calendarOf }) {
    const { today, zone } = calendarOf(item);
    return `${today} ${localClock(Date.parse(now), zone)}`;
  },
});
