import { mirrorReader } from '../persistence/reader/mirror-reader';
import { captureIdentity } from '../sdk/identity-guard';

/** The given company, else the session's, else the first in which the user has a role. */
export function requireCompanyId(preferred?: string | null): string {
  if (preferred) return preferred;
  const { userId, companyId } = captureIdentity();
  if (!userId) throw new Error('User not authenticated');
  const found =
    companyId ??
    mirrorReader.first('user_company_roles', {
      where: { user_id: userId },
      orderBy: { company_id: 'asc' },
    })?.company_id;
  if (!found) throw new Error('No company context available');
  return found;
}
