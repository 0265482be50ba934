/*
 * Closing or reopening a contract is judged by the client's calendar and beside the client's other
 * contracts. One rule completes the edited row, the other may make a second contract active again;
 * a new contract passes through both untouched.
 */
import { contractChanges, contractToReopen } from '@shared/contracts/contract-changes';
import { dateOnly, utcMidnight } from '@shared/days/civil-day';
import type { TableRow } from '@shared/sdk/table-row';
import type { MirrorReader } from '../../../persistence/reader/mirror-reader';
import { rulesOf } from './edit-rules';

const contractsBeside = (
  reader: MirrorReader,
  { client_id = null }: TableRow<'client_contracts'>,
) => reader.rows('client_contracts', { where: { client_id } });

export const clientContracts = rulesOf<'client_contracts'>({
  completed({ before, change }, { reader, now, calendarOf }) {
    if (!before) return change;
    const { today } = calendarOf(before);
    // At 23:30 UTC on 1 March it is already 2 March for a client one hour ahead, so the stamp
    // becomes midnight UTC of 2 March.
    const contracts = contractsBeside(reader, before);
    // It tells the day on which the contract ended, which is the client's.
    const closedAt = dateOnly(now) === today ? now : utcMidnight(today).toISOString();
    return contractChanges(before, change, closedAt, today, contracts);
  },
  others(_id, { before, change }, { reader, calendarOf }) {
    if (!before) return [];
    const { today } = calendarOf(before);
    const reopened = contractToReopen(before, change, today, contractsBeside(reader, before));
    return reopened ? [{ id: reopened.id, status: 'active', ended_at: null }] : [];
  },
});
