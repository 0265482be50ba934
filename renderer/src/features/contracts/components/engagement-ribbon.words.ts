/*
 * Holds the ribbon's texts, each as a pair of English first and German second. Keys ending in
 * `_one` and `_other` are plural forms chosen by `count`, which in `legendMeta` is the number of
 * goals, not contracts. The placeholder names have to match the values passed to `t`, and
 * `satisfies` checks the structure without widening its type.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  contracts: {
    engagement: {
      none: ['No contract history yet', 'Noch keine Vertragshistorie'],
      summary_one: [
        '{{count}} contract over {{months}} mo.',
        '{{count}} Vertrag über {{months}} Mon.',
      ],
      summary_other: [
        '{{count}} contracts over {{months}} mo.',
        '{{count}} Verträge über {{months}} Mon.',
      ],
      segmentTitle: ['{{title}}: {{start}} – {{end}}', '{{title}}: {{start}} – {{end}}'],
      legendMeta_one: [
        '{{start}} – {{end}} · {{completed}}/{{count}} goal',
        '{{start}} – {{end}} · {{completed}}/{{count}} Ziel',
      ],
      legendMeta_other: [
        '{{start}} – {{end}} · {{completed}}/{{count}} goals',
        '{{start}} – {{end}} · {{completed}}/{{count}} Ziele',
      ],
      open: ['open-ended', 'unbefristet'],
      gap_one: ['{{count}} day without a contract', '{{count}} Tag ohne Vertrag'],
      gap_other: ['{{count}} days without a contract', '{{count}} Tage ohne Vertrag'],
      titleFallback: ['Untitled contract', 'Vertrag ohne Titel'],
    },
  },
} satisfies Words;
