/*
 * Holds the English and German texts for creating a public link and for the list of links, each as
 * a pair with English first. The nesting gives the key passed to t: expired within state and
 * publicLink is read as surveys.publicLink.state.expired. Some keys are put together at run time,
 * so a search for the full key may find nothing although the text is in use: LinkRow appends the
 * link's state, and the dialog the title of its step. Texts under anamnese also serve the link
 * panel, such as dialog.titleResult, result.preview and settings.mediaWarning.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * satisfies checks the shape against Words and still keeps the exact keys in the type. Names in
 * double braces are filled in by i18next and must be the same in both languages. count_one and
 * count_other are plural forms of one key: t('surveys.publicLink.count') with count 1 gives "1
 * submission", with 0 or 5 "0 submissions" or "5 submissions". countCapped has no plural forms and
 * takes done and max, so 12 and 50 give "12 of 50". The state group has no entry for 'live', since
 * LinkRow shows no state badge then.
 */
export const words = {
  surveys: {
    anamnese: {
      newAnamnese: ['New intake form', 'Neue Anamnese'],
      newSurveyName: ['Intake form', 'Anamnese'],
      createFailed: [
        'The intake form could not be created.',
        'Die Anamnese konnte nicht erstellt werden.',
      ],
      qrSaveFailed: [
        'The QR code could not be saved.',
        'Der QR-Code konnte nicht gespeichert werden.',
      ],
      dialog: {
        titleTemplate: ['Choose a survey for the link', 'Fragebogen für den Link wählen'],
        titleCreated: ['Intake form created', 'Anamnese erstellt'],
        titleSettings: ['Set up the link', 'Link einrichten'],
        titleResult: ['Link and QR code', 'Link und QR-Code'],
        templateHelp: [
          'Anyone with the link can fill in the survey, without an account. Choose a published template, or start from our intake form.',
          'Wer den Link hat, kann den Fragebogen ohne Konto ausfüllen. Wähle eine veröffentlichte Vorlage oder beginne mit unserer Anamnese.',
        ],
        noPublished: ['No template is published yet.', 'Noch keine Vorlage ist veröffentlicht.'],
      },
      created: {
        body: [
          'The intake form opens in the editor next. Adapt its questions as you like.',
          'Die Anamnese öffnet sich gleich im Editor. Passe die Fragen nach Belieben an.',
        ],
        hint: [
          'It is a draft: publish it in the list of surveys, then create its link.',
          'Noch ist es ein Entwurf: Veröffentliche ihn in der Liste der Fragebögen und erstelle dann den Link.',
        ],
      },
      settings: {
        label: ['Name of the link', 'Name des Links'],
        labelPlaceholder: ['Poster at the front desk', 'Plakat am Empfang'],
        accessCode: ['Access code', 'Zugangscode'],
        lastDay: ['Valid until', 'Gültig bis'],
        cap: ['Limit of submissions', 'Höchstzahl an Einsendungen'],
        optional: ['Optional', 'Optional'],
        pastDay: ['Choose today or a later day.', 'Wähle heute oder einen späteren Tag.'],
        mediaWarning: [
          'This survey’s pictures, videos and PDF files stay empty on the public form.',
          'Bilder, Videos und PDF-Dateien dieses Fragebogens bleiben im öffentlichen Formular leer.',
        ],
        create: ['Create link', 'Link erstellen'],
        askManager: [
          'An owner or a manager can enter it.',
          'Inhaber oder Manager können sie eintragen.',
        ],
        openCompany: ['Open company settings', 'Firmendaten öffnen'],
      },
      result: {
        urlLabel: ['Public address', 'Öffentliche Adresse'],
        qrAlt: ['QR code of the link', 'QR-Code des Links'],
        qrHint: [
          'Print the code on a poster or a flyer. Submissions arrive in the intake inbox.',
          'Drucke den Code auf ein Plakat oder einen Flyer. Einsendungen landen im Anamnese-Eingang.',
        ],
        qrFailed: [
          'The QR code could not be loaded. The link works all the same.',
          'Der QR-Code konnte nicht geladen werden. Der Link funktioniert trotzdem.',
        ],
        saveQr: ['Save QR code', 'QR-Code speichern'],
        preview: ['Open in browser', 'Im Browser öffnen'],
      },
    },
    publicLink: {
      heading: ['Public links', 'Öffentliche Links'],
      add: ['Add link', 'Neuer Link'],
      draftEmpty: [
        'Publish this template in the list of surveys to share it by link. Existing links don’t work until then.',
        'Veröffentliche diese Vorlage in der Liste der Fragebögen, um sie per Link zu teilen. Vorhandene Links funktionieren bis dahin nicht.',
      ],
      empty: [
        'No links yet. With one, people who are not clients yet can fill in this survey.',
        'Noch keine Links. Mit einem Link können Interessenten diesen Fragebogen ausfüllen.',
      ],
      loadFailed: ['The links could not be loaded', 'Die Links konnten nicht geladen werden'],
      unnamed: ['Unnamed link', 'Link ohne Namen'],
      active: ['Link is active', 'Link ist aktiv'],
      count_one: ['{{count}} submission', '{{count}} Einsendung'],
      count_other: ['{{count}} submissions', '{{count}} Einsendungen'],
      countCapped: ['{{done}} of {{max}}', '{{done}} von {{max}}'],
      hasCode: ['Access code', 'Zugangscode'],
      expiresOn: ['Until {{date}}', 'Bis {{date}}'],
      state: {
        inactive: ['Switched off', 'Ausgeschaltet'],
        expired: ['Expired', 'Abgelaufen'],
        exhausted: ['Limit reached', 'Höchstzahl erreicht'],
        templateUnpublished: ['Template not published', 'Vorlage nicht veröffentlicht'],
      },
      qr: ['Show QR code', 'QR-Code zeigen'],
      deleteTitle: ['Delete link', 'Link löschen'],
      deleteMessage: [
        'The address and every printed QR code will stop working for good.',
        'Die Adresse und jeder gedruckte QR-Code funktionieren danach nicht mehr.',
      ],
      deleteFailed: ['The link could not be deleted.', 'Der Link konnte nicht gelöscht werden.'],
    },
  },
} satisfies Words;
