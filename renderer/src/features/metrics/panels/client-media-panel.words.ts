/*
 * Supplies the English and German texts of the photo panel, under the `clients.media` keys that
 * the panel passes to `t`. Each leaf is a pair, English first and German second, and `satisfies
 * Words` checks that shape without widening the keys.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Placeholders are filled by name, so both languages must spell them alike: with `count` 1,
 * `compare` gives "Compare (1/2)" and "Vergleichen (1/2)". The 2 is fixed text, so another number
 * of photos to compare would mean changing both strings.
 */
export const words = {
  clients: {
    media: {
      unknown: [
        'It isn’t known yet whether the client shares body photos.',
        'Ob der Klient Körperfotos teilt, ist noch nicht bekannt.',
      ],
      notSharedHint: [
        'They appear here once the client shares them in their app.',
        'Die Fotos erscheinen hier, sobald der Klient sie in seiner App freigibt.',
      ],
      notShared: [
        'The client doesn’t share body photos with you',
        'Der Klient teilt keine Körperfotos mit dir',
      ],
      empty: [
        'The client has not taken any photos yet',
        'Der Klient hat noch keine Fotos aufgenommen',
      ],
      noneOfPose: ['No photos in this pose', 'Keine Fotos in dieser Pose'],
      loadError: ['The photos could not be loaded', 'Die Fotos konnten nicht geladen werden'],
      imageError: ['The photo could not be loaded', 'Das Foto konnte nicht geladen werden'],
      retry: ['Try again', 'Erneut versuchen'],
      pose: ['Pose', 'Pose'],
      poses: {
        all: ['All poses', 'Alle Posen'],
        front: ['Front', 'Vorne'],
        side_left: ['Left side', 'Seite links'],
        side_right: ['Right side', 'Seite rechts'],
        back: ['Back', 'Hinten'],
        other: ['Other', 'Sonstige'],
      },
      previous: ['Previous', 'Zurück'],
      next: ['Next', 'Weiter'],
      openPhoto: ['Open photo', 'Foto öffnen'],
      select: ['Select for comparison', 'Zum Vergleich auswählen'],
      compare: ['Compare ({{count}}/2)', 'Vergleichen ({{count}}/2)'],
      compareTitle: ['Photo comparison', 'Fotovergleich'],
      photoAlt: ['Photo of {{date}}, {{pose}}', 'Foto vom {{date}}, {{pose}}'],
      bodyFat: ['{{value}}% fat', '{{value}} % Fett'],
    },
  },
} satisfies Words;
