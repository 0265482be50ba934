/*
 * Supplies the English and German texts for the notification settings, with each entry a pair in
 * that order. The nesting forms the dotted key that a component passes to the translation
 * function, so `settings.notifications.quietFrom` reads "From" or "Von". One branch covers the
 * controls, states and banners of the settings, and the other names the notification categories
 * and types. The `notifications` branch is also extended by the words of the notifications page,
 * which puts its own groups there, so a group name added at that level has to be new in both
 * places.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * A type's explanation sits beside its name under the same key plus `Desc`: `task_assigned` reads
 * "Tasks" and `task_assignedDesc` "A task is assigned to you". `promotional` has a name alone.
 * Renaming a type means renaming both keys, and code that builds the key from a type's identifier
 * has to follow. Several help texts promise behaviour, such as `enabledHelp` for all devices
 * against `soundHelp` for this one, so a change of that behaviour needs new wording in both
 * languages. `satisfies` checks the shape against `Words` but keeps the exact keys in the type of
 * `words`, which an annotation would widen away.
 */
export const words = {
  settings: {
    notifications: {
      general: ['General', 'Allgemein'],
      enabled: ['Receive notifications', 'Benachrichtigungen erhalten'],
      enabledHelp: [
        'On all your devices; an application open elsewhere follows at its next start',
        'Auf allen deinen Geräten; eine anderswo geöffnete App folgt bei ihrem nächsten Start',
      ],
      sound: ['Play a sound', 'Ton abspielen'],
      soundHelp: ['On this device only', 'Nur auf diesem Gerät'],
      quietHours: ['Quiet hours', 'Ruhezeiten'],
      quietHoursHelp: [
        'No banners, no sounds and no reminders from your rules; the list still fills',
        'Keine Einblendungen, keine Töne und keine Erinnerungen durch deine Regeln; die Liste füllt sich weiter',
      ],
      quietFrom: ['From', 'Von'],
      quietTo: ['Until', 'Bis'],
      types: ['What you are told about', 'Worüber du informiert wirst'],
      typesHelp: ['Each switch is saved at once.', 'Jeder Schalter wird sofort gespeichert.'],
      offMeansOff: [
        'What is off reaches you on no device.',
        'Was aus ist, erreicht dich auf keinem Gerät.',
      ],
      weeklySummaryDay: ['Day', 'Tag'],
      weeklySummaryTime: ['Time', 'Uhrzeit'],
      categoryUnknown: ['Other', 'Weitere'],
      companyDefaultBadge: ['Company preset', 'Vorgabe des Unternehmens'],
      plannedBadge: ['Planned', 'Geplant'],
      saveFailed: [
        'The setting could not be saved.',
        'Die Einstellung konnte nicht gespeichert werden.',
      ],
      catalogLoadFailed: [
        'Your settings could not be loaded',
        'Deine Einstellungen konnten nicht geladen werden',
      ],
      companyDefaults: ['Preset for new trainers', 'Vorgabe für neue Trainer'],
      companyDefaultsHelp: [
        'Trainers who join later start with these settings and can change them.',
        'Trainer, die später dazukommen, beginnen mit diesen Einstellungen und können sie ändern.',
      ],
      companyDefaultsLoadFailed: [
        'The preset could not be loaded',
        'Die Vorgabe konnte nicht geladen werden',
      ],
      companyDefaultsReset: ['Reset to standard', 'Auf Standard zurücksetzen'],
      companyDefaultsSaved: ['Preset saved', 'Vorgabe gespeichert'],
      companyDefaultsForbidden: [
        'Only owners and managers may change the preset.',
        'Nur Inhaber und Manager dürfen die Vorgabe ändern.',
      ],
      companyDeviates: ['Differs from standard', 'Weicht vom Standard ab'],
      reviewBannerTitle: ['Review your notifications', 'Prüfe deine Benachrichtigungen'],
      reviewBannerBody: [
        'Choose which kinds you want to get.',
        'Wähle, welche Arten du bekommen möchtest.',
      ],
      reviewBannerAction: ['Review', 'Prüfen'],
      reviewBannerDismiss: ['Hide for now', 'Vorerst ausblenden'],
    },
  },
  notifications: {
    category: {
      communication: ['Communication', 'Kommunikation'],
      work: ['Your work', 'Deine Arbeit'],
      clients: ['Clients', 'Klienten'],
      company: ['Company', 'Unternehmen'],
    },
    type: {
      chat_messages: ['Messages', 'Nachrichten'],
      chat_messagesDesc: ['Somebody writes to you', 'Jemand schreibt dir'],
      task_assigned: ['Tasks', 'Aufgaben'],
      task_assignedDesc: ['A task is assigned to you', 'Dir wird eine Aufgabe zugewiesen'],
      session_reminder: ['Session reminders', 'Trainingserinnerungen'],
      session_reminderDesc: [
        'A session with a client is coming up',
        'Ein Training mit einem Klienten steht an',
      ],
      client_alert: ['Client alerts and activity', 'Hinweise und Aktivität der Klienten'],
      client_alertDesc: [
        'A client needs attention, ticks off a scheduled meal, or logs a dose or a day exception',
        'Ein Klient fällt auf, hakt eine geplante Mahlzeit ab oder trägt eine Einnahme oder Tagesausnahme ein',
      ],
      focus_missing_entry: ['Missing focus metrics', 'Fehlende Fokuswerte'],
      focus_missing_entryDesc: [
        'A client has stopped tracking a focus metric',
        'Ein Klient erfasst einen Fokuswert nicht mehr',
      ],
      survey_completed: ['Completed surveys', 'Ausgefüllte Fragebögen'],
      survey_completedDesc: [
        'A client has answered a survey',
        'Ein Klient hat einen Fragebogen beantwortet',
      ],
      intake_received: ['New intake forms', 'Neue Anamnesen'],
      intake_receivedDesc: [
        'Somebody has filled in a public intake form',
        'Jemand hat eine öffentliche Anamnese ausgefüllt',
      ],
      weekly_summary: ['Weekly summary', 'Wochenrückblick'],
      weekly_summaryDesc: [
        'Your clients’ week at a glance',
        'Die Woche deiner Klienten auf einen Blick',
      ],
      promotional: ['News and offers', 'Neuigkeiten und Angebote'],
    },
  },
} satisfies Words;
