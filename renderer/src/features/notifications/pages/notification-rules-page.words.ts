/*
 * Supplies the texts for the list of notification rules and for the builder of a rule, each as a
 * pair with English first and German second. The nesting gives the dotted key under which a text
 * is looked up, such as `settings.notificationRules.createRule`. Several keys repeat strings from
 * the code: those under `trigger` and `action` are the types that the rules store defines, and
 * those under `errors` are the values that `ruleErrors` returns. Renaming one of them means
 * renaming it on both sides.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys in the type. The limits of 100 and 300
 * characters are written into the error texts, so they have to change together with
 * `MAX_NAME_LENGTH` and `MAX_DESCRIPTION_LENGTH`. The endings `_one` and `_other` are plural forms
 * that i18next picks by `count`: 1 gives "Ran once" and 3 gives "Ran 3 times".
 */
export const words = {
  settings: {
    sidebar: { automationRules: ['Notification rules', 'Benachrichtigungsregeln'] },
    notificationRules: {
      subtitle: [
        'Rules stay on this device until you sign out. They rest in quiet hours, and while notifications of their event are off.',
        'Regeln bleiben bis zur Abmeldung auf diesem Gerät. In Ruhezeiten ruhen sie, ebenso solange Benachrichtigungen zum Ereignis aus sind.',
      ],
      createRule: ['Create rule', 'Regel erstellen'],
      addAriaLabel: ['Create rule for notifications', 'Regel erstellen für Benachrichtigungen'],
      deleteRuleAria: ['Delete rule', 'Regel löschen'],
      unsupportedRule: [
        'This rule can’t run yet and stays off.',
        'Diese Regel kann noch nicht ausgeführt werden und bleibt aus.',
      ],
      triggeredCount_one: ['Ran once', 'Einmal ausgelöst'],
      triggeredCount_other: ['Ran {{count}} times', '{{count}}-mal ausgelöst'],
      lastTriggered: ['last on {{date}}', 'zuletzt am {{date}}'],
      empty: {
        title: ['No rules yet', 'Noch keine Regeln'],
        body: [
          'A rule adds a reminder in your own words when something happens.',
          'Eine Regel erinnert dich mit deinen eigenen Worten, wenn etwas passiert.',
        ],
        cta: ['Create the first rule', 'Erste Regel erstellen'],
      },
      errors: {
        nameRequired: ['Give the rule a name', 'Gib der Regel einen Namen'],
        nameTooLong: ['At most 100 characters', 'Höchstens 100 Zeichen'],
        descriptionTooLong: ['At most 300 characters', 'Höchstens 300 Zeichen'],
      },
    },
    ruleBuilder: {
      if: ['If', 'Wenn'],
      // biome-ignore lint/suspicious/noThenProperty: a text, and never awaited
      then: ['Then', 'Dann'],
      noEventYet: [
        'New contracts don’t set off rules yet.',
        'Neue Verträge lösen noch keine Regeln aus.',
      ],
      field: {
        name: ['Name', 'Name'],
        description: ['Description', 'Beschreibung'],
        title: ['Title of the notification', 'Titel der Benachrichtigung'],
        body: ['Text of the notification', 'Text der Benachrichtigung'],
      },
      trigger: {
        survey_completed: ['A survey is completed', 'Fragebogen ausgefüllt'],
        task_due_soon: ['A task is assigned to me', 'Aufgabe an mich vergeben'],
        new_contract: ['New contract', 'Neuer Vertrag'],
        client_missed_sessions: ['A client misses workouts', 'Klient verpasst Trainings'],
        client_inactive_days: ['A client is inactive', 'Klient ist inaktiv'],
        workout_completed: ['A workout is completed', 'Training abgeschlossen'],
      },
      action: {
        notify: ['Notify me', 'Mich benachrichtigen'],
        assign_survey: ['Assign a survey', 'Fragebogen zuweisen'],
        create_task: ['Create a task', 'Aufgabe erstellen'],
        send_message: ['Send a message', 'Nachricht senden'],
      },
    },
  },
} satisfies Words;
