/*
 * Builds the request for a studio tab that belongs to one client, and reads such a client context
 * back from loose string values, accepting only ids in UUID form.
 */
import type { TabRequest } from '@/lib/tabs/tab';
import { screenTab } from '@/lib/tabs/tab-requests';

export interface StudioClientContext {
  readonly companyId: string;
  readonly clientId: string;
  /** Preselected only once the client's contracts confirm it. */
  readonly contractId?: string;
}

/** The studio with one client's programs. */
export const studioTab = (context: StudioClientContext, instanceId?: string): TabRequest => ({
  ...screenTab('program-studio', 'programStudio.title', {
    ...context,
    ...(instanceId && { instanceId }),
  }),
  id: `program-studio:${context.companyId}:${context.clientId}:${context.contractId ?? 'select'}`,
});

const UUID = /^[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

const isId = (value: string | undefined): value is string => UUID.test(value ?? '');

export function studioClientContext({
  companyId,
  clientId,
  contractId,
}: Readonly<Record<string, string | undefined>>): StudioClientContext | undefined {
  // Company and client are both required. A malformed contract id is merely left out, and the tab
  // id then ends in `select`.
  if (!isId(companyId) || !isId(clientId)) return undefined;
  return { companyId, clientId, ...(isId(contractId) && { contractId }) };
}
