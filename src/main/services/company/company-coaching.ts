import { setImmediate as nextTurn } from 'node:timers/promises';
import { type PackedCompanyCoaching, packCoaching } from '@shared/people/company-coaching';
import { mirrorReader } from '../persistence/reader/mirror-reader';

/** SQL types its values loosely; the catalogue declares all of these columns as texts. */
const asTexts = <Column extends string>(rows: readonly Readonly<Record<Column, unknown>>[]) =>
  rows as readonly Readonly<Record<Column, string | null> & { id: string }>[];

/** Yields between the tables. A change that slips in is announced, and the windows read again. */
export async function readCompanyCoaching(company_id: string): Promise<PackedCompanyCoaching> {
  const ofCompany = { where: { company_id } };
  const contracts = asTexts(
    mirrorReader.columns(
      'client_contracts',
      ['id', 'client_id', 'title', 'status', 'start_date', 'end_date'],
      ofCompany,
    ),
  );
  await nextTurn();
  const assignments = asTexts(
    mirrorReader.columns(
      'client_trainer_assignments',
      ['client_contract_id', 'trainer_id'],
      ofCompany,
    ),
  );
  await nextTurn();
  const roles = asTexts(mirrorReader.columns('user_company_roles', ['user_id', 'role'], ofCompany));
  return packCoaching({ contracts, assignments, roles });
}
