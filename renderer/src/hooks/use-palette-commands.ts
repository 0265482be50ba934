import type { TFunction } from 'i18next';
import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { type PaletteCommand, useCommandPaletteStore } from '@/stores/command-palette-store';
import { useActorScope } from './use-actor-scope';

/**
 * Offers commands in the palette while the caller is mounted. They are built again for a new
 * language, identity or `build`, so keep that function stable.
 */
export function usePaletteCommands(build: (t: TFunction) => readonly PaletteCommand[]): void {
  const { t } = useTranslation();
  const scope = useActorScope();
  // biome-ignore lint/correctness/useExhaustiveDependencies: registering binds them to the identity
  useLayoutEffect(() => {
    const { registerCommands, unregisterCommands } = useCommandPaletteStore.getState();
    const commands = build(t);
    registerCommands(commands);
    return () => unregisterCommands(commands.map(({ id }) => id));
  }, [build, t, scope]);
}
