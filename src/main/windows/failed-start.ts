import { BRAND_CONFIG } from '@shared/brand/brand-config';
import { failureText } from '@shared/core/failure-text';
import { asRecord } from '@shared/core/guards';
import type { Desktop } from '../platform/desktop';
import { shownLanguage } from '../services/shown-language';

const { appName } = BRAND_CONFIG;

const MESSAGES = {
  de: `${appName} kann nicht starten`,
  en: `${appName} can't start`,
};

const FULL_DISK = {
  de: 'Auf diesem Computer ist kein Speicherplatz mehr frei. Schaffe Platz und starte dann erneut.',
  en: 'There is no space left on this computer. Free some, then start again.',
};

const READ_ONLY = {
  de: 'Im Datenordner der App lässt sich nichts speichern. Prüfe seine Rechte und den Datenträger.',
  en: "Nothing can be saved in the application's data folder. Check its rights and the disk.",
};

/** What the user can mend, by the code of the failure. */
const REMEDIES: Readonly<Record<string, typeof FULL_DISK>> = {
  NO_BROWSER: {
    de: 'Installiere Chrome, Chromium, Edge oder Brave: Die Fenster kommen von diesem Browser.',
    en: 'Install Chrome, Chromium, Edge or Brave: the windows come from that browser.',
  },
  ENOSPC: FULL_DISK,
  SQLITE_FULL: FULL_DISK,
  SQLITE_READONLY: READ_ONLY,
  SQLITE_IOERR_WRITE: READ_ONLY,
};

/** Whoever starts the application from a menu sees no terminal, where its error is printed. */
export async function reportFailedStart({ dialogs }: Desktop, error: unknown): Promise<void> {
  const language = shownLanguage();
  const remedy = REMEDIES[String(asRecord(error).code)]?.[language];
  await dialogs.alert(MESSAGES[language], remedy ?? failureText(error));
}
