import { isText, type UnknownRecord } from '@shared/core/guards';
import { dateOnly, isDayKey } from '@shared/days/civil-day';
import { badRequest } from '../http/refusal';
import type { Call } from '../http/routes';
import type { ServerParts } from '../route-family';
import type { Row } from '../tables/stored-table';

export const DAY_OVERRIDES = 'day_overrides';

export function dayOf(body: UnknownRecord): string {
  if (!isDayKey(body.override_date)) throw badRequest('Invalid date', { field: 'override_date' });
  return body.override_date;
}

/** Whose day it is: the client of the contract, or the caller outside the staff's routes. */
export function ownerOf(
  { reach }: Pick<ServerParts, 'reach'>,
  { caller, params }: Call,
  contractId: unknown,
): UnknownRecord {
  if (params.ns && params.ns !== 'staff') return { user_id: caller.userId };
  if (!isText(contractId)) throw badRequest('A contract is needed');
  const { id, client_id, company_id } = reach.row(caller, 'client_contracts', contractId);
  return { user_id: client_id, company_id, client_contract_id: id };
}

export const overrideOf = (
  { database }: Pick<ServerParts, 'database'>,
  userId: unknown,
  feature: string,
  day: string,
): Row | undefined =>
  database.find(
    DAY_OVERRIDES,
    (row) =>
      row.user_id === userId && row.feature === feature && dateOnly(row.override_date) === day,
  )[0];
