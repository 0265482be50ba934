/*
 * Works out from the request whose programs it concerns, and which key their shelves use.
 */
import type { ProgramInstance } from '@shared/programs/program-snapshot';
import type { Reach } from '../company/reach';
import type { Call } from '../http/routes';

export type ProgramOwner = Pick<ProgramInstance, 'user_id' | 'company_id' | 'client_contract_id'>;

/** Below these, the same routes serve a client's programs and the caller's own. */
export const OWNER_PATHS = ['api/v2/staff/clients/:contractId', 'api/v2/personal'] as const;

export function programOwner(reach: Reach, { caller, params, request }: Call): ProgramOwner {
  if (params.contractId === undefined) {
    return { user_id: caller.userId, company_id: null, client_contract_id: null };
  }
  // Any method but GET needs the right to create, a preview by POST included.
  reach.assert(caller, request.method === 'GET' ? 'view' : 'create', 'workout_plans');
  const contract = reach.row(caller, 'client_contracts', params.contractId);
  return {
    user_id: String(contract.client_id),
    company_id: reach.company(caller),
    client_contract_id: params.contractId,
  };
}

/**
 * A contract takes precedence, so a client's programs under it and their personal ones lie on
 * separate shelves.
 */
export const ownerKey = (owner: ProgramOwner): string => owner.client_contract_id ?? owner.user_id;
