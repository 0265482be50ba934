import type { CompanySettingsDto } from '@shared/bridge/members/company-settings';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { ipc, unwrap } from '@/lib/ipc';
import { companySettingsQuery } from '@/lib/query/company-settings-query';
import { queryKeys } from '@/lib/query/keys';
import type { Id } from '@/lib/query/keys/key';
import { useQuery } from '@/lib/query/view-query';

type Cards = CompanySettingsDto['dashboard_cards'];

export const useCompanySettings = (companyId: Id) =>
  useQuery({ ...companySettingsQuery(companyId), meta: { background: true } });

/**
 * `cardsOf` gets the template as the server has it now, and removes it with null. The cache takes the
 * server's whole response, which other screens share.
 */
export const useSetCompanyDashboardTemplate = (companyId: Id) =>
  useIpcMutation(
    async (cardsOf: (stored: Cards) => Cards) => {
      if (!companyId) throw new Error('No company');
      const { dashboard_cards } = unwrap(await ipc.companySettings.get(companyId));
      return ipc.companySettings.setDashboardTemplate(companyId, cardsOf(dashboard_cards));
    },
    {
      onSuccess: (settings, _cards, _prepared, { client }) =>
        client.setQueryData(queryKeys.companySettings.detail(companyId), settings),
    },
  );

/** Writes a preset for every active client; the change of their table refreshes what shows them. */
export const useApplyCompanyDashboardTemplate = () =>
  useIpcMutation(() => ipc.clientDashboardSettings.applyToAll());
