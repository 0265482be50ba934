/*
 * Runs the query against a stubbed bridge and separates three outcomes: settings, null without a
 * company, and an error.
 */
import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { companySettingsQuery } from './company-settings-query';
import { createQueryClient } from './query-client';

const read = (answer: object, companyId: string | null = 'company-1') => {
  stubBridge({ getCompanySettings: async () => answer });
  // A new client for each read, so that no earlier answer comes from the cache.
  return createQueryClient().fetchQuery({
    ...companySettingsQuery(companyId),
    meta: { background: true },
  });
};

it('never mistakes a failure for empty settings', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(await read({ success: true, data: { cycle_tracking: true } })).toEqual({
    cycle_tracking: true,
  });
  // This empty answer would be an error if it were looked at; null shows that the bridge wasn't
  // asked.
  expect(await read({}, null)).toBeNull();
  await expect(read({ success: false })).rejects.toThrow('Failed to load company settings');
  // Success without data counts as a failure too.
  await expect(read({ success: true })).rejects.toThrow('Failed to load company settings');
  const refusal = { success: false, error: 'Not yours', status: 403 };
  await expect(read(refusal)).rejects.toMatchObject({ message: 'Not yours', status: 403 });
  logged.mockRestore();
});
