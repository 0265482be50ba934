/*
 * Settles who adopts a program and for whom, from the signed-in identity and the mirrored
 * contract. Callers that must stop on a bad contract use the throwing form, while listings use the
 * one that answers null. The resulting scope is what a program's user, company and contract are
 * later compared with.
 */
import { asRecord, isUuid } from '@shared/core/guards';
import type { ProgramTarget } from '@shared/programs/program-adoption';
import type { ProgramInstance } from '@shared/programs/program-snapshot';
import { mirrorReader } from '../../persistence/reader/mirror-reader';
import { ContractsApiError } from '../../sdk/contracts-api-error';
import { captureIdentity } from '../../sdk/identity-guard';

export interface AdoptionScope {
  /** Who adopts. */
  readonly owner: string;
  /** Whose program it is: the contract's client, or else the owner. */
  readonly user: string;
  readonly company: string | null;
  readonly contractId: string | null;
}

const refusal = (code: string, status: number) => new ContractsApiError(code, status, code);

export function resolveScope(contractId: string | null): AdoptionScope {
  const { userId: owner, companyId: company } = captureIdentity();
  // The shape is checked before the sign-in, so a malformed id gives 400 even when nobody is
  // signed in.
  if (contractId !== null && !isUuid(contractId)) throw refusal('invalid_contract', 400);
  if (!owner) throw refusal('not_authenticated', 401);
  if (contractId === null) {
    // Only a session without a company may adopt for itself; within a company, null is refused.
    if (company) throw refusal('contract_required', 400);
    return { owner, user: owner, company, contractId };
  }
  const contract = mirrorReader.get('client_contracts', contractId);
  // One 403 covers a contract that isn't mirrored, has no client or belongs to another company.
  if (!company || !contract?.client_id || contract.company_id !== company) {
    throw refusal('contract_unavailable', 403);
  }
  return { owner, user: contract.client_id, company, contractId };
}

/** Null when the contract isn't available to the signed-in company. */
export function findScope(contractId: string | null): AdoptionScope | null {
  try {
    return resolveScope(contractId);
  } catch (error) {
    // Only the 403 becomes null; 400 and 401 still reach the caller.
    if (asRecord(error).status === 403) return null;
    throw error;
  }
}

export const isInScope = (program: ProgramInstance, scope: AdoptionScope): boolean =>
  program.user_id === scope.user &&
  program.company_id === scope.company &&
  program.client_contract_id === scope.contractId;

/** Every live contract of the client, whatever its status. */
export function readProgramTargets(client_id: string): ProgramTarget[] {
  const { userId, companyId: company_id } = captureIdentity();
  if (!userId || !company_id) return [];
  return mirrorReader.rows('client_contracts', { where: { client_id, company_id } }).map((row) => ({
    id: row.id,
    client_id,
    company_id,
    title: row.title || row.id,
    status: row.status ?? null,
    start_date: row.start_date ?? null,
    end_date: row.end_date ?? null,
  }));
}
