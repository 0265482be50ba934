import { contractChanges } from '@shared/contracts/contract-changes';
import { dateOnly, utcMidnight } from '@shared/days/civil-day';
import { rulesOf } from './edit-rules';

export const clientContracts = rulesOf<'client_contracts'>({
  completed({ before, change }, { reader, now, calendarOf }) {
    if (!before) return change;
    const { today } = calendarOf(before);
    const { client_id = null } = before;
    const contracts = reader.rows('client_contracts', { where: { client_id } });
    // It tells the day on which the contract ended, which is the client's.
    const closedAt = dateOnly(now) === today ? now : utcMidnight(today).toISOString();
    return contractChanges(before, change, closedAt, today, contracts);
  },
});
