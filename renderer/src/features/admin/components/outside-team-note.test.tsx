/*
 * Renders the note against two stubbed assignments and checks, for one choice of trainers per row,
 * whether its text appears. The role goes into the auth store before rendering, because the
 * component reads it from there.
 */
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { OutsideTeamNote } from './outside-team-note';

signedIn();

it.each([
  ['nobody of theirs', 'manager', ['stranger'], true],
  ["another manager's trainer", 'manager', ['theirs'], true],
  ['somebody of theirs, too', 'manager', ['stranger', 'own'], false],
  ['themselves', 'manager', [ACCOUNT.userId], false],
  ['nobody yet', 'manager', [], false],
  ['a stranger, as the owner, who sees everybody', 'owner', ['stranger'], false],
] as const)('tells a manager who chooses %s', async (_, role, trainerIds, isTold) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role });
  // The account leads 'own', while 'theirs' belongs to a colleague. So for a manager, 'own' and
  // the account's own id are what silence the note.
  const items = [
    { id: 'a', manager_id: ACCOUNT.userId, trainer_id: 'own' },
    { id: 'b', manager_id: 'colleague', trainer_id: 'theirs' },
  ];
  const getPageAdvanced = vi.fn(async () => ({ success: true, data: { items, total: 2 } }));
  vi.stubGlobal('api', { entity: () => ({ getPageAdvanced }) });
  const { cache, wrapper } = withCache();
  render(<OutsideTeamNote trainerIds={trainerIds} />, { wrapper });
  // The note renders nothing until the assignments are loaded, so without this wait the rows that
  // expect no note would pass too early.
  await vi.waitFor(() => expect(cache.isFetching()).toBe(0));
  expect(screen.queryAllByText(/^Nicht aus deinem Team/)).toHaveLength(isTold ? 1 : 0);
});
