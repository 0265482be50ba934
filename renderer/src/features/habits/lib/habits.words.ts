/*
 * Holds the English and German texts of the habit screens, each as a pair with English first. The
 * tree has two roots: habits, for the template library, the editor and the schedule labels, and
 * clients.habits, for validation messages, toasts and the names of seeded habits. Other code
 * reaches the entries by their dotted path, and part of those paths is put together at run time
 * from stored values, such as a habit's kind, a weekday or a system slug.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A key is part of the code, not just a label. The validators return paths such as
 * "clients.habits.pickWeekday", and habitKindLabel adds the stored kind to "habits.kind.", so a
 * renamed key must change there too. Names in double braces are filled in by the caller and must
 * be the same in both languages. Keys ending in _one and _other are i18next plural forms, chosen
 * by count: 1 gives "Once a week", 3 gives "3 times a week". The ranges in the weekly target and
 * freeze messages repeat the limits in validateHabitShape, so change them together.
 */
export const words = {
  habits: {
    searchTemplates: ['Search habits', 'Gewohnheiten suchen'],
    noMatchTitle: ['No habit found', 'Keine Gewohnheit gefunden'],
    noMatchDesc: ['Try another part of its name.', 'Versuch es mit einem anderen Teil des Namens.'],
    sidebar: {
      allTemplates: ['All templates', 'Alle Vorlagen'],
      newTemplate: ['New template', 'Neue Vorlage'],
    },
    kind: {
      build: ['Build', 'Aufbauen'],
      quit: ['Quit', 'Ablegen'],
      limit: ['Limit', 'Begrenzen'],
    },
    kindOption: {
      build: ['Build a habit', 'Gewohnheit aufbauen'],
      quit: ['Quit a habit', 'Gewohnheit ablegen'],
      limit: ['Limit a habit', 'Gewohnheit begrenzen'],
    },
    scheduleKindOption: {
      daily: ['Every day', 'Jeden Tag'],
      weekdays: ['On certain weekdays', 'An bestimmten Wochentagen'],
      weekly_target: ['Several times a week', 'Mehrmals pro Woche'],
      rrule: ['Custom rhythm', 'Eigener Rhythmus'],
    },
    direction: {
      at_least: ['At least', 'Mindestens'],
      at_most: ['At most', 'Höchstens'],
      exact: ['Exactly', 'Genau'],
    },
    schedule: {
      everyDay: ['Every day', 'Jeden Tag'],
      daysPerWeek_one: ['{{count}} day a week', '{{count}} Tag pro Woche'],
      daysPerWeek_other: ['{{count}} days a week', '{{count}} Tage pro Woche'],
      timesPerWeek_one: ['Once a week', 'Einmal pro Woche'],
      timesPerWeek_other: ['{{count}} times a week', '{{count}}-mal pro Woche'],
      custom: ['Custom rhythm', 'Eigener Rhythmus'],
      timesPerDay: ['{{count}} × a day', '{{count}} × täglich'],
    },
    list: {
      title: ['Habit templates', 'Gewohnheitsvorlagen'],
      new: ['New template', 'Neue Vorlage'],
      newHabitName: ['New habit {{stamp}}', 'Neue Gewohnheit {{stamp}}'],
      emptyTitle: ['No habit templates here', 'Hier gibt es keine Gewohnheitsvorlagen'],
      emptyDesc: [
        'Write a habit once and assign it to any client.',
        'Beschreib eine Gewohnheit einmal und weise sie beliebigen Klienten zu.',
      ],
      measure: ['Measures {{key}}', 'Misst {{key}}'],
      deleteTooltip: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '“{{name}}” is deleted for good. Habits assigned from it stay.',
        '„{{name}}“ wird endgültig gelöscht. Daraus zugewiesene Gewohnheiten bleiben.',
      ],
    },
    editor: {
      subtitle: [
        'Changes are saved as you go. Habits that were already assigned stay as they are.',
        'Änderungen werden laufend gespeichert. Bereits zugewiesene Gewohnheiten bleiben, wie sie sind.',
      ],
      templateNotFound: ['This template no longer exists', 'Diese Vorlage gibt es nicht mehr'],
      nameTaken: [
        'Another template has this name already.',
        'Eine andere Vorlage hat schon diesen Namen.',
      ],
      systemLocked: [
        'The app provides this habit, so its name and measurement are fixed.',
        'Diese Gewohnheit stammt aus der App; Name und Messung stehen fest.',
      ],
      identity: ['Habit', 'Gewohnheit'],
      name: ['Name', 'Name'],
      description: ['Description', 'Beschreibung'],
      identityStatement: ['Identity statement', 'Leitsatz'],
      cueText: ['Cue', 'Auslöser'],
      schedule: ['Schedule', 'Zeitplan'],
      scheduleKind: ['Repeats', 'Wiederholung'],
      weeklyTarget: ['Times a week', 'Anzahl pro Woche'],
      freezes: ['Streak freezes a week', 'Joker pro Woche'],
      tickOffAt: ['To tick off at', 'Abzuhaken um'],
      reminderTime: ['Reminder time {{number}}', 'Erinnerungszeit {{number}}'],
      addReminderTime: ['Add reminder time', 'Erinnerungszeit hinzufügen'],
      noReminderTimes: [
        'No reminder times — this habit will not send reminders.',
        'Keine Erinnerungszeiten – diese Gewohnheit erinnert nicht.',
      ],
      measurement: ['Measurement', 'Messung'],
      measurable: ['Records a measured value', 'Erfasst einen Messwert'],
      direction: ['Goal', 'Ziel'],
      targetValue: ['Target value', 'Zielwert'],
      lifecycle: ['Duration', 'Laufzeit'],
      delete: ['Delete habit', 'Gewohnheit löschen'],
      deleteMessage: [
        '“{{name}}” is deleted for good. Archive it instead to keep its history.',
        '„{{name}}“ wird endgültig gelöscht. Archiviere die Gewohnheit, um den Verlauf zu behalten.',
      ],
    },
  },
  clients: {
    habits: {
      nameRequired: ['Enter a name.', 'Gib einen Namen ein.'],
      pickWeekday: ['Pick at least one weekday.', 'Wähle mindestens einen Wochentag.'],
      setWeeklyTarget: [
        'The weekly target is a whole number from 1 to 7.',
        'Das Wochenziel ist eine ganze Zahl von 1 bis 7.',
      ],
      setRrule: ['Choose a rhythm.', 'Wähle einen Rhythmus.'],
      chooseMetric: ['Choose a metric.', 'Wähle einen Messwert.'],
      freezesRange: [
        'Streak freezes are a whole number from 0 to 7.',
        'Joker sind eine ganze Zahl von 0 bis 7.',
      ],
      startDateRequired: ['Enter a start date.', 'Gib ein Startdatum ein.'],
      earliestStart: [
        'Begins on {{date}}, when the client was given this habit.',
        'Beginnt am {{date}}: Erst an diesem Tag bekam der Klient die Gewohnheit.',
      ],
      endBeforeStart: ['The end is before the start.', 'Das Ende liegt vor dem Beginn.'],
      savedToast: ['“{{name}}” saved', '„{{name}}“ gespeichert'],
      deletedToast: ['“{{name}}” deleted', '„{{name}}“ gelöscht'],
      systemNames: {
        system_take_supplements: ['Take supplements', 'Supplemente einnehmen'],
        system_log_meals: ['Log meals', 'Mahlzeiten eintragen'],
        system_complete_workout: ['Complete the workout', 'Training absolvieren'],
        system_log_weight: ['Log weight', 'Gewicht eintragen'],
        system_drink_water: ['Drink water', 'Wasser trinken'],
      },
    },
  },
} satisfies Words;
