/*
 * Checks that the privacy page counts as unsaved exactly while its switch differs from the stored
 * setting. The company is stubbed with contacts allowed, and the editor registry is asked before
 * the first click, after it and after the second.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { allEditors } from '@/lib/editors/editor-registry';
import { useAuthStore } from '@/stores/auth-store';
import { stubBridge } from '@/test/page-bridge';
import { ACCOUNT, signedIn } from '@/test/signed-in';
import { withCache } from '@/test/with-cache';
import { PrivacySettingsPage } from './privacy-settings-page';

signedIn();

it('holds its tab open for a switch that was moved but not saved, until it is moved back', async () => {
  useAuthStore.getState().setAuth({ ...ACCOUNT, role: 'owner' });
  // This promise never settles, so no legal status can arrive and change the page during the test.
  stubBridge({ legalStatus: () => new Promise(() => {}) });
  // The setting is the text 'true' here, not a boolean, and the switch must still come up checked.
  const company = { id: 'company', allow_client_contacts: 'true' };
  vi.stubGlobal('api', { entity: () => ({ get: async () => ({ success: true, data: company }) }) });
  render(<PrivacySettingsPage />, withCache());
  const control = await screen.findByRole('switch');
  expect(control).toBeChecked();
  const isHeld = () => allEditors().some((editor) => editor.isDirty());
  expect(isHeld()).toBe(false);
  fireEvent.click(control);
  expect(isHeld()).toBe(true);
  fireEvent.click(control);
  expect(isHeld()).toBe(false);
});
