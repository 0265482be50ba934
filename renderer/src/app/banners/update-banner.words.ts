/*
 * Holds the English and German texts for the stages of an update, shared by the strip and the
 * dialog that announce it. `{{version}}`, `{{percent}}` and `{{folder}}` are filled in by the
 * caller.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * With version 2.1.0 and percent 40, `downloading` reads "Downloading version 2.1.0: 40%". The
 * percent sign belongs to the text, so callers pass the bare number; German sets a space before
 * it.
 */
export const words = {
  settings: {
    about: {
      updateNoticeTitle: ['Update available', 'Update verfügbar'],
      updateNoticeMessage: [
        'Version {{version}} is available. Update soon to get its fixes and improvements.',
        'Version {{version}} ist verfügbar. Aktualisiere bald, um ihre Korrekturen und Verbesserungen zu erhalten.',
      ],
      downloaded: [
        'Version {{version}} is ready and installs on the next start.',
        'Version {{version}} ist bereit und wird beim nächsten Start installiert.',
      ],
      downloading: [
        'Downloading version {{version}}: {{percent}}%',
        'Version {{version}} wird geladen: {{percent}} %',
      ],
      updateAvailable: [
        'Version {{version}} will be downloaded in the background.',
        'Version {{version}} wird im Hintergrund geladen.',
      ],
      updateAvailableManual: [
        'Download version {{version}}, close the program and replace its folder {{folder}} with the unpacked one.',
        'Lade Version {{version}} herunter, schließe das Programm und ersetze seinen Ordner {{folder}} durch den entpackten.',
      ],
      updateAvailableNoLink: [
        'Version {{version}} is available.',
        'Version {{version}} ist verfügbar.',
      ],
      restartNow: ['Restart now', 'Jetzt neu starten'],
      download: ['Download', 'Herunterladen'],
      later: ['Later', 'Später'],
    },
  },
} satisfies Words;
