import { type AdminOverviewCounts, deriveAdminOverview } from '@shared/people/admin-overview';
import { type PackedCompanyCoaching, packCoaching } from '@shared/people/company-coaching';
import { heavyTurn } from '../heavy-turn';
import { mirrorReader } from '../persistence/reader/mirror-reader';

/** SQL types its values loosely; the catalogue declares all of these columns as texts. */
const asTexts = <Column extends string>(rows: readonly Readonly<Record<Column, unknown>>[]) =>
  rows as readonly Readonly<Record<Column, string | null> & { id: string }>[];

const readAssignments = (company_id: string) =>
  asTexts(
    mirrorReader.columns('client_trainer_assignments', ['client_contract_id', 'trainer_id'], {
      where: { company_id },
    }),
  );

const readRoles = (where: { company_id: string; role?: string }) =>
  asTexts(mirrorReader.columns('user_company_roles', ['user_id', 'role'], { where }));

/** Yields between the tables. A change that slips in is announced, and the windows read again. */
export async function readCompanyCoaching(company_id: string): Promise<PackedCompanyCoaching> {
  const contracts = asTexts(
    mirrorReader.columns(
      'client_contracts',
      ['id', 'client_id', 'title', 'status', 'start_date', 'end_date'],
      { where: { company_id } },
    ),
  );
  await heavyTurn();
  const assignments = readAssignments(company_id);
  await heavyTurn();
  return packCoaching({ contracts, assignments, roles: readRoles({ company_id }) });
}

/** Counted here, since the rows would take longer to reach a page than the counting takes. */
export async function readAdminOverview(company_id: string): Promise<AdminOverviewCounts> {
  const contracts = asTexts(
    mirrorReader.columns('client_contracts', ['id', 'client_id', 'status', 'end_date'], {
      where: { company_id },
    }),
  );
  await heavyTurn();
  const assignments = readAssignments(company_id);
  await heavyTurn();
  return deriveAdminOverview({
    contracts,
    assignments,
    roles: readRoles({ company_id, role: 'trainer' }),
    now: new Date(),
  });
}
