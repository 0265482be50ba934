/*
 * Holds the English and German texts of the recovery pillar, each as a pair with English first.
 * The nesting gives the key path that components ask for, so renaming a key here breaks its lookup
 * there. Words in double braces are filled in by the caller and must keep the same names in both
 * languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Keys ending in _one and _other are plural forms: the caller asks for the bare key, such as
 * calibrating, and count picks the ending. Thus 1 gives "1 more night" and 4 gives "4 more
 * nights". The entries under state are reached through a key built at run time, so a text search
 * for the full key won't find their use.
 */
export const words = {
  clients: {
    insightsPack: {
      erholung: {
        hint: ['last {{count}} days', 'letzte {{count}} Tage'],
        trend: ['Recovery by day', 'Erholung je Tag'],
        withheldTitle: ['Recovery data not shared', 'Erholungsdaten nicht freigegeben'],
        needsWearable: [
          'Connect a watch to measure recovery.',
          'Verbinde eine Uhr, um die Erholung zu messen.',
        ],
        needsNights_one: ['{{count}} more night', 'Noch {{count}} Nacht'],
        needsNights_other: ['{{count}} more nights', 'Noch {{count}} Nächte'],
        nights: [
          'Nights with readings: {{nights}} ({{min}} needed)',
          'Nächte mit Messwerten: {{nights}} von {{min}} nötigen',
        ],
        bandFrom: ['Range from {{count}} nights', 'Bereich ab {{count}} Nächten'],
        band: {
          above: ['above the usual range', 'über dem gewohnten Bereich'],
          inside: ['within the usual range', 'im gewohnten Bereich'],
          below: ['below the usual range', 'unter dem gewohnten Bereich'],
        },
        withoutHrv: ['computed without HRV', 'ohne HRV berechnet'],
        withoutHrvHint: [
          'From resting pulse and sleep: in the last {{days}} days an HRV arrived on fewer than {{min}} days.',
          'Aus Ruhepuls und Schlaf: in den letzten {{days}} Tagen kam an weniger als {{min}} Tagen eine HRV an.',
        ],
        calibrating_one: ['{{count}} more night', 'noch {{count}} Nacht'],
        calibrating_other: ['{{count}} more nights', 'noch {{count}} Nächte'],
        refGoal: ['Goal {{value}}', 'Ziel {{value}}'],
        refMedian: ['Median {{value}}', 'Median {{value}}'],
        weightAria: ['Weight of {{name}} in the score', 'Gewicht von {{name}} im Wert'],
        state: {
          above: ['above the range', 'über dem Bereich'],
          below: ['below the range', 'unter dem Bereich'],
          inside: ['within the range', 'im Bereich'],
        },
        category: {
          vitals: ['Vitals', 'Vitalwerte'],
          sleep: ['Sleep', 'Schlaf'],
          body: ['Body', 'Körper'],
          activity: ['Activity', 'Aktivität'],
          nutrition: ['Nutrition', 'Ernährung'],
          wellness: ['Well-being', 'Wohlbefinden'],
          blood_markers: ['Blood markers', 'Blutwerte'],
          reproductive: ['Reproductive health', 'Reproduktive Gesundheit'],
        },
      },
    },
  },
} satisfies Words;
