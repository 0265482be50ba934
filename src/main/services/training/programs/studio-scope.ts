/*
 * Turns a scope name into the signed-in user and company, and builds route paths from that
 * identity. The identity is read anew on each call, so a result holds only for the account of that
 * moment and has to be compared again after a wait. Bad scopes, ids, contracts and oversized
 * inputs throw here, before a request is made.
 */
import { uuid } from '@shared/programs/template-checks';
import { accountContextChanged, ContractsApiError } from '../../sdk/contracts-api-error';
import { captureIdentity } from '../../sdk/identity-guard';

/**
 * Compared with the string's length, which counts UTF-16 units and not bytes. Exactly 1,900,000
 * still passes.
 */
const MAX_BODY_LENGTH = 1_900_000;

export interface StudioIdentity {
  readonly user: string;
  /** Null in the personal scope. */
  readonly company: string | null;
}

export const contextChanged = () => accountContextChanged('Account context changed');

export function scopeIdentity(scope: string): StudioIdentity {
  if (scope !== 'company' && scope !== 'personal') {
    throw new ContractsApiError('Invalid scope', 400, 'invalid_scope');
  }
  const { userId: user, companyId: company } = captureIdentity();
  if (!user) throw new ContractsApiError('Not authenticated', 401, 'not_authenticated');
  if (scope === 'personal') return { user, company: null };
  if (!company) throw new ContractsApiError('Company required', 403, 'scope_denied');
  return { user, company };
}

/**
 * A personal identity has a null company and so still matches when the same user is now in a
 * company; a company identity needs both to be equal.
 */
export function isSignedInAs({ user, company }: StudioIdentity): boolean {
  const { userId, companyId } = captureIdentity();
  return user === userId && (company === null || company === companyId);
}

/** An id that may appear in a route. */
export function idPath(id: string): string {
  if (!uuid(id)) throw new ContractsApiError('Invalid identifier', 400, 'invalid_id');
  return id;
}

/** Returns the input's JSON. */
export function assertBounded(input: unknown): string {
  const body = JSON.stringify(input);
  if (body.length > MAX_BODY_LENGTH) {
    throw new ContractsApiError('Program is too large', 400, 'program_limit');
  }
  return body;
}

/** Below `/api/v2`. */
export const templatesPath = (scope: string): string =>
  `/${scopeIdentity(scope).company ? 'staff' : 'personal'}/program-templates`;

/**
 * The contract must agree with the scope: a company needs a UUID, the personal scope needs null.
 * Drafts call this for the check alone.
 */
export function instancesPath(scope: string, contractId: string | null): string {
  if (scopeIdentity(scope).company) {
    if (!uuid(contractId))
      throw new ContractsApiError('Contract required', 400, 'invalid_contract');
    return `/staff/clients/${contractId}/program-instances`;
  }
  if (contractId !== null) {
    throw new ContractsApiError('Personal programs have no contract', 400, 'invalid_contract');
  }
  return '/personal/program-instances';
}
