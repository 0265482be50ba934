import { dlog } from '@/lib/data-logger';
import { ipc } from '@/lib/ipc';
import { i18n, showLanguage } from '.';

/** A crashed page can't supply texts, so the main process gets them beforehand. */
function sendCrashDialogText(): void {
  const crashed = i18n.t('crashDialog.rendererCrashed', { returnObjects: true });
  const unresponsive = i18n.t('crashDialog.unresponsive', { returnObjects: true });
  ipc.language.setCrashDialogText({
    rendererCrashedTitle: crashed.title,
    rendererCrashedMessage: crashed.message,
    rendererCrashedReload: crashed.reload,
    rendererCrashedQuit: crashed.quit,
    unresponsiveTitle: unresponsive.title,
    unresponsiveMessage: unresponsive.message,
    unresponsiveWait: unresponsive.wait,
    unresponsiveReload: unresponsive.reload,
  });
}

/**
 * Shows the language of the application's windows and follows every switch of it. Resolves once the
 * page shows it, with the unsubscribe function.
 */
export async function followLanguage(): Promise<() => void> {
  i18n.on('languageChanged', sendCrashDialogText);
  const endEvents = ipc.language.onChange((language) => void showLanguage(language));
  const language = await ipc.language.get().catch((error) => {
    dlog.warn('[Language]', 'The page keeps its first language', String(error));
    return i18n.language;
  });
  await showLanguage(language);
  return () => {
    i18n.off('languageChanged', sendCrashDialogText);
    endEvents();
  };
}
