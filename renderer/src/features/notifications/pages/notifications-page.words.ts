/*
 * Supplies the English and German texts for the notification list, its header and the messages
 * that notifications carry. Each pair holds English first, and the nesting forms the key, as in
 * `notifications.summary`. The type of the whole tree is then added to the catalogue's `WordFiles`
 * interface, so that a change to the keys here shows up in that interface by itself.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller and must match the values it passes: the page
 * hands `total` and `unread` to `summary`. Both languages need the same names, though their order
 * in the sentence may differ. Fallbacks are worded to fit inside a sentence: with both of them,
 * `surveyCompleted.title` reads "A client completed a survey", and the German one is "einen
 * Fragebogen" because it stands as the object there.
 */
export const words = {
  notifications: {
    bell: ['Notifications, {{unread}} unread', 'Benachrichtigungen, {{unread}} ungelesen'],
    unread: ['{{unread}} unread', '{{unread}} ungelesen'],
    summary: [
      '{{total}} listed · {{unread}} unread',
      '{{total}} aufgeführt · {{unread}} ungelesen',
    ],
    subtitleEmpty: ['Nothing new', 'Nichts Neues'],
    showAll: ['Show all', 'Alle zeigen'],
    markRead: ['Mark as read', 'Als gelesen markieren'],
    markAllRead: ['Mark all as read', 'Alle als gelesen markieren'],
    dismiss: ['Dismiss', 'Entfernen'],
    clearLocal: ['Dismiss this device’s entries', 'Einträge dieses Geräts entfernen'],
    hasOlder: [
      'Older notifications are not listed.',
      'Ältere Benachrichtigungen werden nicht aufgeführt.',
    ],
    loadError: [
      'The notifications could not be loaded',
      'Die Benachrichtigungen konnten nicht geladen werden',
    ],
    emptyTitle: ['No notifications', 'Keine Benachrichtigungen'],
    emptyDescription: [
      'Messages, tasks and what your clients do will show up here.',
      'Hier erscheinen Nachrichten, Aufgaben und was deine Klienten tun.',
    ],
    day: {
      yesterday: ['Yesterday', 'Gestern'],
      today: ['Today', 'Heute'],
      tomorrow: ['Tomorrow', 'Morgen'],
    },
    kind: {
      message: ['Message', 'Nachricht'],
      task: ['Task', 'Aufgabe'],
      task_assigned: ['Task', 'Aufgabe'],
      survey: ['Survey', 'Fragebogen'],
      survey_completed: ['Survey', 'Fragebogen'],
      client: ['Client', 'Klient'],
      client_alert: ['Client alert', 'Klientenhinweis'],
      focus_missing_entry: ['Focus metric', 'Fokuswert'],
      intake_received: ['Intake form', 'Anamnese'],
      session_reminder: ['Reminder', 'Erinnerung'],
      weekly_summary: ['Weekly summary', 'Wochenrückblick'],
      admin_message: ['Announcement', 'Mitteilung'],
      sync: ['Sync', 'Synchronisierung'],
      system: ['Automation', 'Automatisierung'],
      info: ['Info', 'Info'],
      success: ['Done', 'Erledigt'],
      warning: ['Warning', 'Warnung'],
      error: ['Error', 'Fehler'],
      critical: ['Urgent', 'Dringend'],
    },
    newMessageBody: ['New message', 'Neue Nachricht'],
    fallbackClient: ['A client', 'Ein Klient'],
    automationTriggered: ['One of your rules has run.', 'Eine deiner Regeln wurde ausgelöst.'],
    taskAssigned: {
      title: ['Task assigned', 'Aufgabe zugewiesen'],
      body: ['A task was assigned to you.', 'Dir wurde eine Aufgabe zugewiesen.'],
    },
    surveyCompleted: {
      title: ['{{client}} completed {{survey}}', '{{client}} hat {{survey}} ausgefüllt'],
      fallbackClient: ['A client', 'Ein Klient'],
      fallbackSurvey: ['a survey', 'einen Fragebogen'],
    },
    clientActivity: {
      mealFallback: ['a meal', 'eine Mahlzeit'],
      mealCompleted: ['{{client}} completed {{meal}}', '{{client}} hat {{meal}} abgeschlossen'],
      supplementLogged: ['{{client}} logged a dose', '{{client}} hat eine Dosis eingetragen'],
      overrideSkip: ['{{client}} skipped {{feature}}', '{{client}} hat {{feature}} ausgesetzt'],
      overrideReplace: ['{{client}} replaced {{feature}}', '{{client}} hat {{feature}} geändert'],
      overrideNote: [
        '{{client}} left a note on {{feature}}',
        '{{client}} hat eine Notiz zu {{feature}} hinterlassen',
      ],
    },
  },
} satisfies Words;

/**
 * The import and export make this file a module, so the block extends the existing catalogue
 * module instead of declaring a new one.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * Interfaces of the same name merge, so this property name has to differ from those that other
     * word files add; the same name with another type is a compile error.
     */
    notificationsPage: typeof words;
  }
}
