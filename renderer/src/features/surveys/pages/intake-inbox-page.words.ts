/*
 * Holds the texts of the intake inbox, its detail and its adoption dialog as pairs, English first
 * and German second. The nesting spells the key given to t, so the first entry is read as
 * surveys.intake.title. Names in double braces are filled in by the caller and have to be the same
 * in both languages. The satisfies clause checks the shape and still keeps the exact keys in the
 * type.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some keys are put together at run time, so a search for the full key finds no use: the page
 * builds those under filter from the status, and picks searchAll, searchMore or emptyDesc through
 * a variable. The text of searchAll quotes the label filter.all and has to change with it. Endings
 * _one and _other are plural forms that i18next picks by count; callers name the key without them.
 * In defaultMessage no space stands before the name, so the value brings its own: " Ida" gives
 * "Hallo Ida, danke", an empty one "Hallo, danke". The page's test looks for the German wording of
 * that message and of two adoption buttons.
 */
export const words = {
  surveys: {
    intake: {
      title: ['Intake inbox', 'Anamnese-Eingang'],
      subtitle: [
        'What people sent through your public links',
        'Was über deine öffentlichen Links eingegangen ist',
      ],
      searchPlaceholder: ['Search name, e-mail or link', 'Name, E-Mail oder Link suchen'],
      filter: {
        new: ['New', 'Neu'],
        adopted: ['Adopted', 'Übernommen'],
        rejected: ['Rejected', 'Abgelehnt'],
        all: ['All', 'Alle'],
      },
      emptyTitle: ['No submissions', 'Keine Einsendungen'],
      emptyNew: ['No new submissions', 'Keine neuen Einsendungen'],
      searchAll: ['Look under “All”.', 'Sieh unter „Alle“ nach.'],
      searchMore: ['Load more to search further.', 'Lade mehr, um weiterzusuchen.'],
      emptyDesc: [
        'Forms filled in through a public link appear here.',
        'Hier erscheinen Formulare, die über einen öffentlichen Link ausgefüllt wurden.',
      ],
      selectTitle: ['Choose a submission', 'Wähle eine Einsendung'],
      selectDesc: [
        'Its answers and contact details open here.',
        'Hier öffnen sich Antworten und Kontaktdaten.',
      ],
      loadMore: ['Load more', 'Mehr laden'],
      trainers: ['Trainers ({{chosen}} chosen)', 'Trainer ({{chosen}} gewählt)'],
      badges: {
        match: ['Already a client', 'Schon Klient'],
        invitationPending: ['Invited', 'Eingeladen'],
        invitationAccepted: ['Invitation accepted', 'Einladung angenommen'],
        invitationExpired: ['Invitation expired', 'Einladung abgelaufen'],
        invitationRevoked: ['Invitation revoked', 'Einladung zurückgezogen'],
        purgeSoon: ['Days until deletion: {{days}}', 'Tage bis zur Löschung: {{days}}'],
        sameEmail: ['{{count}} with this address', '{{count}} mit dieser Adresse'],
      },
      contact: {
        mail: ['Write e-mail', 'E-Mail schreiben'],
        phone: ['Call', 'Anrufen'],
        chat: ['WhatsApp', 'WhatsApp'],
        copy: ['Copy contact', 'Kontakt kopieren'],
        subject: ['Your enquiry to {{company}}', 'Deine Anfrage bei {{company}}'],
      },
      consent: {
        privacy: [
          'Privacy policy, version {{version}}, accepted on {{at}}',
          'Datenschutzerklärung, Fassung {{version}}, angenommen am {{at}}',
        ],
        health: [
          'Processing of health data, version {{version}}, consent given on {{at}}',
          'Verarbeitung von Gesundheitsdaten, Fassung {{version}}, eingewilligt am {{at}}',
        ],
      },
      purgeOn: [
        'This submission will be deleted on {{date}}',
        'Diese Einsendung wird am {{date}} gelöscht',
      ],
      adoptedNote: [
        'The answers are now among the client’s surveys. Only the record of consent stays here.',
        'Die Antworten stehen jetzt bei den Fragebögen des Klienten. Hier bleibt nur der Nachweis der Einwilligung.',
      ],
      reject: {
        action: ['Reject', 'Ablehnen'],
        title: ['Reject submission', 'Einsendung ablehnen'],
        message: [
          'The submission of {{name}} can then no longer be adopted.',
          'Die Einsendung von {{name}} lässt sich danach nicht mehr übernehmen.',
        ],
        failed: [
          'The submission could not be rejected.',
          'Die Einsendung konnte nicht abgelehnt werden.',
        ],
      },
      adopt: {
        open: ['Adopt', 'Übernehmen'],
        title: ['Take on {{name}}', '{{name}} übernehmen'],
        new: {
          badge: ['New contract', 'Neuer Vertrag'],
          hint: [
            '{{name}} becomes a client and gets a new contract. One already prepared stays beside it.',
            '{{name}} wird Klient und bekommt einen neuen Vertrag. Ein schon vorbereiteter bleibt daneben bestehen.',
          ],
          submit: ['Take on client', 'Klient aufnehmen'],
        },
        existing: {
          badge: ['Existing client', 'Bestehender Klient'],
          hint: [
            'The answers are added to the contract of {{name}}.',
            'Die Antworten kommen zum Vertrag von {{name}}.',
          ],
          submit: ['Add to client', 'Zum Klienten hinzufügen'],
        },
        assigns_one: [
          '{{names}} then coaches the client.',
          'Danach betreut {{names}} den Klienten.',
        ],
        assigns_other: [
          '{{names}} then coach the client.',
          'Danach betreuen {{names}} den Klienten.',
        ],
        replacesPhone: [
          'The phone number in the profile becomes {{phone}}.',
          'Die Telefonnummer im Profil wird {{phone}}.',
        ],
        invites: ['An invitation to the app is sent.', 'Eine Einladung zur App wird gesendet.'],
        writes: ['A first message is sent.', 'Eine erste Nachricht wird gesendet.'],
        sharedAddress: [
          'The e-mail address is that of {{name}}. If {{person}} is somebody else, prepare them as a client with an address of their own.',
          'Die E-Mail-Adresse gehört {{name}}. Ist {{person}} jemand anderes, bereite diese Person mit einer eigenen Adresse als Klient vor.',
        ],
        advanced: ['Trainers, contract and message', 'Trainer, Vertrag und Nachricht'],
        contractTitle: ['Contract title', 'Vertragstitel'],
        sendInvitation: ['Send an invitation to the app', 'Einladung zur App senden'],
        firstMessage: ['First message', 'Erste Nachricht'],
        firstMessageHint: [
          'Sent in the chat of {{company}}. Leave it empty to send none.',
          'Wird im Chat von {{company}} gesendet. Lass das Feld leer, um keine zu senden.',
        ],
        defaultMessage: [
          'Hi{{name}}, thank you for your answers. We will be in touch about the next steps.',
          'Hallo{{name}}, danke für deine Antworten. Wir melden uns mit den nächsten Schritten.',
        ],
        copyPhone: ['Copy the phone number to the profile', 'Telefonnummer ins Profil übernehmen'],
        successTitle: ['Submission adopted', 'Einsendung übernommen'],
        successSurvey: [
          'The answers are now the client’s survey response.',
          'Die Antworten stehen jetzt im Fragebogen des Klienten.',
        ],
        successMetrics_one: [
          '{{count}} measurement was recorded.',
          '{{count}} Messwert wurde erfasst.',
        ],
        successMetrics_other: [
          '{{count}} measurements were recorded.',
          '{{count}} Messwerte wurden erfasst.',
        ],
        successInvitation: [
          'The invitation to the app was sent.',
          'Die Einladung zur App wurde gesendet.',
        ],
        openClient: ['Open client', 'Klient öffnen'],
        openChat: ['Open chat', 'Chat öffnen'],
      },
    },
  },
} satisfies Words;
