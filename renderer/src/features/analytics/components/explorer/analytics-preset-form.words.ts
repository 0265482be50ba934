/*
 * Holds the preset form's texts as pairs, English first and German second.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The names needsMetric, needsTwoMetrics and tooManyMetrics are return values of metricsProblem,
 * and the keys under typeDescription are the analysis types, so renaming one means changing the
 * form too. The limit in tooManyMetrics comes in as max, which keeps the number itself out of the
 * texts.
 */
export const words = {
  analytics: {
    presetForm: {
      type: ['Type of analysis', 'Art der Analyse'],
      typeDescription: {
        correlation: [
          'Find relationships between metrics',
          'Zusammenhänge zwischen Messwerten finden',
        ],
        trend: ['Track metric changes over time', 'Messwerte im Verlauf verfolgen'],
        dashboard: ['Combined correlations + trends', 'Korrelationen und Trends zusammen'],
      },
      description: ['Description (optional)', 'Beschreibung (optional)'],
      metrics: ['Metrics ({{chosen}} chosen)', 'Messwerte ({{chosen}} gewählt)'],
      searchMetrics: ['Search metrics', 'Messwerte suchen'],
      exerciseVolume: ['{{name}}: volume', '{{name}}: Volumen'],
      share: ['Share with the whole company', 'Mit dem ganzen Unternehmen teilen'],
      needsName: ['Give the preset a name.', 'Gib der Vorlage einen Namen.'],
      needsMetric: ['Choose at least one metric.', 'Wähle mindestens einen Messwert.'],
      needsTwoMetrics: ['Choose at least two metrics.', 'Wähle mindestens zwei Messwerte.'],
      tooManyMetrics: ['Choose at most {{max}} metrics.', 'Wähle höchstens {{max}} Messwerte.'],
    },
  },
} satisfies Words;
