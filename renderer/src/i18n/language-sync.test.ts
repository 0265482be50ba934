import { afterEach, expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { i18n } from '.';
import { followLanguage, switchLanguage } from './language-sync';

afterEach(() => localStorage.clear());

it('uses the language of the windows, and translates the crash dialog', async () => {
  const setCrashDialogText = vi.fn();
  const setLanguage = vi.fn();
  const bridge = stubBridge({ getLanguage: async () => 'en', setLanguage, setCrashDialogText });
  const end = await followLanguage();
  expect(i18n.language).toBe('en');
  expect(setCrashDialogText.mock.lastCall?.[0]).toMatchObject({ unresponsiveWait: 'Wait' });

  switchLanguage('de');
  expect(setLanguage).toHaveBeenCalledWith('de');
  bridge.send('onLanguageChange', 'de');
  await vi.waitFor(() => expect(i18n.language).toBe('de'));
  expect(setCrashDialogText.mock.lastCall?.[0]).toMatchObject({
    rendererCrashedReload: 'Neu laden',
    rendererCrashedQuit: 'Beenden',
    unresponsiveWait: 'Warten',
  });
  end();

  // Nothing is left of the choice but the other windows' language.
  localStorage.clear();
  stubBridge({ getLanguage: async () => 'de', setLanguage, setCrashDialogText });
  (await followLanguage())();
  stubBridge({ getLanguage: async () => 'en', setLanguage, setCrashDialogText });

  // A new start begins with what was chosen, and tells the other windows.
  setLanguage.mockClear();
  (await followLanguage())();
  expect(i18n.language).toBe('de');
  expect(setLanguage).toHaveBeenCalledWith('de');
});
