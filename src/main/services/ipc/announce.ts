import type { CompanyChange } from '@shared/bridge/company-change';
import { leftNoTrace } from '../sdk/offline/server/failures';
import type { RequestContext } from './request-table';

/**
 * Runs a write that only the server holds, then notifies the windows, unless the account has
 * changed meanwhile.
 */
export async function writeAndAnnounce<T>(
  { account }: RequestContext,
  write: () => Promise<T>,
  announce: (change: CompanyChange) => void,
): Promise<T> {
  const { userId: actor, companyId } = account;
  if (!companyId) throw new Error('Not authenticated');
  const result = await write().catch((error) => {
    // It may have worked: whoever looks before trying again then finds it.
    if (!leftNoTrace(error) && account.isSame()) announce({ actor, companyId });
    throw error;
  });
  announce({ actor, companyId });
  return result;
}
