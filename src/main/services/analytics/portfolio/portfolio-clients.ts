/** Whose figures a member of staff sees. A contract counts whatever its status. */
import type { TableRow } from '@shared/sdk/table-row';
import type { MirrorReader } from '../../persistence/reader/mirror-reader';

export interface Viewer {
  readonly userId: string | null;
  readonly companyId: string | null;
  readonly roles: readonly string[];
}

export type Contract = TableRow<'client_contracts'>;

export const clientIdsOf = (contracts: readonly Contract[]): string[] => [
  ...new Set(contracts.flatMap(({ client_id }) => client_id || [])),
];

export async function assignedContracts(
  reader: MirrorReader,
  trainerIds: readonly string[],
  company_id: string,
): Promise<Contract[]> {
  const assignments = await reader.collect('client_trainer_assignments', {
    where: { trainer_id: { in: trainerIds }, company_id },
  });
  const id = { in: assignments.flatMap(({ client_contract_id }) => client_contract_id || []) };
  return reader.collect('client_contracts', { where: { id, company_id } });
}

function teamContracts(reader: MirrorReader, manager_id: string, company_id: string) {
  const team = reader.rows('manager_trainer_assignments', { where: { manager_id, company_id } });
  const trainerIds = team.flatMap(({ trainer_id }) => trainer_id || []);
  return assignedContracts(reader, trainerIds, company_id);
}

const SCOPE_MISMATCH = 'Analytics portfolio scope does not match the signed-in account';

/** The signed-in member's own portfolio, by the most senior role. */
export async function resolvePortfolioClientIds(
  reader: MirrorReader,
  { userId, companyId, roles }: Viewer,
): Promise<string[]> {
  if (!userId || !companyId) throw new Error(SCOPE_MISMATCH);
  if (roles.includes('owner') || roles.includes('admin')) {
    const where = { company_id: companyId };
    return clientIdsOf(await reader.collect('client_contracts', { where }));
  }
  if (roles.includes('manager')) return clientIdsOf(await teamContracts(reader, userId, companyId));
  if (roles.includes('trainer')) {
    return clientIdsOf(await assignedContracts(reader, [userId], companyId));
  }
  throw new Error('Analytics portfolio requires a staff role');
}

export interface PortfolioSubject {
  readonly trainerId: string;
  readonly companyId: string;
  /** Without it, the signed-in member gets the portfolio of their role. */
  readonly portfolioScope?: 'trainer' | 'manager-team';
}

export async function portfolioClientIds(
  reader: MirrorReader,
  viewer: Viewer,
  { trainerId, companyId, portfolioScope }: PortfolioSubject,
): Promise<string[]> {
  if (companyId !== viewer.companyId) throw new Error(SCOPE_MISMATCH);
  if (!portfolioScope && trainerId === viewer.userId) {
    return resolvePortfolioClientIds(reader, viewer);
  }
  return clientIdsOf(
    await (portfolioScope === 'manager-team'
      ? teamContracts(reader, trainerId, companyId)
      : assignedContracts(reader, [trainerId], companyId)),
  );
}
