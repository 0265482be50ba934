/*
 * Holds the English and German texts of the exercise picker and its parts, reached by dotted keys
 * such as workouts.picker.didYouMean.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The tests in exercises.test.tsx find buttons and fields by the English texts, for instance
 * "Add", "Create an exercise" and "Name of the new exercise", so a new wording here has to be
 * carried over there.
 */
export const words = {
  workouts: {
    exercises: ['Exercises', 'Übungen'],
    library: { unnamedExercise: ['Exercise', 'Übung'] },
    picker: {
      title: ['Add exercise', 'Übung hinzufügen'],
      replaceTitle: ['Replace exercise', 'Übung ersetzen'],
      add: ['Add', 'Hinzufügen'],
      replace: ['Replace', 'Ersetzen'],
      alternatives: ['Alternatives', 'Alternativen'],
      recent: ['Recently used', 'Zuletzt verwendet'],
      noExercisesFound: ['No exercises found', 'Keine Übungen gefunden'],
      tryDifferentFilters: [
        'Try another search or fewer filters.',
        'Versuche eine andere Suche oder weniger Filter.',
      ],
      createCustomBelow: ['Create your own exercise below.', 'Erstelle unten eine eigene Übung.'],
      didYouMean: ['Did you mean', 'Meintest du'],
      addAsActivity: ['Add as activity', 'Als Aktivität hinzufügen'],
      customExercise: ['Create an exercise', 'Eigene Übung erstellen'],
      customNamePlaceholder: ['Name of the new exercise', 'Name der neuen Übung'],
      create: ['Create', 'Erstellen'],
    },
  },
} satisfies Words;
