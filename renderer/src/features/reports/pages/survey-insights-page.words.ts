/*
 * Supplies the English and German wording for the survey analytics: the insights page, a client's
 * metric trends, and the insight messages about falling, rising, stale or unanswered surveys. It
 * is one nested object of plain data, and the path to an entry, such as
 * analytics.surveyMetrics.streak, is the key a translation call uses. Each entry is a pair with
 * the English text first and the German second. Placeholders in double braces are filled in at the
 * time of the call, so wording can change freely here while key names and placeholder names are
 * tied to the callers.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Endings on a key choose a variant by the i18next rules: _one and _other go by count, while
 * _plain and _withChange read as a context that comes before the plural ending, as in
 * desc_plain_one. So missedCheckin.title with a count of 1 gives "no response for 1 day" and with
 * 3 "no response for 3 days"; 0 also takes _other. The percent sign is part of the text, so
 * {{change}} has to arrive as a bare figure. Both texts of a pair must name the same placeholders.
 * The satisfies clause checks the shape yet keeps the exact keys in the type.
 */
export const words = {
  analytics: {
    surveyInsights: {
      title: ['Survey insights', 'Fragebogen-Auswertung'],
      subtitle: ['How reliably your clients answer', 'Wie verlässlich deine Klienten antworten'],
      emptyTitle: ['No surveys were due', 'Keine Fragebögen fällig'],
      emptyDesc: [
        'Clients appear here once a survey is scheduled for them.',
        'Klienten erscheinen hier, sobald ein Fragebogen für sie geplant ist.',
      ],
      answered: ['Answered', 'Beantwortet'],
      skipped: ['Skipped', 'Ausgelassen'],
      rate: ['Completion', 'Antwortquote'],
      survey: ['Survey', 'Fragebogen'],
      clients: ['Clients', 'Klienten'],
      client: ['Client', 'Klient'],
      insights: ['Insights', 'Erkenntnisse'],
      lastAnswer: ['Last answer', 'Letzte Antwort'],
      withSurveys: ['Clients with surveys', 'Klienten mit Fragebögen'],
      withWarnings: ['Clients with warnings', 'Klienten mit Warnung'],
    },
    surveyMetrics: {
      noDataTitle: ['No survey data', 'Keine Fragebogendaten'],
      noMetricsDesc: [
        'Link survey questions to metrics to see their trends here.',
        'Verknüpfe Fragen mit Messwerten, um hier ihren Verlauf zu sehen.',
      ],
      noDataDesc: [
        'Trends appear once the client answers a survey.',
        'Verläufe erscheinen, sobald der Klient einen Fragebogen beantwortet.',
      ],
      insightsHeading: ['Insights', 'Erkenntnisse'],
      metricTrendsHeading: ['Metric trends', 'Verläufe'],
      completionHeading: ['Completion, 90 days', 'Antwortquote, 90 Tage'],
      streak_one: ['{{count}} day in a row', '{{count}} Tag in Folge'],
      streak_other: ['{{count}} days in a row', '{{count}} Tage in Folge'],
      latestChange: [
        'Latest {{change}}% against the earlier average',
        'Zuletzt {{change}} % zum früheren Schnitt',
      ],
      // Of the newer half against the older one. The latest answer may lie elsewhere.
      trend: {
        improving: ['Average rising', 'Schnitt steigt'],
        declining: ['Average falling', 'Schnitt fällt'],
        stable: ['Average stable', 'Schnitt stabil'],
        'insufficient-data': ['Too few data', 'Zu wenig Daten'],
      },
    },
    insights: {
      survey: {
        decliningTrend: {
          title: ['{{metric}} is falling', '{{metric}} sinkt'],
          desc_plain: ['{{metric}} has been trending down.', '{{metric}} zeigt nach unten.'],
          desc_withChange: [
            '{{metric}} has been trending down ({{change}}%) over the analysis period.',
            '{{metric}} zeigt im Zeitraum nach unten ({{change}} %).',
          ],
        },
        improvingTrend: {
          title: ['{{metric}} is rising', '{{metric}} steigt'],
          desc_plain: ['{{metric}} has been trending up.', '{{metric}} zeigt nach oben.'],
          desc_withChange: [
            '{{metric}} has been trending up ({{change}}%) over the analysis period.',
            '{{metric}} zeigt im Zeitraum nach oben ({{change}} %).',
          ],
        },
        staleMetric: {
          title: ['No recent {{metric}} data', 'Keine aktuellen Daten zu {{metric}}'],
          desc_plain_one: [
            'The last entry was one day ago. Ask the client for a check-in.',
            'Der letzte Eintrag liegt einen Tag zurück. Bitte um einen Check-in.',
          ],
          desc_plain_other: [
            'The last entry was {{count}} days ago. Ask the client for a check-in.',
            'Der letzte Eintrag liegt {{count}} Tage zurück. Bitte um einen Check-in.',
          ],
        },
        missedCheckin: {
          title_one: [
            '{{survey}}: no response for {{count}} day',
            '{{survey}}: seit {{count}} Tag keine Antwort',
          ],
          title_other: [
            '{{survey}}: no response for {{count}} days',
            '{{survey}}: seit {{count}} Tagen keine Antwort',
          ],
          desc_plain: [
            'The survey was due and has not been answered.',
            'Der Fragebogen war fällig und wurde nicht beantwortet.',
          ],
        },
      },
    },
  },
} satisfies Words;
