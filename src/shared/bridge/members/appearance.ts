import type { Language } from '../../text/language';
import { bareRequest, event, message, request } from '../member';

export type ResolvedTheme = 'dark' | 'light';

/** Texts of the two dialogs that the main process shows for a page that has crashed or hangs. */
export type CrashDialogText = Readonly<
  Record<
    | 'rendererCrashedTitle'
    | 'rendererCrashedMessage'
    | 'rendererCrashedReload'
    | 'rendererCrashedQuit'
    | 'unresponsiveTitle'
    | 'unresponsiveMessage'
    | 'unresponsiveWait'
    | 'unresponsiveReload',
    string
  >
>;

/** Language and theme, which all windows share. */
export const appearanceMembers = {
  getLanguage: bareRequest<[], Language>('get-language'),
  setLanguage: message<[language: Language]>('set-language'),
  onLanguageChange: event<Language>('language-changed'),
  setCrashDialogText: message<[text: CrashDialogText]>('set-crash-dialog-text'),

  getTheme: request<[], { readonly theme: ResolvedTheme }>('window:getTheme'),
  setTheme: request<[theme: ResolvedTheme]>('window:setTheme'),
  onThemeChanged: event<ResolvedTheme>('theme:changed'),
};
