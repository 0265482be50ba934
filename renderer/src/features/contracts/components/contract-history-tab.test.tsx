import type { PageQuery } from '@shared/mirror/page-query';
import { render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import type { Contract } from '../lib/contract';
import { HistoryTab } from './contract-history-tab';

signedIn();

const CONTRACT = { id: 'contract', signed_at: '2026-01-01T00:00:00Z' } as Contract;

it.each([
  [500, false],
  [501, true],
])('with %i changes in the log, points to older ones: %s', async (total, isCut) => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  stubBridge();
  vi.stubGlobal('api', {
    entity: (name: string) => ({
      async getPageAdvanced({ limit = 0 }: PageQuery) {
        const log = Array.from({ length: name === 'auditLog' ? total : 0 }, (_, id) => ({ id }));
        return { success: true, data: { items: log.slice(0, limit), total: log.length } };
      },
    }),
  });
  render(<HistoryTab contract={CONTRACT} />, { wrapper: withCache().wrapper });
  await screen.findByRole('listitem');
  expect(screen.queryByText('Ältere Änderungen stehen im Änderungsprotokoll.') !== null).toBe(
    isCut,
  );
});
