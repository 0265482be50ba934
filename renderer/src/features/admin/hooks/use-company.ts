/*
 * Reads the signed-in session and the company row, and writes changes to that row. The detail and
 * the privacy view fetch the company through one function but cache it under separate keys. Both
 * wait for a company id.
 */
import type { TableRow } from '@shared/sdk/table-row';
import { useEntityUpdate } from '@/hooks/use-entity';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { type EntityUpdates, IpcError, ipc, unwrap } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { entityInvalidationKeys } from '@/lib/query/table-reads';
import { useQuery } from '@/lib/query/view-query';

export type CompanyRow = TableRow<'companies'>;

/**
 * Five minutes, during which a newly opened screen reuses the cached session without asking again.
 */
const SESSION_FRESH_MS = 5 * 60_000;

/** The account as the main process sees it. */
export const useCurrentSession = () =>
  useIpcQuery(queryKeys.auth.status(), () => ipc.auth.getSession(), {
    staleTime: SESSION_FRESH_MS,
  });

async function readCompany(companyId: Id): Promise<CompanyRow> {
  const company = unwrap(await ipc.entity('companies').get(companyId ?? ''));
  // An empty reply becomes an error, so the queries built on this fail visibly and their data is a
  // row, never null.
  if (!company) throw new IpcError('Company not found');
  return company;
}

export const useCompanyDetail = (companyId: Id) =>
  useQuery({
    queryKey: queryKeys.companies.detail(companyId ?? ''),
    queryFn: () => readCompany(companyId),
    enabled: Boolean(companyId),
  });

/** With `silent`, the caller shows the failure itself. */
export const useUpdateCompany = ({ silent = false } = {}) =>
  useEntityUpdate('companies', { meta: { silent } });

export const usePrivacySettings = (companyId: Id) =>
  useQuery({
    queryKey: queryKeys.privacy.settings(companyId),
    enabled: Boolean(companyId),
    queryFn: async () => {
      const company = await readCompany(companyId);
      // The default 'false' is a non-empty text and therefore truthy, so this value has to be
      // compared and not used as a condition. The other two are real booleans: an acceptance date
      // counts as true, a missing one as false.
      return {
        /** A flag or its text, depending on the company's age. */
        allowClientContacts: company.allow_client_contacts ?? 'false',
        privacyPolicyAccepted: Boolean(company.privacy_policy_accepted_at),
        dataProcessingAgreementSigned: Boolean(company.data_processing_agreement_signed),
      };
    },
  });

export const useUpdatePrivacy = () =>
  useIpcMutation(
    ({ companyId, updates }: { companyId: string; updates: EntityUpdates<CompanyRow> }) =>
      ipc.entity('companies').update(companyId, updates),
    { invalidate: entityInvalidationKeys('companies') },
  );
