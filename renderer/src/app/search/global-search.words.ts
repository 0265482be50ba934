/*
 * Holds the texts of the global search as pairs of English and German, including the names of each
 * kind of hit in singular and plural.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `entityLabel` and `entityPlural` are looked up with the hit's type as the last part of the path,
 * so their keys must match those of `SEARCH_ENTITY_CONFIG`, and a new type needs an entry in both.
 * The names in double braces are filled in by the caller and must be spelled alike in both
 * languages.
 */
export const words = {
  search: {
    title: ['Search everything', 'Alles durchsuchen'],
    hint: [
      'Finds clients, templates, surveys, tasks, settings, exercises and activities.',
      'Findet Klienten, Vorlagen, Fragebögen, Aufgaben, Optionen, Übungen und Aktivitäten.',
    ],
    all: ['All', 'Alle'],
    due: ['Due {{date}}', 'Fällig am {{date}}'],
    more: [
      'Keep typing to see more matches: {{kinds}}',
      'Tippe weiter für weitere Treffer: {{kinds}}',
    ],
    failed: ['Could not be searched: {{kinds}}', 'Konnten nicht durchsucht werden: {{kinds}}'],
    entityLabel: {
      client: ['Client', 'Klient'],
      exercise: ['Exercise', 'Übung'],
      activity: ['Activity', 'Aktivität'],
      workout_template: ['Workout template', 'Trainingsvorlage'],
      nutrition_template: ['Nutrition template', 'Ernährungsvorlage'],
      supplement_template: ['Supplement template', 'Supplementvorlage'],
      survey: ['Survey', 'Fragebogen'],
      task: ['Task', 'Aufgabe'],
      setting: ['Setting', 'Einstellung'],
    },
    entityPlural: {
      client: ['Clients', 'Klienten'],
      exercise: ['Exercises', 'Übungen'],
      activity: ['Activities', 'Aktivitäten'],
      workout_template: ['Workout templates', 'Trainingsvorlagen'],
      nutrition_template: ['Nutrition templates', 'Ernährungsvorlagen'],
      supplement_template: ['Supplement templates', 'Supplementvorlagen'],
      survey: ['Surveys', 'Fragebögen'],
      task: ['Tasks', 'Aufgaben'],
      setting: ['Settings', 'Optionen'],
    },
  },
} satisfies Words;
