import type { DashboardCardSlot } from '@shared/clients/dashboard-cards';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc } from '@/lib/ipc';
import { companySettingsQuery } from '@/lib/query/company-settings-query';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';

export const useCompanySettings = (companyId: Id) =>
  useQuery({ ...companySettingsQuery(companyId), meta: { background: true } });

/**
 * Null removes the template. The cache takes the server's whole response, which other screens
 * share.
 */
export const useSetCompanyDashboardTemplate = (companyId: Id) =>
  useIpcMutation(
    async (cards: readonly DashboardCardSlot[] | null) => {
      if (!companyId) throw new Error('No company');
      return ipc.companySettings.setDashboardTemplate(companyId, cards);
    },
    {
      onSuccess: (settings, _cards, _prepared, { client }) =>
        client.setQueryData(queryKeys.companySettings.detail(companyId), settings),
    },
  );

/** Writes a preset for every active client; the change of their table refreshes what shows them. */
export const useApplyCompanyDashboardTemplate = () =>
  useIpcMutation(() => ipc.clientDashboardSettings.applyToAll());
