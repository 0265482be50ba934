/*
 * Holds the English and German words for a client's plan lists, with their status filter and
 * summaries, and for the four nutrient names kept under dayTemplates.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * English comes first in each pair. The endings _one and _other are i18next plural forms: callers
 * ask for workoutsCount with a count, and 1 gives "1 workout" while 3 gives "3 workouts". Both
 * forms must exist, and the placeholder names must match what callers pass.
 */
export const words = {
  clients: {
    planList: {
      allWorkout: ['All workout plans', 'Alle Trainingspläne'],
      allNutrition: ['All nutrition plans', 'Alle Ernährungspläne'],
      allSupplement: ['All supplement plans', 'Alle Supplementpläne'],
      overview: ['Back to the overview', 'Zurück zur Übersicht'],
      statusFilter: ['Status', 'Status'],
      allStatus: ['Any status', 'Jeder Status'],
      current: ['Current', 'Aktuell'],
      upcoming: ['Upcoming', 'Geplant'],
      inactive: ['Inactive', 'Inaktiv'],
      past: ['Past', 'Vergangen'],
      openPlanKeptVisible: [
        'The open plan stays visible although it doesn’t match the filter.',
        'Der geöffnete Plan bleibt sichtbar, obwohl er nicht zum Filter passt.',
      ],
      summaryUnavailable: ['Summary unavailable', 'Zusammenfassung nicht verfügbar'],
      workoutsCount_one: ['{{count}} workout', '{{count}} Training'],
      workoutsCount_other: ['{{count}} workouts', '{{count}} Trainings'],
      supplementsCount_one: ['{{count}} supplement', '{{count}} Supplement'],
      supplementsCount_other: ['{{count}} supplements', '{{count}} Supplemente'],
      targetsFor: ['Targets for {{date}}', 'Ziele für {{date}}'],
      noTargets: ['No targets', 'Keine Zielwerte'],
    },
  },
  dayTemplates: {
    calories: ['Calories', 'Kalorien'],
    protein: ['Protein', 'Protein'],
    carbs: ['Carbs', 'Kohlenhydrate'],
    fat: ['Fat', 'Fett'],
  },
} satisfies Words;

/**
 * Because words is checked with satisfies rather than annotated, its type keeps the exact keys
 * that are registered here.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientPlanList: typeof words;
  }
}
