/*
 * Reads a client's dashboard preset and offers to save or reset it. Both writes put the new preset
 * straight into the cache entry that the read uses, so it shows without another request.
 */
import type { DashboardCardSlot, DashboardPreset } from '@shared/clients/dashboard-cards';
import { useIpcMutation } from '@/hooks/use-ipc-mutation';
import { useIpcQuery } from '@/hooks/use-ipc-query';
import { ipc } from '@/lib/ipc';
import { queryKeys } from '@/lib/query/keys';
import { useQueryClient } from '@/lib/query/view-query';

/** The preset is read by client and written by contract. */
export function useClientDashboardSettings(clientId: string, contractId: string) {
  const cache = useQueryClient();
  const presetKey = queryKeys.clients.dashboardPreset(clientId);
  const commitPresetToCache = (preset: DashboardPreset) => cache.setQueryData(presetKey, preset);
  return {
    preset: useIpcQuery(presetKey, () => ipc.clientDashboardSettings.get(clientId)),
    save: useIpcMutation(
      (cards: readonly DashboardCardSlot[]) => ipc.clientDashboardSettings.save(contractId, cards),
      {
        // The second argument is what was passed to save, so the cache holds the cards as they
        // were sent.
        onSuccess: (_, cards) => commitPresetToCache({ cards, configured: true }),
      },
    ),
    reset: useIpcMutation(() => ipc.clientDashboardSettings.reset(contractId), {
      // No cards and configured false stand for a client without a preset of their own.
      onSuccess: () => commitPresetToCache({ cards: [], configured: false }),
    }),
  };
}
