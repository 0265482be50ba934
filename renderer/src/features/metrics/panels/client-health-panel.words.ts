/*
 * Holds the health panel's texts as pairs, English first and German second. Code reaches them by
 * their dotted path, such as health.sources.unnamed, so renaming a key means changing its callers
 * too. The wording keeps several situations apart: values that failed to load, consent that is
 * absent, consent that isn't known yet, and a shared category in which nothing was recorded. The
 * panel picks between them by consent and by how complete its data are, so a text must not claim
 * more than its situation allows.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller and must be the same in both languages. Keys
 * ending in _one and _other are plural forms that i18next picks by count: callers ask for
 * daysWithData, and a count of 1 gives "1 day", 3 gives "3 days". The panel's tests look for parts
 * of the English texts, among them "No device", "No measurements" and "It isn’t known" with its
 * curly apostrophe, so rewording those means adapting the tests. `satisfies` checks the shape but
 * keeps the exact keys in the type.
 */
export const words = {
  health: {
    incomplete: [
      'Some device readings could not be loaded.',
      'Einige Gerätewerte konnten nicht geladen werden.',
    ],
    categories: {
      activity: ['Activity', 'Aktivität'],
      sleep: ['Sleep', 'Schlaf'],
      vitals: ['Vitals', 'Vitalwerte'],
      body: ['Body', 'Körper'],
      nutrition: ['Nutrition', 'Ernährung'],
      wellness: ['Well-being', 'Wohlbefinden'],
      blood_markers: ['Blood markers', 'Blutwerte'],
      reproductive: ['Reproductive health', 'Reproduktive Gesundheit'],
    },
    consent: {
      shared: ['Shared', 'Geteilt'],
      visibleWithoutGrant: ['Visible without consent', 'Ohne Freigabe sichtbar'],
      visibleWithoutGrantOwner: ['Visible to you as the owner', 'Für dich als Inhaber sichtbar'],
      notSharedBody: [
        'You see this data with the client’s consent and an active contract.',
        'Diese Daten siehst du mit der Freigabe des Klienten und einem aktiven Vertrag.',
      ],
      noneShared: ['None visible', 'Keine sichtbar'],
      noneSharedBody: [
        'No entries that the client shares with you.',
        'Keine Einträge, die der Klient mit dir teilt.',
      ],
      unknownBody: [
        'It isn’t known yet whether the client shares this data.',
        'Ob der Klient diese Daten teilt, ist noch nicht bekannt.',
      ],
    },
    section: {
      noneRecorded: [
        'No device has recorded anything here.',
        'Hier hat kein Gerät etwas aufgezeichnet.',
      ],
    },
    aggregation: {
      sum: ['daily total', 'Tagessumme'],
      avg: ['daily average', 'Tagesmittel'],
      latest: ['last reading', 'letzte Messung'],
    },
    sparkline: ['{{label}}, recent days', '{{label}}, letzte Tage'],
    daysWithData_one: ['{{count}} day', '{{count}} Tag'],
    daysWithData_other: ['{{count}} days', '{{count}} Tage'],
    night: {
      title: ['Last night', 'Letzte Nacht'],
      delta: ['{{delta}} min vs. the last 7 nights', '{{delta}} min zu den letzten 7 Nächten'],
      noSleepRecorded: ['No sleep received yet', 'Noch kein Schlaf eingegangen'],
      chartLabel: [
        'Sleep of the last {{nights}} nights, last night {{duration}}',
        'Schlaf der letzten {{nights}} Nächte, letzte Nacht {{duration}}',
      ],
      measuredAt: ['Measured {{time}} · {{source}}', 'Gemessen {{time}} · {{source}}'],
      band: {
        above: ['higher than usual', 'höher als gewohnt'],
        inside: ['within the usual range', 'im gewohnten Bereich'],
        below: ['lower than usual', 'niedriger als gewohnt'],
        calibrating_one: ['usual range in {{count}} day', 'gewohnter Bereich in {{count}} Tag'],
        calibrating_other: [
          'usual range in {{count}} days',
          'gewohnter Bereich in {{count}} Tagen',
        ],
      },
    },
    sources: {
      title: ['Sources', 'Quellen'],
      none: [
        'No measurements arrived from any health app in the last 30 days.',
        'In den letzten 30 Tagen kamen von keiner Gesundheits-App Messwerte an.',
      ],
      unnamed: ['Unnamed app', 'Unbenannte App'],
      unknown: [
        'This source is not in the catalogue, so its gaps are not known.',
        'Diese Quelle steht nicht im Katalog, ihre Lücken sind deshalb nicht bekannt.',
      ],
      lastAt: ['Last value {{day}}', 'Letzter Wert {{day}}'],
      clientHint: ['Note in the client app: “{{hint}}”', 'Hinweis in der Klienten-App: „{{hint}}“'],
      deviceTable: ['Which device delivers what?', 'Welches Gerät liefert was?'],
      grade: {
        dependable: ['dependable', 'verlässlich'],
        caution: ['with caution', 'mit Vorsicht'],
        never: ['never delivered', 'wird nie geliefert'],
      },
    },
  },
} satisfies Words;
