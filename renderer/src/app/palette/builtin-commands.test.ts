/*
 * Builds the palette's commands for several roles and languages and checks that no label occurs
 * twice.
 */
import { renderHook } from '@testing-library/react';
import { expect, it } from 'vitest';
import { showLanguage } from '@/i18n';
import { useAuthStore } from '@/stores/auth-store';
import { useCommandPaletteStore } from '@/stores/command-palette-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { useBuiltinCommands } from './builtin-commands';

signedIn();

it.each([
  ['owner', 'en'],
  ['manager', 'de'],
  ['trainer', 'de'],
] as const)('offers a %s every page once (%s)', async (role, language) => {
  await showLanguage(language);
  useAuthStore.getState().setAuth({ ...ACCOUNT, role });
  renderHook(useBuiltinCommands);
  const labels = useCommandPaletteStore.getState().commands.map(({ label }) => label);
  // Keeps each label whose first position is not its own, so that a failure lists the duplicates
  // by name.
  expect(labels.filter((label, index) => labels.indexOf(label) !== index)).toEqual([]);
});
