/*
 * Supplies the English and German wording of the calendar shown for one client, as plain data
 * without logic. Each leaf is a pair, English first and German second, reached by a nested key
 * such as `clients.calendar.view.month`. The type of the whole object is then added to the
 * catalogue's `WordFiles` interface at the end, so a key added, moved or renamed here changes that
 * type too, with no second list to maintain.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in at translation time, so both halves of a pair need the same
 * ones, spelled alike. Keys ending in `_one` and `_other` are the plural forms that i18next picks
 * by `count`: `moreEvents` in German gives "+1 weiterer" for 1 and "+3 weitere" for 3. Both forms
 * stay even where the texts are equal, as in `skippedCount`, because the lookup asks for the form
 * by its ending. `satisfies` checks the shape but keeps the exact key names in the inferred type,
 * which a plain `: Words` annotation would widen.
 */
export const words = {
  clients: {
    calendar: {
      today: ['Today', 'Heute'],
      zones: [
        "The client's days ({{client}}); notes and measurements on yours ({{own}})",
        'Tage des Klienten ({{client}}); Notizen und Messwerte an deinen ({{own}})',
      ],
      view: {
        label: ['View', 'Ansicht'],
        month: ['Month', 'Monat'],
        week: ['Week', 'Woche'],
        day: ['Day', 'Tag'],
      },
      dayTone: {
        good: ['On plan', 'Nach Plan'],
        partial: ['Partly', 'Teilweise'],
        missed: ['Missed', 'Verpasst'],
        excused: ['Excused', 'Entschuldigt'],
      },
      planBadge: ['Planned', 'Geplant'],
      editOccurrence: ['Edit this day', 'Diesen Tag bearbeiten'],
      editException: ['Change exception', 'Ausnahme ändern'],
      moreEvents_one: ['+{{count}} more', '+{{count}} weiterer'],
      moreEvents_other: ['+{{count}} more', '+{{count}} weitere'],
      moreEventsAria_one: [
        '{{count}} more event on {{date}}',
        '{{count}} weiterer Eintrag am {{date}}',
      ],
      moreEventsAria_other: [
        '{{count}} more events on {{date}}',
        '{{count}} weitere Einträge am {{date}}',
      ],
      agendaCount_one: ['{{count}} event', '{{count}} Eintrag'],
      agendaCount_other: ['{{count}} events', '{{count}} Einträge'],
      agendaEmptyTitle: ['Nothing on {{date}}', 'Nichts am {{date}}'],
      agendaEmptyDesc: [
        'What is planned or logged for this day appears here.',
        'Was für diesen Tag geplant oder eingetragen ist, erscheint hier.',
      ],
      eventWorkoutPlanned: ['Planned workout', 'Geplantes Training'],
      nutritionPlanTitle: ['Nutrition plan', 'Ernährungsplan'],
      kcalTarget: ['{{calories}} kcal', '{{calories}} kcal'],
      macroTooltip: ['P{{protein}} C{{carbs}} F{{fat}}', 'P{{protein}} C{{carbs}} F{{fat}}'],
      doseCount_one: ['{{count}} dose', '{{count}} Einnahme'],
      doseCount_other: ['{{count}} doses', '{{count}} Einnahmen'],
      suppsRatio: ['{{completed}}/{{total}} taken', '{{completed}}/{{total}} genommen'],
      comparison: {
        kcal: ['{{actual}} / {{planned}} kcal', '{{actual}} / {{planned}} kcal'],
        sets: ['{{done}}/{{total}} sets', '{{done}}/{{total}} Sätze'],
        doses: ['{{taken}}/{{scheduled}} doses', '{{taken}}/{{scheduled}} Einnahmen'],
      },
      phase: {
        start: ['Phase begins', 'Phase beginnt'],
        end: ['Phase ends', 'Phase endet'],
      },
      sets: {
        title: ['Sets', 'Sätze'],
      },
      detail: {
        workout: ['Workout', 'Training'],
        doneOn: ['Done on', 'Erledigt am'],
        insteadOf: ['Instead of', 'Anstelle von'],
        plan: ['Plan', 'Plan'],
        exercises: ['Exercises', 'Übungen'],
        exerciseCount_one: ['{{count}} exercise', '{{count}} Übung'],
        exerciseCount_other: ['{{count}} exercises', '{{count}} Übungen'],
        targets: ['Targets of this day', 'Vorgaben dieses Tages'],
        adjusted: ['Adjusted', 'Angepasst'],
        time: ['Time', 'Uhrzeit'],
        note: ['Note', 'Notiz'],
        override: ['Day exception', 'Tagesausnahme'],
        calories: ['Calorie target', 'Kalorienziel'],
        protein: ['Protein target', 'Proteinziel'],
        carbs: ['Carb target', 'Kohlenhydratziel'],
        fat: ['Fat target', 'Fettziel'],
        value: ['Value', 'Wert'],
        skippedCount_one: ['{{count}} skipped', '{{count}} ausgelassen'],
        skippedCount_other: ['{{count}} skipped', '{{count}} ausgelassen'],
        unnamedSupplement: ['Unnamed supplement', 'Unbenanntes Supplement'],
      },
      weekRow: {
        loading: ['Loading …', 'Lädt …'],
        failed: [
          'Could not load this week’s figures',
          'Die Zahlen dieser Woche konnten nicht geladen werden',
        ],
        noData: ['No figures for this week', 'Keine Zahlen zu dieser Woche'],
        noPlan: ['no plan', 'kein Plan'],
        skipped: ['skipped', 'ausgelassen'],
        sessions: ['Completed sessions', 'Abgeschlossene Einheiten'],
        plannedDays: ['Planned training days', 'Geplante Trainingstage'],
        kcalDays: ['Logged days on calorie target', 'Eingetragene Tage im Kalorienziel'],
        doses: ['Doses', 'Einnahmen'],
        prs: ['Records beaten', 'Gebrochene Rekorde'],
        rollupHint: [
          'The server has summed up this week’s calories',
          'Der Server hat die Kalorien dieser Woche zusammengefasst',
        ],
      },
    },
  },
} satisfies Words;

/**
 * Merges into the interface of the imported module and exists for the type checker alone; nothing
 * of it runs. The path has to name the same module as the import above, or the merge would miss
 * its target.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * The property name has to be unique among all merged declarations: a second one with another
     * type is a compile error.
     */
    clientCalendarPanel: typeof words;
  }
}
