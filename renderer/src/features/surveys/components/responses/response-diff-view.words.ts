/*
 * English and German wording for comparing one survey submission with the one before it. Each leaf
 * is a pair, English first and German second, and the nesting spells the lookup key: the German
 * half of surveys.diff.nav.next is "Nächste Einsendung". Names in double braces are filled in by
 * the caller, so response-row.tsx has to pass changed and total for surveys.diff.column.value.
 * Renaming a key or a placeholder therefore means changing its callers as well.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in _one and _other are looked up without the ending, and i18next picks the form from
 * count: sinceLast with a count of 1 gives "1 day after the previous submission", while 0 and 3
 * take the _other form. Both forms must stay side by side. The satisfies check verifies the shape
 * against Words and still keeps the exact keys in the type.
 */
export const words = {
  surveys: {
    /** These say that answers differ, never whether that is good. */
    diff: {
      nav: {
        previous: ['Previous submission', 'Vorherige Einsendung'],
        next: ['Next submission', 'Nächste Einsendung'],
        position: ['Submission {{index}} of {{total}}', 'Einsendung {{index}} von {{total}}'],
      },
      first: {
        title: ['First submission', 'Erste Einsendung'],
        description: [
          'There is no earlier one to compare it with.',
          'Es gibt keine frühere zum Vergleichen.',
        ],
      },
      unavailable: {
        title: ['No comparison possible', 'Kein Vergleich möglich'],
        description: [
          'One of the two submissions does not record which version of the form was answered.',
          'Bei einer der beiden Einsendungen ist nicht festgehalten, welche Fassung des Formulars beantwortet wurde.',
        ],
      },
      partial: {
        title: ['The form changed in between', 'Das Formular wurde dazwischen geändert'],
        description: [
          'Only questions that both versions share are compared.',
          'Verglichen werden nur Fragen, die in beiden Fassungen vorkommen.',
        ],
      },
      noLongerAsked: ['No longer asked', 'Wird nicht mehr gefragt'],
      incomparable: {
        added: ['new in this version', 'neu in dieser Fassung'],
        removed: ['no longer asked', 'wird nicht mehr gefragt'],
        typeChanged: ['asked in a different way', 'wird anders gefragt'],
      },
      changedSummary: [
        '{{count}} of {{total}} answers changed',
        '{{count}} von {{total}} Antworten geändert',
      ],
      noneChanged: ['No answer changed', 'Keine Antwort geändert'],
      sinceLast_one: [
        '{{count}} day after the previous submission',
        '{{count}} Tag nach der vorherigen Einsendung',
      ],
      sinceLast_other: [
        '{{count}} days after the previous submission',
        '{{count}} Tage nach der vorherigen Einsendung',
      ],
      sinceLastUnknown: ['since the previous submission', 'seit der vorherigen Einsendung'],
      unchangedShow_one: [
        'Show {{count}} unchanged answer',
        '{{count}} unveränderte Antwort zeigen',
      ],
      unchangedShow_other: [
        'Show {{count}} unchanged answers',
        '{{count}} unveränderte Antworten zeigen',
      ],
      unchangedHide_one: [
        'Hide {{count}} unchanged answer',
        '{{count}} unveränderte Antwort ausblenden',
      ],
      unchangedHide_other: [
        'Hide {{count}} unchanged answers',
        '{{count}} unveränderte Antworten ausblenden',
      ],
      beforeLabel: ['Before', 'Vorher'],
      afterLabel: ['Now', 'Jetzt'],
      noAnswer: ['No answer', 'Keine Antwort'],
      metric: ['Metric: {{name}}', 'Messwert: {{name}}'],
      column: {
        value: ['{{changed}} of {{total}} changed', '{{changed}} von {{total}} geändert'],
        unavailable: ['—', '—'],
        unavailableTitle: [
          'No earlier submission of the same version of the form',
          'Keine frühere Einsendung derselben Fassung des Formulars',
        ],
      },
    },
  },
} satisfies Words;
