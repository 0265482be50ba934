/*
 * Holds the interface texts for supplement templates, plans and the history of doses. Each entry
 * is a pair with English first and German second, and the nesting forms the key by which a text is
 * looked up, such as supplements.plan.fallbackName. Some keys are put together at run time:
 * supplement-forms.ts appends the name of a message to supplements.validation, so a search for the
 * full key doesn't find that use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * i18next fills {{name}} and the like from the values passed in, so a placeholder must be spelled
 * the same in both languages and in the caller. The endings _one and _other are chosen by `count`:
 * 1 gives "1 supplement", 0 and 3 give "0 supplements" and "3 supplements". $t(common.recycled)
 * inserts another entry, so that key has to exist in the catalogue. `satisfies` checks the shape
 * against Words and still keeps the exact keys in the type.
 */
export const words = {
  supplements: {
    searchTemplates: ['Search templates', 'Vorlagen suchen'],
    noMatchTitle: ['No template found', 'Keine Vorlage gefunden'],
    noMatchDesc: ['Try another part of its name.', 'Versuch es mit einem anderen Teil des Namens.'],
    supplementCount_one: ['{{count}} supplement', '{{count}} Supplement'],
    supplementCount_other: ['{{count}} supplements', '{{count}} Supplemente'],
    sidebar: { allTemplates: ['All templates', 'Alle Vorlagen'] },
    planStatus: {
      active: ['Active', 'Aktiv'],
      completed: ['Completed', 'Abgeschlossen'],
      archived: ['Archived', 'Archiviert'],
    },
    validation: {
      nameRequired: ['Name is required', 'Der Name fehlt'],
      nameTooLong: ['Name too long', 'Der Name ist zu lang'],
      descriptionTooLong: ['Description too long', 'Die Beschreibung ist zu lang'],
      notesTooLong: ['Notes too long', 'Die Notizen sind zu lang'],
      brandTooLong: ['Brand too long', 'Die Marke ist zu lang'],
    },
    list: {
      title: ['Supplement templates', 'Supplementvorlagen'],
      new: ['New template', 'Neue Vorlage'],
      emptyTitle: ['No supplement templates here', 'Hier gibt es keine Supplementvorlagen'],
      emptyDesc: [
        'Put supplements together once and assign them to any client.',
        'Stell Supplemente einmal zusammen und weise sie beliebigen Klienten zu.',
      ],
      deleteTooltip: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '$t(common.recycled) Plans assigned from it stay.',
        '$t(common.recycled) Daraus zugewiesene Pläne bleiben.',
      ],
    },
    templateList: {
      createDialogTitle: ['New supplement template', 'Neue Supplementvorlage'],
      name: ['Name', 'Name'],
      namePlaceholder: ['For example: Winter basics', 'Zum Beispiel: Grundversorgung im Winter'],
      descriptionOptional: ['Description (optional)', 'Beschreibung (optional)'],
      descriptionPlaceholder: ['Who it is for', 'Für wen sie gedacht ist'],
      create: ['Create', 'Erstellen'],
    },
    editor: {
      templateName: ['Name of the template', 'Name der Vorlage'],
      name: ['Supplement', 'Supplement'],
      brand: ['Brand', 'Marke'],
      amount: ['Amount', 'Menge'],
      unit: ['Unit', 'Einheit'],
      dosage: ['Active dose', 'Wirkstoffdosis'],
      category: ['Category', 'Kategorie'],
      comment: ['Comment', 'Kommentar'],
      doseHint: ['For example 2 capsules with 300 mg each', 'Zum Beispiel 2 Kapseln mit je 300 mg'],
      clientReads: ['The client reads: {{line}}', 'Der Klient liest: {{line}}'],
      amountInvalid: [
        'Enter a number only, such as 2 or 1.5.',
        'Gib nur eine Zahl ein, etwa 2 oder 1,5.',
      ],
      scheduled: ['Scheduled', 'Mit Zeitplan'],
      noDoseTimes: [
        'One dose on each due day, at no fixed time',
        'Eine Einnahme je fälligem Tag, ohne feste Uhrzeit',
      ],
      newTimes: [
        'If a dose that was taken today gets a new time, the client’s phone asks for it again.',
        'Bekommt eine heute schon bestätigte Einnahme eine neue Uhrzeit, fragt das Telefon des Klienten noch einmal danach.',
      ],
      doseTime: ['Dose time {{number}}', 'Einnahmezeit {{number}}'],
      addDoseTime: ['Add dose time', 'Einnahmezeit hinzufügen'],
      removeDoseTime: ['Remove dose time', 'Einnahmezeit entfernen'],
      addItem: ['Add supplement', 'Supplement hinzufügen'],
      noItems: [
        'Add what the client takes, how much and when.',
        'Trag ein, was der Klient nimmt, wie viel und wann.',
      ],
      deleteItem: ['Delete supplement', 'Supplement löschen'],
      deleteItemMessage: [
        '“{{name}}” is deleted for good with its schedule.',
        '„{{name}}“ wird samt Zeitplan endgültig gelöscht.',
      ],
      deleteItemFailed: [
        'The supplement could not be deleted.',
        'Das Supplement konnte nicht gelöscht werden.',
      ],
      saveItemFailed: [
        'The supplement could not be saved.',
        'Das Supplement konnte nicht gespeichert werden.',
      ],
      itemGone: [
        'This supplement was deleted in the meantime. Add it again if it is still needed.',
        'Dieses Supplement wurde inzwischen gelöscht. Füge es neu hinzu, falls es noch gebraucht wird.',
      ],
      saveTemplateFailed: [
        'The template could not be saved.',
        'Die Vorlage konnte nicht gespeichert werden.',
      ],
      savePlanFailed: ['The plan could not be saved.', 'Der Plan konnte nicht gespeichert werden.'],
      blocked: [
        'Nothing can be saved while the record is missing or unreadable.',
        'Solange der Eintrag fehlt oder nicht lesbar ist, lässt sich nichts speichern.',
      ],
      gone: {
        template: ['This template no longer exists', 'Diese Vorlage gibt es nicht mehr'],
        plan: ['This plan no longer exists', 'Diesen Plan gibt es nicht mehr'],
      },
    },
    plan: {
      fallbackName: ['Supplement Plan', 'Supplementplan'],
      assignTitle: ['Assign a supplement plan', 'Supplementplan zuweisen'],
      status: ['Status', 'Status'],
      noStart: ['From assignment ({{day}})', 'Ab Zuweisung ({{day}})'],
      doubled: [
        'Also in another plan that runs at the same time: {{names}}',
        'Auch in einem anderen Plan, der zur selben Zeit läuft: {{names}}',
      ],
      copyHelp: [
        'This client sees the copy at once. If a dose was changed midway in the other plan, check its last day in the copy.',
        'Dieser Klient sieht die Kopie sofort. Wurde im anderen Plan eine Dosis zwischendurch geändert, prüfe in der Kopie ihren letzten Tag.',
      ],
      stillSeen: [
        'The client still sees these doses until the end of {{day}}.',
        'Der Klient sieht diese Einnahmen noch bis einschließlich {{day}}.',
      ],
      aloneOn: [
        'On these days, a day exception leaves only this plan’s doses: {{days}}. If the plan doesn’t run then, there are none.',
        'An diesen Tagen gelten wegen einer Tagesausnahme nur die Einnahmen dieses Plans: {{days}}. Läuft er dann nicht, gibt es keine.',
      ],
      notes: ['Notes', 'Notizen'],
      notesPlaceholder: ['What to keep in mind', 'Was zu beachten ist'],
      createFailed: [
        'The plan could not be assigned. Nothing was changed.',
        'Der Plan konnte nicht zugewiesen werden. Es wurde nichts geändert.',
      ],
      deleteMessage: [
        '“{{name}}” will be deleted for good. Any days on which it ran lose their planned doses. Confirmed doses stay.',
        '„{{name}}“ wird endgültig gelöscht. Tage, an denen der Plan schon lief, verlieren ihre geplanten Einnahmen. Bestätigte Einnahmen bleiben erhalten.',
      ],
    },
  },
  supplementHistory: {
    summary: {
      taken: ['{{count}} taken', '{{count}} genommen'],
      skipped: ['{{count}} skipped', '{{count}} ausgelassen'],
    },
    empty: ['No doses confirmed in this period', 'Keine bestätigten Einnahmen in diesem Zeitraum'],
    emptyHelp: [
      'Doses appear here when the client confirms them in the app.',
      'Einnahmen erscheinen hier, sobald der Klient sie in der App bestätigt.',
    ],
    time: ['Due', 'Fällig'],
    item: ['Supplement', 'Supplement'],
    dose: ['Dose in the plan', 'Dosis laut Plan'],
    doseTitle: [
      'The dose that the plan held for that day',
      'Die Dosis, die der Plan für diesen Tag vorsah',
    ],
    unknownItem: ['Deleted supplement', 'Gelöschtes Supplement'],
    taken: ['Taken', 'Genommen'],
    skipped: ['Skipped', 'Ausgelassen'],
    open: ['Open', 'Offen'],
  },
} satisfies Words;
