import { act, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeAll, expect, it, vi } from 'vitest';
import { showLanguage } from '@/i18n';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { toPlanListItem } from '../lib/supplement-records';
import { SupplementPlanRow } from './supplement-plan-row';

signedIn();
beforeAll(() => showLanguage('en'));

it('lets a closed plan run again once, however often that is chosen meanwhile', async () => {
  const row = { id: 'plan', status: 'completed', updated_at: '2026-01-04T09:00:00Z' } as const;
  let finish = () => {};
  const written = new Promise<void>((resolve) => {
    finish = resolve;
  });
  const create = vi.fn(async () => {
    await written;
    return ok({ id: 'successor' });
  });
  stubBridge();
  vi.stubGlobal('api', {
    entity: () => ({
      get: async () => ok(row),
      getPageAdvanced: async () => ok({ items: [], total: 0 }),
      create,
    }),
  });
  const plan = { ...toPlanListItem(row), name: 'Winter', active: false };
  const state = { status: 'inactive', isHidden: false, isOpen: false, onToggle() {} } as const;
  render(
    <SupplementPlanRow plan={plan} state={state} clientId="kim" contractId="contract" />,
    withCache(),
  );
  const select = screen.getByRole('combobox', { name: 'Status' });
  const chooseActive = async () => {
    await userEvent.click(select);
    const option = screen.queryByRole('option', { name: 'Active' });
    if (option) await userEvent.click(option);
  };
  await chooseActive();
  await vi.waitFor(() => expect(create).toHaveBeenCalled());
  await chooseActive();
  await act(async () => finish());
  await vi.waitFor(() => expect(select).toBeEnabled());
  expect(create).toHaveBeenCalledTimes(1);
});
