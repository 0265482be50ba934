import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { EMPTY_INTAKE_SETTINGS } from '@/features/surveys/lib/intake-settings';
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

it('asks before the note after submitting replaces that of a colleague', async () => {
  const company = { id: 'company-1', name: 'Nord', email: 'a@b.de' };
  let stored = { ...EMPTY_INTAKE_SETTINGS, reply_note: 'Thanks' };
  const intakeUpdateSettings = vi.fn(async (patch: object) => {
    stored = { ...stored, ...patch };
    return ok(stored);
  });
  stubBridge({ intakeGetSettings: async () => ok(stored), intakeUpdateSettings });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(company) }) });
  const { result } = renderHook(() => useCompanyForm('company-1'), withCache());
  await vi.waitFor(() => expect(result.current.valueIn('reply_note')).toBe('Thanks'));
  act(() => result.current.edit('reply_note', 'Thank you'));
  stored = { ...stored, reply_note: 'We call you' };
  await act(async () => result.current.save());
  const question = { stored: 'We call you', onKeepOwn: expect.any(Function) };
  await vi.waitFor(() => expect(result.current.errorIn('reply_note')).toMatchObject(question));
  expect(intakeUpdateSettings).not.toHaveBeenCalled();
  expect(result.current.canSave).toBe(false);
  const choice = result.current.errorIn('reply_note');
  act(() => typeof choice === 'object' && choice.onKeepOwn());
  await vi.waitFor(() => expect(result.current.canSave).toBe(true));
  await act(async () => result.current.save());
  await vi.waitFor(() => expect(stored.reply_note).toBe('Thank you'));
});
