import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useCompanyForm } from './use-company-form';

signedIn();

it('saves an edit beside the path of a logo that another application has stored', async () => {
  const company = { id: 'company-1', name: 'Nord', email: 'a@b.de', logo_url: 'logos/nord.png' };
  stubBridge({ intakeGetSettings: async () => ok({}) });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(company) }) });
  const { result } = renderHook(() => useCompanyForm('company-1'), withCache());
  await vi.waitFor(() => expect(result.current.valueIn('name')).toBe('Nord'));
  act(() => result.current.edit('phone', '040 1'));
  await vi.waitFor(() => expect(result.current.canSave).toBe(true));
  act(() => result.current.edit('logo_url', 'logo.png'));
  expect(result.current.canSave).toBe(false);
});
