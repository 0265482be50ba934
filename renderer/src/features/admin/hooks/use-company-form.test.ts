/*
 * Runs the company form against a stubbed bridge, where the company row and the intake settings
 * are separate stubs. One test covers which fields are checked before saving, the other the
 * conflict between the user's edits and texts that were stored in the meantime.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { EMPTY_INTAKE_SETTINGS } from '@/features/surveys/lib/intake-settings';
import { ok, stubBridge } from '@/test/page-bridge';
import { signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { useCompanyForm } from './use-company-form';

signedIn();

it('saves an edit beside the path of a logo that another application has stored', async () => {
  // This logo path never becomes an edit at first, so the form leaves it unchecked and the phone
  // number can be saved.
  const company = { id: 'company-1', name: 'Nord', email: 'a@b.de', logo_url: 'logos/nord.png' };
  stubBridge({ intakeGetSettings: async () => ok({}) });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(company) }) });
  const { result } = renderHook(() => useCompanyForm('company-1'), withCache());
  await vi.waitFor(() => expect(result.current.valueIn('name')).toBe('Nord'));
  act(() => result.current.edit('phone', '040 1'));
  await vi.waitFor(() => expect(result.current.canSave).toBe(true));
  // Now the logo is an edit itself, and the same kind of text blocks saving.
  act(() => result.current.edit('logo_url', 'logo.png'));
  expect(result.current.canSave).toBe(false);
});

it('asks about each text that a colleague has saved meanwhile, and only once', async () => {
  const company = { id: 'company-1', name: 'Nord', email: 'a@b.de' };
  const privacy_url = 'https://nord.example';
  // Plays the server's state: reads return it, and the update stub merges its patch into it.
  let stored = { ...EMPTY_INTAKE_SETTINGS, reply_note: 'Thanks', privacy_url };
  const intakeUpdateSettings = vi.fn(async (patch: object) => {
    stored = { ...stored, ...patch };
    return ok(stored);
  });
  stubBridge({ intakeGetSettings: async () => ok(stored), intakeUpdateSettings });
  vi.stubGlobal('api', { entity: () => ({ get: async () => ok(company) }) });
  const { result } = renderHook(() => useCompanyForm('company-1'), withCache());
  await vi.waitFor(() => expect(result.current.valueIn('reply_note')).toBe('Thanks'));
  act(() => result.current.edit('reply_note', 'Thank you'));
  act(() => result.current.edit('privacy_url', `${privacy_url}/own`));
  // Changed behind the form's back. The form still holds Thanks as the text it has seen, and
  // learns of the new one only when saving reads the settings again.
  stored = { ...stored, reply_note: 'We call you', privacy_url: `${privacy_url}/theirs` };
  await act(async () => result.current.save());
  const questionAt = (field: 'reply_note' | 'privacy_url') => {
    const question = result.current.errorIn(field);
    return typeof question === 'object' ? question : undefined;
  };
  await vi.waitFor(() => expect(questionAt('reply_note')?.stored).toBe('We call you'));
  expect(intakeUpdateSettings).not.toHaveBeenCalled();
  act(() => questionAt('reply_note')?.onKeepOwn());
  // One answer isn't enough: the privacy address is still open.
  expect(result.current.canSave).toBe(false);
  act(() => questionAt('privacy_url')?.onTakeStored());
  // Taking the stored address dropped that edit, so only the note is left to save. The first
  // attempt ended without writing and doesn't count as saved.
  expect(result.current).toMatchObject({ canSave: true, failure: undefined, isSaved: false });
  await act(async () => result.current.save());
  await vi.waitFor(() => expect(result.current.isSaved).toBe(true));
  // Keeping the own note marked We call you as seen, so the second attempt asks nothing and sends
  // the note alone.
  expect(intakeUpdateSettings.mock.lastCall).toEqual([{ reply_note: 'Thank you' }]);
});
