/*
 * Pairs the English name of each system preset with its German one. `presetLabel` turns the table
 * round to get from the English name to the key, then translates by that key.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The match is exact: if "Sleep & Mood" were reworded here alone, that preset would show the
 * server's English name in German too.
 */
export const words = {
  analytics: {
    explorer: {
      /** The English texts are the server's names, by which `presetLabel` finds them. */
      systemPresets: {
        trainingRecovery: ['Training & Recovery', 'Training & Erholung'],
        nutritionPerformance: ['Nutrition & Performance', 'Ernährung & Leistung'],
        sleepMood: ['Sleep & Mood', 'Schlaf & Stimmung'],
        bodyCompositionDrivers: [
          'Body Composition Drivers',
          'Einflüsse auf die Körperzusammensetzung',
        ],
        engagementResults: ['Engagement & Results', 'Engagement & Ergebnisse'],
        trainingLoad: ['Training Load', 'Trainingsbelastung'],
        recoveryMarkers: ['Recovery Markers', 'Erholungswerte'],
        nutritionTracking: ['Nutrition Tracking', 'Ernährungsprotokoll'],
        bodyComposition: ['Body Composition', 'Körperzusammensetzung'],
        activitySteps: ['Activity & Steps', 'Aktivität & Schritte'],
        fullClientOverview: ['Full Client Overview', 'Gesamtüberblick'],
      },
    },
  },
} satisfies Words;
