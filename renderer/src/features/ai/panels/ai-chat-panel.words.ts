/*
 * Holds the English and German texts of the AI chat, each as a pair with English first. The
 * nesting forms the dotted path that components pass to `t`, so `unsaved` is read as
 * `aiChat.unsaved`. Some paths are put together at run time: the panel header appends the view's
 * kind to `aiChat.views.`, which ties the keys of that group to the possible kinds. Renaming such
 * a key therefore means changing the type it mirrors too. `satisfies` checks the shape while the
 * exact keys stay known to the type.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The suffixes `_one` and `_other` are i18next plural forms: a count of 1 gives "Review the
 * proposal", a count of 3 gives "Review 3 proposals". Placeholders such as `{{count}}` and
 * `{{euros}}` must be spelled alike in both languages, since one call fills either text. The hints
 * under `account_disabled` and `budget_limit` quote the heading in `accountTitle`, so a new
 * heading has to be repeated there in both languages. Three reasons occur in both `accountReasons`
 * and `states`: the first group says what is the case, the second what can be done about it.
 */
export const words = {
  aiChat: {
    conversation: ['Conversation', 'Unterhaltung'],
    empty: [
      'Ask about this client or have a plan prepared. Nothing is saved until you approve it.',
      'Frag nach diesem Klienten oder lass einen Plan vorbereiten. Gespeichert wird erst nach deiner Freigabe.',
    ],
    emptyWithoutClient: [
      'Open a client to work with their data. Here the AI sees no client’s data.',
      'Öffne einen Klienten, um mit seinen Daten zu arbeiten. Hier sieht die KI keine Klientendaten.',
    ],
    input: ['Instruction for the AI', 'Anweisung an die KI'],
    placeholder: ['Ask, or say what to prepare', 'Frag, oder sag, was vorbereitet werden soll'],
    send: ['Send', 'Senden'],
    cancel: ['Cancel', 'Abbrechen'],
    working: ['Working …', 'Arbeitet …'],
    copyInstruction: [
      'Copy the instruction for another assistant',
      'Anweisung für einen anderen Assistenten kopieren',
    ],
    copiedView: ['I am looking at:', 'Ich sehe gerade:'],
    unsaved: [
      'The AI does not see the unsaved changes of this tab.',
      'Die KI sieht die ungespeicherten Änderungen dieses Tabs nicht.',
    ],
    tableScroll: ['Table, scrolls sideways', 'Tabelle, seitlich scrollbar'],
    reviewProposals_one: ['Review the proposal', 'Vorschlag prüfen'],
    reviewProposals_other: ['Review {{count}} proposals', '{{count}} Vorschläge prüfen'],
    cost: ['This answer cost {{euros}} €', 'Diese Antwort kostete {{euros}} €'],
    prompts: {
      inspect: ['Summarise', 'Zusammenfassen'],
      workout: ['Workout plan', 'Trainingsplan'],
      nutrition: ['Nutrition plan', 'Ernährungsplan'],
    },
    promptTexts: {
      inspect: [
        'Summarise what I am looking at and point out gaps. Change nothing.',
        'Fasse zusammen, was ich gerade sehe, und nenne Lücken. Ändere nichts.',
      ],
      workout: [
        'Prepare a workout plan for this client.',
        'Bereite einen Trainingsplan für diesen Klienten vor.',
      ],
      nutrition: [
        'Prepare a nutrition plan for this client.',
        'Bereite einen Ernährungsplan für diesen Klienten vor.',
      ],
    },
    views: {
      overview: ['Overview', 'Übersicht'],
      client: ['Client', 'Klient'],
      workout_session: ['Workout session', 'Trainingseinheit'],
      workout_occurrence: ['Planned workout', 'Geplantes Training'],
      workout_plan: ['Workout plan', 'Trainingsplan'],
      workout_template: ['Workout template', 'Trainingsvorlage'],
      nutrition_plan: ['Nutrition plan', 'Ernährungsplan'],
      nutrition_template: ['Nutrition template', 'Ernährungsvorlage'],
      supplement_plan: ['Supplement plan', 'Supplementplan'],
      supplement_template: ['Supplement template', 'Supplementvorlage'],
      exercise_library: ['Exercise library', 'Übungsbibliothek'],
      food_library: ['Foods', 'Lebensmittel'],
      recipe: ['Recipe', 'Rezept'],
      other: ['No client', 'Kein Klient'],
    },
    notConfigured: ['The AI chat is not set up.', 'Der KI-Chat ist nicht eingerichtet.'],
    accountReasons: {
      ready: ['The AI chat is ready.', 'Der KI-Chat ist bereit.'],
      not_configured: ['The server offers no AI chat.', 'Der Server bietet keinen KI-Chat an.'],
      account_disabled: [
        'The AI chat is switched off for your company.',
        'Der KI-Chat ist für dein Unternehmen ausgeschaltet.',
      ],
      budget_limit: ['The budget is used up.', 'Das Budget ist aufgebraucht.'],
    },
    states: {
      not_configured: [
        'Nothing can be sent. You can copy your instruction for another assistant.',
        'Senden ist nicht möglich. Du kannst deine Anweisung für einen anderen Assistenten kopieren.',
      ],
      account_disabled: [
        'An owner can switch the chat on under “Account and budget”.',
        'Ein Inhaber kann den Chat unter „Konto und Budget“ einschalten.',
      ],
      budget_limit: [
        'An owner can raise the budget under “Account and budget”.',
        'Ein Inhaber kann das Budget unter „Konto und Budget“ erhöhen.',
      ],
      scope_denied: [
        'The chat may not read this client yet. Grant it the contract under “AI access” above.',
        'Der Chat darf diesen Klienten noch nicht lesen. Gib ihm den Vertrag oben unter „KI-Zugriff“ frei.',
      ],
      context_changed: [
        'The view or its permissions changed in the meantime. Send your instruction again.',
        'Die Ansicht oder ihre Freigabe hat sich inzwischen geändert. Sende deine Anweisung erneut.',
      ],
      context_too_large: [
        'That was too much at once. Ask for less, or for a shorter period.',
        'Das war zu viel auf einmal. Frag nach weniger oder nach einem kürzeren Zeitraum.',
      ],
      app_locked: ['Unlock the screen to go on.', 'Entsperre den Bildschirm, um fortzufahren.'],
      source_unavailable: [
        'The AI cannot be reached. Your text is kept.',
        'Die KI ist nicht erreichbar. Dein Text bleibt erhalten.',
      ],
      error: [
        'The AI cannot answer right now. Your text is kept.',
        'Die KI kann gerade nicht antworten. Dein Text bleibt erhalten.',
      ],
    },
    accountTitle: ['Account and budget', 'Konto und Budget'],
    enableCompany: ['AI chat for the company', 'KI-Chat für das Unternehmen'],
    periodBudget: ['Budget', 'Budget'],
    invalidBudget: [
      'Enter an amount from 0 to 1,000,000.',
      'Gib einen Betrag von 0 bis 1.000.000 ein.',
    ],
    saveAccount: ['Save', 'Speichern'],
    billingUnavailable: [
      'The chat account is not available right now.',
      'Das Chat-Konto ist gerade nicht verfügbar.',
    ],
  },
} satisfies Words;
