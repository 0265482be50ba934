import type { Words } from '@/i18n/catalogue';

export const words = {
  sync: {
    unsent: {
      banner_one: [
        'One change could not be sent to the server.',
        'Eine Änderung konnte nicht an den Server gesendet werden.',
      ],
      banner_other: [
        '{{count}} changes could not be sent to the server.',
        '{{count}} Änderungen konnten nicht an den Server gesendet werden.',
      ],
      review: ['Review', 'Ansehen'],
      title: ['Changes not sent', 'Nicht gesendete Änderungen'],
      description: [
        'They exist on this device only. Send them again, or discard them.',
        'Es gibt sie nur auf diesem Gerät. Sende sie erneut oder verwirf sie.',
      ],
      resend: {
        unsent: ['Send again', 'Erneut senden'],
        conflict: ['Apply mine again', 'Meine Fassung übernehmen'],
        missingTemplate: ['Save as new template', 'Als neue Vorlage speichern'],
      },
      discard: ['Discard', 'Verwerfen'],
      operation: {
        insert: ['created', 'erstellt'],
        update: ['changed', 'geändert'],
        delete: ['deleted', 'gelöscht'],
      },
      reasonConflict: [
        'Changed on another device. Not taken from yours: {{fields}}',
        'Auf einem anderen Gerät geändert. Von dir nicht übernommen: {{fields}}',
      ],
      reasonTemplateMissing: [
        'The server no longer has this template.',
        'Diese Vorlage gibt es auf dem Server nicht mehr.',
      ],
      reasonConsentMissing: [
        'The client has not shared this health data.',
        'Der Klient hat diese Gesundheitsdaten nicht freigegeben.',
      ],
      reasonCompany: [
        'The change belongs to another company.',
        'Die Änderung gehört zu einem anderen Unternehmen.',
      ],
      reasonUnsupported: [
        'The server does not accept this kind of change.',
        'Der Server nimmt diese Art von Änderung nicht an.',
      ],
      reasonUnclearChange: [
        'It is unclear whether the server already has this change.',
        'Es ist unklar, ob der Server diese Änderung schon hat.',
      ],
      reasonParentMissing: [
        'The entry that it belongs to was not saved.',
        'Der zugehörige Eintrag wurde nicht gespeichert.',
      ],
      reasonSharingChanged: [
        'The client has changed what they share since then.',
        'Der Klient hat seine Freigaben seitdem geändert.',
      ],
      reasonUnknown: [
        'The server did not accept the change.',
        'Der Server hat die Änderung nicht angenommen.',
      ],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    unsentChangesBanner: typeof words;
  }
}
