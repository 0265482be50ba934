/*
 * Holds the English and German names of the panels in a client's workspace, English first in each
 * pair. A panel finds its name through its `labelKey`, which is built from its id: 'notes' leads
 * to `clients.panels.notes`. The type of these texts is also merged into the catalogue's
 * `WordFiles`.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The keys are the panel ids. A panel that `isPanelVisible` hides, such as `mealSchedule`, still
 * has its `labelKey` and so keeps its entry.
 */
export const words = {
  clients: {
    panels: {
      status: ['Status', 'Status'],
      notes: ['Notes', 'Notizen'],
      calendar: ['Calendar', 'Kalender'],
      phases: ['Phases', 'Phasen'],
      workoutPlan: ['Workout plans', 'Trainingspläne'],
      nutritionPlan: ['Nutrition plans', 'Ernährungspläne'],
      supplementPlan: ['Supplement plans', 'Supplementpläne'],
      mealSchedule: ['Meal schedules', 'Mahlzeitenpläne'],
      goals: ['Goals', 'Ziele'],
      habits: ['Habits', 'Gewohnheiten'],
      surveys: ['Surveys', 'Fragebögen'],
      knowledgeBase: ['Courses', 'Kurse'],
      workoutSessions: ['Workout sessions', 'Trainingseinheiten'],
      activities: ['Activities', 'Aktivitäten'],
      nutritionDiary: ['Food diary', 'Ernährungstagebuch'],
      media: ['Body photos', 'Körperfotos'],
      progress: ['Progress', 'Fortschritt'],
      health: ['Health', 'Gesundheit'],
      supplementHistory: ['Supplement intake', 'Supplement-Einnahmen'],
      analytics: ['Analytics', 'Analysen'],
      insightsPack: ['Insights', 'Einblicke'],
      cycleTracking: ['Cycle', 'Zyklus'],
      steroidPlotter: ['Medication', 'Medikation'],
      information: ['Information', 'Stammdaten'],
      contract: ['Contract', 'Vertrag'],
      profileData: ['Custom fields', 'Eigene Felder'],
      filesDocuments: ['Files', 'Dateien'],
      featureSettings: ['App features and group', 'App-Funktionen und Gruppe'],
      dashboardSettings: ['Home-screen cards', 'Karten der Startseite'],
    },
  },
} satisfies Words;

/**
 * Adds to an interface of another module by declaration merging. It exists for the type checker
 * only and registers nothing at run time.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    clientPanels: typeof words;
  }
}
