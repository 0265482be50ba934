/*
 * Holds the English and German texts for the switchable areas of a client's app. The nesting
 * mirrors the keys that `clientFeatureLabelKey` and `clientFeatureDescriptionKey` build, so
 * 'workout' leads to `clients.featureSettings.features.workout.label`. Each text is a pair with
 * English first and German second.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A key here has to match one in `CLIENT_FEATURE_DEFINITIONS` letter for letter, and renaming one
 * side alone leaves the built path without a text. `satisfies` checks the shape but keeps the
 * exact keys in the type.
 */
export const words = {
  clients: {
    featureSettings: {
      features: {
        exercise_library: {
          label: ['Exercise library', 'Übungsbibliothek'],
          description: ['Browse the exercises', 'Übungen durchsuchen'],
        },
        workout: {
          label: ['Workouts', 'Training'],
          description: ['Workout plans and sessions', 'Trainingspläne und Einheiten'],
        },
        nutrition: {
          label: ['Nutrition', 'Ernährung'],
          description: ['Nutrition plans and the diary', 'Ernährungspläne und Tagebuch'],
        },
        meal_schedule: {
          label: ['Meal schedule', 'Mahlzeitenplan'],
          description: ['Meals at set times', 'Mahlzeiten zu festen Zeiten'],
        },
        supplements: {
          label: ['Supplements', 'Supplemente'],
          description: ['Supplement plans', 'Supplementpläne'],
        },
        habits: {
          label: ['Habits and surveys', 'Gewohnheiten und Fragebögen'],
          description: ['Daily habits and check-ins', 'Tägliche Gewohnheiten und Check-ins'],
        },
        cycle_tracking: {
          label: ['Cycle tracking', 'Zyklustracking'],
          description: ['Log the menstrual cycle', 'Den Menstruationszyklus erfassen'],
        },
        analytics: {
          label: ['Analytics', 'Analysen'],
          description: ['Analytics and progress', 'Auswertungen und Fortschritt'],
        },
        steroid_plotter: {
          label: ['Blood-level curves', 'Blutspiegelkurven'],
          description: ['Curves of compound schedules', 'Kurven zu Einnahmeplänen'],
        },
      },
    },
  },
} satisfies Words;
