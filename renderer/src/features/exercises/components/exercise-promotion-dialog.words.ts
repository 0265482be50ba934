/*
 * English and German texts for the promotion dialog, with one body for each moment of sharing: at
 * once, when a template is assigned, or when a programme is released. Both languages need the
 * {{name}} placeholder, which the dialog fills with the exercise's name.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The text for a release sits under programStudio, apart from the other two, so a body has to be
 * looked up by its full path.
 */
export const words = {
  workouts: {
    promotion: {
      title: ['Share your private exercise?', 'Private Übung freigeben?'],
      body: [
        'In a client’s plan, “{{name}}” becomes an exercise of your company that your colleagues can see. This can’t be undone.',
        'Im Plan eines Klienten wird „{{name}}“ zur Übung deines Unternehmens und für dein Team sichtbar. Das lässt sich nicht rückgängig machen.',
      ],
      templateBody: [
        'When this template is assigned to a client, “{{name}}” becomes an exercise of your company that your colleagues can see. This can’t be undone.',
        'Sobald diese Vorlage zugewiesen wird, wird „{{name}}“ zur Übung deines Unternehmens und für dein Team sichtbar. Das lässt sich nicht rückgängig machen.',
      ],
      remember: ['Don’t ask again', 'Nicht mehr fragen'],
      confirm: ['Add and share', 'Hinzufügen und freigeben'],
    },
  },
  programStudio: {
    promotionRelease: [
      'When this programme is released, “{{name}}” becomes an exercise of your company that your colleagues can see. This can’t be undone.',
      'Sobald dieses Programm veröffentlicht wird, wird „{{name}}“ zur Übung deines Unternehmens und für dein Team sichtbar. Das lässt sich nicht rückgängig machen.',
    ],
  },
} satisfies Words;
