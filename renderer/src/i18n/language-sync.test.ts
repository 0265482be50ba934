/*
 * Checks that the page takes over the language reported by the bridge, sends matching crash dialog
 * texts, and copes with a switch during loading.
 */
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
  // The event handler doesn't hand back its promise, so the test has to poll.
  await vi.waitFor(() => expect(i18n.language).toBe('de'));
  expect(setCrashDialogText.mock.lastCall?.[0]).toMatchObject({
    rendererCrashedReload: 'Neu laden',
    rendererCrashedQuit: 'Beenden',
    unresponsiveWait: 'Warten',
  });
  end();
});

it('waits for the texts of the newest language where the windows switch while a page opens', async () => {
  // A fresh instance has no texts yet; with German already loaded, the delay below would never
  // come into play.
  vi.resetModules();
  vi.doMock('./texts-de', async (load) => {
    await new Promise((resolve) => setTimeout(resolve, 50));
    return load();
  });
  const { getI18n } = await import('react-i18next');
  const { i18n: fresh, showLanguage } = await import('.');
  const opening = showLanguage('en');
  const switching = showLanguage('de');
  // The first call finds that German is wanted by now and waits for it too.
  await opening;
  const t = getI18n().getFixedT(fresh.language);
  expect(t('crashDialog.unresponsive.wait')).toBe('Warten');
  await switching;
});
