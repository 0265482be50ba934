/*
 * Holds the dialog's texts, English first and German second. The dialog fills in `deviceTz` and
 * `profileTz` by exactly these names, so both languages and the caller must change together.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  settings: {
    timezone: {
      mismatchTitle: ['Update your time zone?', 'Zeitzone aktualisieren?'],
      mismatchBody: [
        'This device is set to {{deviceTz}}, your profile to {{profileTz}}. Reminders, recurring tasks and weekly figures follow your profile.',
        'Dieses Gerät steht auf {{deviceTz}}, dein Profil auf {{profileTz}}. Erinnerungen, wiederkehrende Aufgaben und Wochenwerte richten sich nach deinem Profil.',
      ],
      mismatchUpdate: ['Update', 'Aktualisieren'],
      mismatchKeep: ['Keep', 'Beibehalten'],
    },
  },
} satisfies Words;
