/*
 * Holds the wording of the habits panel and its parts as a nested table, in which each leaf is a
 * pair of the English text and then the German one. Components reach a text by its dotted path,
 * such as 'clients.habits.prescribe', so moving or renaming a key breaks the places that ask for
 * it.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The order within a pair carries the language, so a swapped pair would still type-check and show
 * the wrong one. Names in double braces are filled in by i18next and have to be the same in both
 * texts. The endings _one and _other are its plural forms: callers ask for pauseDays with a count,
 * and 1 gives 'For today' while 3 gives 'For 3 days'. The panel builds the path for 'empty' and
 * 'noneCurrent' at run time, so a search for the full path does not find that use.
 */
export const words = {
  clients: {
    habits: {
      editUnavailable: [
        'This habit was archived or deleted in the meantime. You can still copy your text.',
        'Diese Gewohnheit wurde inzwischen archiviert oder gelöscht. Deinen Text kannst du noch kopieren.',
      ],
      prescribe: ['Assign a habit', 'Gewohnheit zuweisen'],
      prescribeThis: ['Assign', 'Zuweisen'],
      prescribed: ['“{{name}}” assigned', '„{{name}}“ zugewiesen'],
      incompleteTemplate: [
        'Complete this template in the library first: {{problem}}',
        'Ergänze diese Vorlage zuerst in der Bibliothek: {{problem}}',
      ],
      from: {
        template: ['From a template', 'Aus einer Vorlage'],
        scratch: ['From scratch', 'Neu erstellen'],
      },
      empty: ['No habits yet', 'Noch keine Gewohnheiten'],
      noneCurrent: ['No current habits', 'Keine laufenden Gewohnheiten'],
      emptyHint: [
        'Assigned habits appear here with their streaks.',
        'Zugewiesene Gewohnheiten erscheinen hier mit ihren Serien.',
      ],
      edit: ['Edit habit', 'Gewohnheit bearbeiten'],
      inPhase: ['Phase {{name}}', 'Phase {{name}}'],
      startsOn: ['from {{date}}', 'ab {{date}}'],
      endsOn: ['until {{date}}', 'bis {{date}}'],
      inactive: ['Inactive', 'Inaktiv'],
      pause: ['Pause', 'Pausieren'],
      pauseDays_one: ['For today', 'Für heute'],
      pauseDays_other: ['For {{count}} days', 'Für {{count}} Tage'],
      pauseOpen: ['Until resumed', 'Bis auf Weiteres'],
      pausedUntil: ['Paused until {{date}}', 'Pausiert bis {{date}}'],
      resume: ['Resume', 'Fortsetzen'],
      archive: ['Archive habit', 'Gewohnheit archivieren'],
      archived: ['“{{name}}” archived', '„{{name}}“ archiviert'],
      archivedSection: ['Archived ({{count}})', 'Archiviert ({{count}})'],
      unarchive: ['Restore', 'Wiederherstellen'],
      unarchived: ['Habit restored', 'Gewohnheit wiederhergestellt'],
      streak: ['Streak', 'Serie'],
      longest: ['Longest', 'Längste'],
      adherence: ['Last 30 days', 'Letzte 30 Tage'],
      status: {
        completed: ['completed', 'erledigt'],
        frozen: ['bridged by a freeze', 'mit Joker überbrückt'],
        skipped: ['skipped', 'ausgelassen'],
        missed: ['missed', 'verpasst'],
        noEntry: ['no entry', 'kein Eintrag'],
      },
    },
  },
} satisfies Words;
