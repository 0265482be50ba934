import { clientNameOf } from '@shared/people/display-name';
import type { TFunction } from 'i18next';
import { useCallback } from 'react';
import { useClients } from '@/hooks/use-clients';
import { usePaletteCommands } from '@/hooks/use-palette-commands';
import { clientTab } from '@/lib/tabs/tab-requests';
import type { PaletteCommand } from '@/stores/command-palette-store';
import { openTab } from '@/stores/layout-store';

/** The whole roster is megabytes in a large company, so it is read only while the palette is open. */
export function useClientCommands(isOpen: boolean): void {
  const { clients } = useClients('', { enabled: isOpen });
  const build = useCallback(
    (t: TFunction) => {
      const category = t('commands.category.clients');
      return clients.map((client): PaletteCommand => {
        const { id, firstName, lastName, email } = client;
        const label = clientNameOf(client);
        return {
          id: `client:${id}`,
          label,
          // Two clients may have one name.
          description: label === email ? '' : email,
          category,
          icon: 'user',
          keywords: [email, firstName, lastName].filter(Boolean),
          handler: () => openTab(clientTab(id, label)),
        };
      });
    },
    [clients],
  );
  usePaletteCommands(build);
}
