/*
 * Holds the English and German texts of the analytics explorer, plus the notes on graph results in
 * the client panel. Each leaf is a pair with English first and German second, and the path to it
 * is the key given to t(). Some paths are put together at run time: correlation-row.tsx joins
 * analytics.explorer.strength with a band, so a text can be in use although a search for its full
 * key finds nothing. The explorer branch also serves its neighbours, since the preset form takes
 * its type captions, day counts and accessible name from here.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in _one and _other are plural forms that i18next picks by count, while callers name
 * only the stem: analytics.explorer.lag gives “+1 day” for a count of 1 and “+3 days” for 3. Names
 * in double braces must match what the caller passes and be spelled alike in both languages, or
 * the value is not filled in. Members of groups such as strength and confidence are looked up by
 * code value, so their wording may change freely but their keys may not. The satisfies check tests
 * the shape and still keeps the exact keys in the type.
 */
export const words = {
  analytics: {
    clientPanel: {
      graphs: {
        noResultData: [
          'The analysis ran, but found no data for these metrics.',
          'Die Analyse ist durchgelaufen, hat für diese Messwerte aber keine Daten gefunden.',
        ],
        noCorrelation: [
          'No correlation: these metrics were measured together on too few days.',
          'Keine Korrelation: Diese Messwerte liegen an zu wenigen Tagen gemeinsam vor.',
        ],
        resultsAvailable: [
          'The results are ready. The full page shows them under “Explorer”.',
          'Die Ergebnisse liegen vor. Die ganze Seite zeigt sie unter „Explorer“.',
        ],
      },
    },
    explorer: {
      presetsAria: ['Analytics presets', 'Analysevorlagen'],
      presetGroups: {
        system: ['System', 'System'],
        company: ['Company', 'Unternehmen'],
        personal: ['Personal', 'Persönlich'],
      },
      presetTypeAria: ['{{name}} ({{type}})', '{{name}} ({{type}})'],
      createPreset: ['Create Preset', 'Vorlage erstellen'],
      deletePreset: ['Delete preset', 'Vorlage löschen'],
      deletePresetAria: ['Delete preset {{name}}', 'Vorlage {{name}} löschen'],
      deletePresetQuestion: [
        '“{{name}}” will be deleted for good.',
        '„{{name}}“ wird endgültig gelöscht.',
      ],
      choosePreset: [
        'Choose a preset to run it for this client.',
        'Wähle eine Vorlage, um sie für diesen Klienten auszuführen.',
      ],
      type: {
        correlation: ['Correlation', 'Korrelation'],
        trend: ['Trend', 'Trend'],
        dashboard: ['Dashboard', 'Dashboard'],
      },
      queued: ['Queued …', 'In der Warteschlange …'],
      computing: ['Computing …', 'Wird berechnet …'],
      jobProcessing: [
        '{{type}}: the result appears here as soon as the server is done.',
        '{{type}}: Das Ergebnis erscheint hier, sobald der Server fertig ist.',
      ],
      jobFailed: ['The analysis failed', 'Die Analyse ist fehlgeschlagen'],
      unknownError: ['The server gave no reason.', 'Der Server hat keinen Grund genannt.'],
      cancelled: ['The job was cancelled.', 'Der Auftrag wurde abgebrochen.'],
      insights: ['Insights', 'Erkenntnisse'],
      insightsHelp: [
        'The clearest relationships, in words. They do not show a cause.',
        'Die deutlichsten Zusammenhänge in Worten. Eine Ursache belegen sie nicht.',
      ],
      correlations: ['Correlations', 'Korrelationen'],
      correlationsHelp: [
        'From −1 (opposite directions) to +1 (same direction).',
        'Von −1 (gegenläufig) bis +1 (gleichläufig).',
      ],
      trends: ['Trends', 'Trends'],
      trendsHelp: [
        'One point for each day with a value.',
        'Ein Punkt für jeden Tag mit einem Wert.',
      ],
      noData: ['Not enough data', 'Zu wenige Daten'],
      noTrendsTitle: ['No trends', 'Keine Trends'],
      noTrendsDesc: [
        'None of these metrics has values in this period.',
        'Keiner dieser Messwerte hat Werte in diesem Zeitraum.',
      ],
      trendMetricsAria: ['Trend metrics', 'Messwerte im Verlauf'],
      sparklineAria: [
        'Trend of {{label}}, latest value {{value}}',
        'Verlauf von {{label}}, letzter Wert {{value}}',
      ],
      metricKeyTitle: ['Key: {{key}}', 'Schlüssel: {{key}}'],
      unitLabel: ['Unit: {{unit}}', 'Einheit: {{unit}}'],
      units: {
        sessions: ['sessions', 'Einheiten'],
        doses: ['doses', 'Einnahmen'],
        days: ['days', 'Tage'],
      },
      daysCount_one: ['{{count}} day', '{{count}} Tag'],
      daysCount_other: ['{{count}} days', '{{count}} Tage'],
      correlationRowAria: [
        '{{labelA}} and {{labelB}}: {{coefficient}}',
        '{{labelA}} und {{labelB}}: {{coefficient}}',
      ],
      lag_one: ['+{{count}} day', '+{{count}} Tag'],
      lag_other: ['+{{count}} days', '+{{count}} Tage'],
      lagTitle_one: [
        'The second metric follows {{count}} day later',
        'Der zweite Messwert folgt {{count}} Tag später',
      ],
      lagTitle_other: [
        'The second metric follows {{count}} days later',
        'Der zweite Messwert folgt {{count}} Tage später',
      ],
      points_one: ['{{count}} point', '{{count}} Punkt'],
      points_other: ['{{count}} points', '{{count}} Punkte'],
      confidenceTitle: [
        'Confidence: {{confidence}} (data points: {{count}})',
        'Konfidenz: {{confidence}} (Datenpunkte: {{count}})',
      ],
      confidence: {
        high: ['high', 'hoch'],
        medium: ['medium', 'mittel'],
        low: ['low', 'niedrig'],
      },
      strength: {
        strong: ['strong', 'stark'],
        moderate: ['moderate', 'moderat'],
        weak: ['weak', 'schwach'],
        negligible: ['none', 'keiner'],
      },
      coefficient: {
        strong: [
          'Strong relationship: the two values nearly always change together.',
          'Starker Zusammenhang: Die beiden Werte ändern sich fast immer gemeinsam.',
        ],
        moderate: [
          'Moderate relationship: the two values often change together.',
          'Moderater Zusammenhang: Die beiden Werte ändern sich oft gemeinsam.',
        ],
        weak: [
          'Weak relationship: the two values sometimes change together.',
          'Schwacher Zusammenhang: Die beiden Werte ändern sich manchmal gemeinsam.',
        ],
        negligible: [
          'No relationship: the two values change independently.',
          'Kein Zusammenhang: Die beiden Werte ändern sich unabhängig voneinander.',
        ],
      },
    },
  },
} satisfies Words;
