/*
 * Holds the texts of the board and of what belongs to it, each as a pair with English first and
 * German second. The code reaches them by path, such as tasks.board.open, and i18next fills the
 * double braces from the values passed with the call. Other task pages read from here too: the
 * smart list form takes its priority label from tasks.detail, and the reports take the label for
 * the whole period from tasks.daily. Renaming a key therefore affects more than the board.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together at run time, as in tasks.status followed by the status of a task, so
 * the keys under status and priority must match the stored values exactly. The key none is the one
 * the reports use for a task without a priority. Names in braces must be the same in both
 * languages and in the call: with open set to 3, the header reads "3 open" or "3 offen". The
 * satisfies check tests the shape but keeps the exact type, which the declaration below passes on.
 */
export const words = {
  tasks: {
    status: {
      todo: ['To do', 'Offen'],
      in_progress: ['In progress', 'In Arbeit'],
      review: ['Review', 'Prüfung'],
      blocked: ['Blocked', 'Blockiert'],
      done: ['Done', 'Erledigt'],
      cancelled: ['Cancelled', 'Abgebrochen'],
    },
    priority: {
      none: ['None', 'Keine'],
      low: ['Low', 'Niedrig'],
      medium: ['Medium', 'Mittel'],
      high: ['High', 'Hoch'],
      critical: ['Critical', 'Kritisch'],
    },
    scope: {
      personal: ['Personal', 'Persönlich'],
      company_wide: ['Whole company', 'Ganzes Unternehmen'],
    },
    daily: {
      all: ['All', 'Alle'],
      today: ['Today', 'Heute'],
      overdue: ['Overdue', 'Überfällig'],
      upcoming: ['Upcoming', 'Anstehend'],
      undated: ['No date', 'Ohne Datum'],
      unknown: ['Unknown day', 'Tag unbekannt'],
    },
    board: {
      emptyTitle: ['No tasks yet', 'Noch keine Aufgaben'],
      emptyHint: [
        'Tasks appear here by their status, from the first idea until they are done.',
        'Hier stehen die Aufgaben nach ihrem Status, von der ersten Idee bis zur Erledigung.',
      ],
      open: ['{{open}} open', '{{open}} offen'],
      add: ['Add task', 'Aufgabe hinzufügen'],
      newTitle: ['Title of a new task', 'Titel einer neuen Aufgabe'],
      allPriorities: ['All priorities', 'Alle Prioritäten'],
      allAssignees: ['All assignees', 'Alle Zuständigen'],
      allEpics: ['All epics', 'Alle Epics'],
      deletedEpic: ['Deleted epic', 'Gelöschtes Epic'],
      addedOutOfView: [
        '“{{title}}” was added, but the filters hide it.',
        '„{{title}}“ ist angelegt, wird aber von den Filtern ausgeblendet.',
      ],
      smartList: ['Smart list', 'Smarte Liste'],
      visibleCount: ['{{count}} of {{total}}', '{{count}} von {{total}}'],
      showMore: ['Show more', 'Mehr anzeigen'],
    },
    sidebar: {
      board: ['Board', 'Board'],
      searchPlaceholder: ['Search tasks', 'Aufgaben suchen'],
      due: ['Due {{date}}', 'Fällig {{date}}'],
    },
    form: {
      title: ['Title', 'Titel'],
      name: ['Name', 'Name'],
      description: ['Description', 'Beschreibung'],
      titleRequired: ['Title is required', 'Der Titel fehlt'],
      nameRequired: ['Name is required', 'Der Name fehlt'],
      invalidDay: ['Choose a valid day.', 'Wähle einen gültigen Tag.'],
      deleteMessage: ['Delete “{{name}}”?', '„{{name}}“ löschen?'],
    },
    detail: {
      missingTask: ['This task was not found.', 'Diese Aufgabe wurde nicht gefunden.'],
      goneWhileCommenting: [
        'The task was deleted while you were writing a comment:',
        'Die Aufgabe wurde gelöscht, während du einen Kommentar geschrieben hast:',
      ],
      status: ['Status', 'Status'],
      priority: ['Priority', 'Priorität'],
      epic: ['Epic', 'Epic'],
      noEpic: ['No epic', 'Kein Epic'],
      scope: ['Kind of task', 'Art der Aufgabe'],
      scopeHint: ['The whole team can read every task.', 'Das ganze Team kann jede Aufgabe lesen.'],
      startDate: ['Start', 'Beginn'],
      dueDate: ['Due day', 'Fällig am'],
      estimate: ['Estimate', 'Schätzung'],
      tags: ['Tags', 'Schlagwörter'],
      assignees: ['Assignees', 'Zuständige'],
      comments: ['Comments', 'Kommentare'],
      comment: ['Comment', 'Kommentieren'],
      writeComment: ['Write a comment', 'Kommentar schreiben'],
      dependencies: ['Dependencies', 'Abhängigkeiten'],
      dependsOn: ['Depends on', 'Hängt ab von'],
      neededBy: ['Needed by', 'Benötigt von'],
      related: ['Related to', 'Verwandt mit'],
      attachments: ['Attachments', 'Anhänge'],
    },
  },
} satisfies Words;

/**
 * Adds the type of these words to the catalogue's interface by declaration merging, which has no
 * effect at run time. The property name must be unique among the word files, since merged
 * interfaces may not give one property two different types.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    taskBoardPage: typeof words;
  }
}
