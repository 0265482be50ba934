/*
 * Holds the English and German wording of the recycle bin: the type names, the notices above the
 * table, and the questions and results of restoring and erasing. Each pair has English first. The
 * type names also fill {{type}} in fetchFailed, whose German verb is plural, so a new name should
 * be a plural too.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The keys under types must equal those of RECYCLABLE_TYPES, because the page builds the label's
 * key from them. The endings _one and _other are chosen by count: restored gives "Restored" for 1
 * and "4 items restored" for 4. Erasing an exercise has a message of its own, since plans that use
 * it are affected.
 */
export const words = {
  admin: {
    recycleBin: {
      subtitle: [
        'Bring back what was deleted, or remove it for good',
        'Gelöschtes zurückholen oder endgültig entfernen',
      ],
      types: {
        workout_templates: ['Workout templates', 'Trainingsvorlagen'],
        nutrition_templates: ['Nutrition templates', 'Ernährungsvorlagen'],
        supplement_templates: ['Supplement templates', 'Supplementvorlagen'],
        surveys: ['Surveys', 'Fragebögen'],
        tasks: ['Tasks', 'Aufgaben'],
        exercises: ['Exercises', 'Übungen'],
      },
      type: ['Type', 'Art'],
      deletedAt: ['Deleted', 'Gelöscht'],
      untitled: ['Untitled', 'Ohne Titel'],
      empty: ['The recycle bin is empty', 'Der Papierkorb ist leer'],
      emptyHint: [
        'Deleted templates, surveys, tasks and exercises will appear here.',
        'Hier stehen künftig gelöschte Vorlagen, Fragebögen, Aufgaben und Übungen.',
      ],
      fetchFailed: ['{{type}} could not be read.', '{{type}} konnten nicht geladen werden.'],
      newestOnly: [
        'Of each type, only the {{max}} deleted last are listed.',
        'Von jeder Art stehen hier nur die {{max}} zuletzt gelöschten.',
      ],
      restore: ['Restore', 'Wiederherstellen'],
      restoreAll: ['Restore all', 'Alle wiederherstellen'],
      restoreAllTitle_one: ['Restore {{count}} item?', '{{count}} Eintrag wiederherstellen?'],
      restoreAllTitle_other: ['Restore {{count}} items?', '{{count}} Einträge wiederherstellen?'],
      restoreAllMessage: [
        'Only what the search and the filter show is restored.',
        'Wiederhergestellt wird nur, was Suche und Filter zeigen.',
      ],
      restored_one: ['Restored', 'Wiederhergestellt'],
      restored_other: ['{{count}} items restored', '{{count}} Einträge wiederhergestellt'],
      erase: ['Delete for good', 'Endgültig löschen'],
      eraseMessage: ['This cannot be undone.', 'Das lässt sich nicht rückgängig machen.'],
      eraseExerciseMessage: [
        'This cannot be undone. Plans that still use it will show an unknown exercise.',
        'Das lässt sich nicht rückgängig machen. Pläne mit dieser Übung zeigen dann eine unbekannte Übung.',
      ],
      erased: ['Deleted for good', 'Endgültig gelöscht'],
    },
  },
} satisfies Words;
