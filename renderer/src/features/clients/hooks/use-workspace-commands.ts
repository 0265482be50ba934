/*
 * Builds the palette commands for one client and hands the builder to `usePaletteCommands`. Each
 * panel passed in becomes a command that jumps to it, preceded by one that starts a note if the
 * user may create notes and the notes panel is among them. The builder receives the translate
 * function, so labels are made when it is called, not when the hook runs.
 */
import { displayNameOf } from '@shared/people/display-name';
import type { Person } from '@shared/people/person';
import type { TFunction } from 'i18next';
import { useCallback } from 'react';
import { usePaletteCommands } from '@/hooks/use-palette-commands';
import { useTablePermission } from '@/hooks/use-table-permission';
import type { ClientPanelConfig } from '@/lib/client-panels';
import { useViewActive } from '@/lib/query/view-activity';
import type { PaletteCommand } from '@/stores/command-palette-store';
import type { useWorkspaceNavigation } from './use-workspace-navigation';

type Navigation = ReturnType<typeof useWorkspaceNavigation>;

const NONE: readonly PaletteCommand[] = [];

/** What the client on screen offers in the command palette, under their name. */
export function useWorkspaceCommands(
  client: Person,
  panels: readonly ClientPanelConfig[],
  { openPanel, openSetupIntent }: Pick<Navigation, 'openPanel' | 'openSetupIntent'>,
): void {
  const isShown = useViewActive();
  const { canCreate } = useTablePermission('client_notes');
  // Its identity changes with any value it closes over, so a dependency left out here would keep
  // commands for an earlier client or permission.
  const build = useCallback(
    (t: TFunction): readonly PaletteCommand[] => {
      // An inactive view stays mounted and still runs this hook, so it has to offer nothing by
      // itself.
      if (!isShown) return NONE;
      const category = displayNameOf(client) ?? t('common.unknownPerson');
      const addNote: PaletteCommand = {
        id: 'client-notes:add',
        label: t('clients.notes.add'),
        category,
        icon: 'plus',
        handler: () => openSetupIntent({ panelId: 'notes', action: 'create' }),
      };
      return [
        ...(canCreate && panels.some(({ id }) => id === 'notes') ? [addNote] : []),
        ...panels.map(({ id, labelKey, icon }) => ({
          id: `client-panel:${id}`,
          label: t(labelKey),
          category,
          icon,
          handler: () => openPanel(id),
        })),
      ];
    },
    [isShown, client, canCreate, panels, openPanel, openSetupIntent],
  );
  usePaletteCommands(build);
}
