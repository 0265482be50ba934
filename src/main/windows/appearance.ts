import type { ResolvedTheme } from '@shared/bridge/members/appearance';
import { isLanguage, type Language, languageOf } from '@shared/text/language';
import { desktop } from '../platform/current';
import { broadcast } from '../services/broadcast';
import { serveMembers } from '../services/ipc/serve-members';

/** What all windows show alike. It lasts as long as the process; pages remember the choice. */
let language: Language | undefined;
let theme: ResolvedTheme = 'dark';

const isTheme = (value: unknown): value is ResolvedTheme => value === 'dark' || value === 'light';

const systemLanguage = () => languageOf(Intl.DateTimeFormat().resolvedOptions().locale);

export function shownLanguage(): Language {
  language ??= systemLanguage();
  return language;
}

export function registerAppearance(): void {
  serveMembers({
    getLanguage: shownLanguage,
    getTheme: () => ({ success: true, data: { theme } }),
    setTheme: (sender, wanted) => {
      if (!isTheme(wanted)) return { success: false, error: 'Unknown theme' };
      theme = wanted;
      // The sender may follow the system: told a fixed theme, it would stop doing so.
      for (const window of desktop().windows.all()) {
        if (window !== sender.window) window.page.send('theme:changed', theme);
      }
      return { success: true };
    },
  });
  desktop().requests.onMessage('set-language', (_sender, wanted) => {
    if (!isLanguage(wanted)) return;
    language = wanted;
    broadcast('language-changed', language);
  });
}
