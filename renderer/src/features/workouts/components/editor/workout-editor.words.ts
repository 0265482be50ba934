/*
 * Holds the texts of the workout editor in English and German. The components read them through
 * `t` with the path as key, so `workouts.editor.addDay` is the nesting below written with dots.
 * Some keys are picked at run time: the load failure has one title for plans and one for
 * templates, and the superset button has one label for an entry without a superset and another for
 * one that has it. Renaming a key therefore means changing each place that spells out its path.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair is English first, German second. Names in double braces are filled from the options
 * given to `t`, so both languages must use the same ones: `entryNote` needs `name`, `superset`
 * needs `label`. The endings `_zero`, `_one` and `_other` are i18next plural forms, chosen by
 * `count` and left out of the key in the call. A day with 3 entries gets `deleteDayMessage_other`,
 * “with its 3 entries”; an empty day gets the form that doesn't mention entries. `satisfies`
 * checks the shape yet keeps the exact keys in the type.
 */
export const words = {
  workouts: {
    editor: {
      loadFailedTitle: [
        'The template could not be loaded',
        'Die Vorlage konnte nicht geladen werden',
      ],
      planLoadFailedTitle: ['The plan could not be loaded', 'Der Plan konnte nicht geladen werden'],
      missing: [
        'This template or plan no longer exists',
        'Diese Vorlage oder diesen Plan gibt es nicht mehr',
      ],
      details: ['Details', 'Details'],
      days: ['Days', 'Tage'],
      addDay: ['Add day', 'Tag hinzufügen'],
      noDays: ['No days yet', 'Noch keine Tage'],
      noDaysHelp: [
        'Each day holds the exercises and activities of one workout.',
        'Jeder Tag enthält die Übungen und Aktivitäten eines Trainings.',
      ],
      dayName: ['Name of the day', 'Name des Tages'],
      deleteDay: ['Delete day', 'Tag löschen'],
      deleteDayMessage_zero: [
        '“{{name}}” will be deleted for good.',
        '„{{name}}“ wird endgültig gelöscht.',
      ],
      deleteDayMessage_one: [
        '“{{name}}” will be deleted for good with its entry.',
        '„{{name}}“ wird mit seinem Eintrag endgültig gelöscht.',
      ],
      deleteDayMessage_other: [
        '“{{name}}” will be deleted for good with its {{count}} entries.',
        '„{{name}}“ wird mit seinen {{count}} Einträgen endgültig gelöscht.',
      ],
      usedByExceptions: [
        'Day exceptions still use this day ({{days}}). Change them first.',
        'Tagesausnahmen nutzen diesen Tag noch ({{days}}). Ändere sie zuerst.',
      ],
      exceptionsStay: [
        'Some days may have their own sets ({{days}}). If you exchange an exercise here, enter its sets there again.',
        'Einzelne Tage haben vielleicht eigene Sätze ({{days}}). Tauschst du hier eine Übung aus, trag ihre Sätze dort neu ein.',
      ],
      schedule: ['Schedule', 'Zeitplan'],
      noSchedule: ['Not scheduled', 'Nicht eingeplant'],
      noEntries: ['This day has no exercises yet.', 'Dieser Tag hat noch keine Übungen.'],
      addExercise: ['Add exercise', 'Übung hinzufügen'],
      addActivity: ['Add activity', 'Aktivität hinzufügen'],
      chooseActivity: ['Choose an activity', 'Aktivität wählen'],
      changeActivity: ['Change the activity', 'Aktivität ändern'],
      activity: ['Activity', 'Aktivität'],
      reorder: [
        'Move: drag, or press Space and the arrows',
        'Verschieben: ziehen, oder Leertaste und Pfeile',
      ],
      superset: ['Superset {{label}}', 'Supersatz {{label}}'],
      markSuperset: ['Mark as superset', 'Als Supersatz markieren'],
      nextSuperset: ['Next superset, or none after E', 'Nächster Supersatz, nach E keiner'],
      progressed: ['Progressed', 'Gesteigert'],
      dictated: ['Dictated', 'Diktiert'],
      addNote: ['Add a note', 'Notiz hinzufügen'],
      entryNote: ['Note for {{name}}', 'Notiz zu {{name}}'],
      removeEntry: ['Remove entry', 'Eintrag entfernen'],
      removeEntryMessage: [
        '“{{name}}” will be removed from this day with its sets.',
        '„{{name}}“ wird mit allen Sätzen aus diesem Tag entfernt.',
      ],
      entryGone: [
        '“{{name}}” can no longer be edited here. You were typing:',
        '„{{name}}“ lässt sich hier nicht mehr bearbeiten. Du hast gerade geschrieben:',
      ],
      machine: ['Machine', 'Gerät'],
      machineHelp: [
        'If the new machine counts in levels or another unit, enter the weights again, also for single days, and check the rules.',
        'Zählt das neue Gerät in Stufen oder einer anderen Einheit, trag die Gewichte neu ein, auch für einzelne Tage, und prüfe die Regeln.',
      ],
      muscleLoad: ['Muscle load', 'Muskelbelastung'],
      muscleLoadBasis: ['All days, by working sets', 'Alle Tage, Arbeitssätze'],
      muscleLoadHelp: [
        'Add exercises to see which muscles they work.',
        'Füge Übungen hinzu, um die beanspruchten Muskeln zu sehen.',
      ],
      sets: ['sets', 'Sätze'],
    },
  },
} satisfies Words;
