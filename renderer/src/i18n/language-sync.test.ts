import { expect, it, vi } from 'vitest';
import { stubBridge } from '@/test/page-bridge';
import { i18n } from '.';
import { followLanguage } from './language-sync';

it('uses the language of the windows, and translates the crash dialog', async () => {
  const setCrashDialogText = vi.fn();
  const bridge = stubBridge({ getLanguage: async () => 'en', setCrashDialogText });
  const end = await followLanguage();
  expect(i18n.language).toBe('en');
  expect(setCrashDialogText.mock.lastCall?.[0]).toMatchObject({ unresponsiveWait: 'Wait' });

  bridge.send('onLanguageChange', 'de');
  await vi.waitFor(() => expect(i18n.language).toBe('de'));
  expect(setCrashDialogText.mock.lastCall?.[0]).toMatchObject({
    rendererCrashedReload: 'Neu laden',
    rendererCrashedQuit: 'Beenden',
    unresponsiveWait: 'Warten',
  });
  end();
});
