/*
 * Holds the English and German wording of the nutrition cards, including the one for body weight,
 * whose texts sit under the same `nutrition` key.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `bandHint` brings its own ± and percent sign, spaced as each language wants it, so the caller
 * passes a bare number. `gaugeDetail` needs both `hit` and `count`, while `gaugeDetailDays` is for
 * a gauge that knows its days but not its hits. `noTarget` serves as the empty text of both gauges
 * and of the weekday table, and `noWeight` stands in for a missing weight as well as for an empty
 * list of readings. Titles with `{{unit}}` get the unit the trainer works in, so no unit is
 * written into the text. `onPace` and `offPace` cover a known pace; an unknown one is shown as a
 * dash instead.
 */
export const words = {
  clients: {
    insightsPack: {
      nutrition: {
        weekdayTitle: ['Hit rate by weekday', 'Trefferquote nach Wochentag'],
        bandHint: [
          'a hit lies within ±{{pct}}% of the target',
          'ein Treffer liegt ±{{pct}} % um das Ziel',
        ],
        proteinGauge: ['Protein', 'Protein'],
        caloriesGauge: ['Calories', 'Kalorien'],
        gaugeDetail_one: ['{{hit}} of {{count}} day', '{{hit}} von {{count}} Tag'],
        gaugeDetail_other: ['{{hit}} of {{count}} days', '{{hit}} von {{count}} Tagen'],
        gaugeDetailDays_one: ['from {{count}} day', 'aus {{count}} Tag'],
        gaugeDetailDays_other: ['from {{count}} days', 'aus {{count}} Tagen'],
        noTarget: ['No day with intake and target', 'Kein Tag mit Zufuhr und Ziel'],
        basisDays: ['Basis', 'Basis'],
        hitDays: ['Hits', 'Treffer'],
        hitRate: ['Hit rate', 'Trefferquote'],
        logged: ['Logged', 'Erfasst'],
        avgVsTarget: ['Of target', 'Vom Ziel'],
        gapsTitle: ['Logging gaps', 'Lücken im Tagebuch'],
        gapsHint: ['days in a row without an entry', 'Tage am Stück ohne Eintrag'],
        currentGap: ['Open gap', 'Offene Lücke'],
        longestGap: ['Longest gap', 'Längste Lücke'],
        gapStart: ['From', 'Von'],
        gapEnd: ['To', 'Bis'],
        gapDays: ['Days', 'Tage'],
        noGaps: ['No gaps in this period.', 'Keine Lücken in diesem Zeitraum.'],
        weightTitle: ['Body weight ({{unit}})', 'Körpergewicht ({{unit}})'],
        noGoalBasis: [
          'no weight goal to measure the pace against',
          'kein Gewichtsziel, an dem sich das Tempo messen lässt',
        ],
        smoothed: ['Smoothed', 'Geglättet'],
        smoothedLabel_one: [
          'Smoothed weight, {{count}} value',
          'Geglättetes Gewicht, {{count}} Wert',
        ],
        smoothedLabel_other: [
          'Smoothed weight, {{count}} values',
          'Geglättetes Gewicht, {{count}} Werte',
        ],
        trendPerWeek: ['Trend per week', 'Trend je Woche'],
        readings_one: ['{{count}} reading', '{{count}} Messung'],
        readings_other: ['{{count}} readings', '{{count}} Messungen'],
        target: ['Target', 'Ziel'],
        requiredPerWeek: ['Required per week', 'Nötig je Woche'],
        observedPerWeek: ['Observed per week', 'Beobachtet je Woche'],
        onPace: ['at the goal’s pace', 'im Tempo des Ziels'],
        offPace: ['not at the goal’s pace', 'nicht im Tempo des Ziels'],
        weightValue: ['Weight ({{unit}})', 'Gewicht ({{unit}})'],
        noWeight: [
          'No weight was recorded in this period.',
          'In diesem Zeitraum wurde kein Gewicht erfasst.',
        ],
      },
    },
  },
} satisfies Words;
