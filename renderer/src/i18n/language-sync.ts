import { dlog } from '@/lib/data-logger';
import { ipc } from '@/lib/ipc';
import { showLanguage } from '.';
import { isLanguage, type Language } from './catalogue';

const STORAGE_KEY = 'quorvandel-language';

function storedLanguage(): Language | undefined {
  const stored = localStorage.getItem(STORAGE_KEY);
  return isLanguage(stored) ? stored : undefined;
}

/** Switches every window of the application, and remembers the choice. */
export function switchLanguage(language: Language): void {
  localStorage.setItem(STORAGE_KEY, language);
  ipc.language.set(language);
}

/**
 * Shows the language of the application's windows and follows every switch of it. Resolves once
 * the page speaks it, with the end of the following.
 */
export async function followLanguage(): Promise<() => void> {
  const end = ipc.language.onChange((language) => void showLanguage(language));
  try {
    const running = await ipc.language.get();
    const chosen = storedLanguage() ?? running;
    await showLanguage(chosen);
    if (chosen !== running) ipc.language.set(chosen);
  } catch (error) {
    dlog.warn('[Language]', 'The page keeps its first language', String(error));
  }
  return end;
}
