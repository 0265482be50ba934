/*
 * Holds the English and German wording of the privacy page, English first. The keys lie under two
 * roots: admin.privacy has the title, the loading text and the switch, while legal has the page's
 * subtitle and the text for a failed save. The key allow_client_contacts is spelt like the company
 * field that the page updates.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  admin: {
    privacy: {
      title: ['Privacy', 'Datenschutz'],
      loading: ['Loading the privacy settings …', 'Datenschutzeinstellungen werden geladen …'],
      clients: ['Clients', 'Klienten'],
      toggles: {
        allow_client_contacts: {
          label: ['Allow client contacts', 'Klientenkontakte erlauben'],
          description: [
            'Whether your clients may make contacts in their app.',
            'Ob deine Klienten in ihrer App Kontakte knüpfen dürfen.',
          ],
        },
      },
    },
  },
  legal: {
    intro: [
      'Your company’s privacy settings and legal documents',
      'Datenschutzeinstellungen und Rechtstexte deines Unternehmens',
    ],
    error: [
      'That did not work. Please try again.',
      'Das hat nicht geklappt. Bitte versuche es noch einmal.',
    ],
  },
} satisfies Words;
