/*
 * Holds the English and German texts about changes that the server has not taken: the notice
 * itself, the offers to send again, keep or review, and the reasons for a refusal. Each text is a
 * pair with English first and German second, so swapping the two would show the wrong language
 * without a type error. The nesting of the keys forms the path by which a text is asked for, such
 * as `sync.unsent.banner`. Names in double braces are filled in by the caller at the time of
 * drawing.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys in the type, which an annotation with
 * `Words` would widen. A placeholder has to bear the same name in both languages and at the
 * caller, as `{{fields}}` does, or its value is missing from the sentence. i18next chooses between
 * `more_one` and `more_other` by `count`, and callers ask for plain `more`: 1 gives "and 1 more
 * difference", 3 gives "and 3 more differences", and 0 takes the plural too. `reasonConflictOnly`
 * has no placeholder, so it suits a conflict without field names, where `reasonConflict` would end
 * in an empty list.
 */
export const words = {
  sync: {
    unsent: {
      /** Without their number, which the status bar gives of all that was not sent. */
      banner: [
        'Changes could not be sent to the server.',
        'Änderungen konnten nicht an den Server gesendet werden.',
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
        deletion: ['Delete anyway', 'Trotzdem löschen'],
        missingTemplate: ['Save as new template', 'Als neue Vorlage speichern'],
      },
      keep: ['Keep', 'Behalten'],
      operation: {
        insert: ['created', 'erstellt'],
        update: ['changed', 'geändert'],
        delete: ['deleted', 'gelöscht'],
      },
      reasonConflict: [
        'Changed on another device. Your version was not used for: {{fields}}',
        'Auf einem anderen Gerät geändert. Von dir nicht übernommen: {{fields}}',
      ],
      /** Heads of the two versions that the user chooses between. */
      mine: ['Yours', 'Deine Fassung'],
      theirs: ['Stored now', 'Jetzt gespeichert'],
      there: ['Present', 'Vorhanden'],
      more_one: ['and {{count}} more difference', 'und {{count}} weiterer Unterschied'],
      more_other: ['and {{count}} more differences', 'und {{count}} weitere Unterschiede'],
      reasonConflictOnly: ['Changed on another device.', 'Auf einem anderen Gerät geändert.'],
      reasonStillThere: [
        'Still there, since it was changed on another device in the meantime.',
        'Noch da, denn inzwischen gab es eine Änderung auf einem anderen Gerät.',
      ],
      reasonTemplateMissing: [
        'The server no longer has this template.',
        'Diese Vorlage gibt es auf dem Server nicht mehr.',
      ],
      reasonConsentMissing: [
        'The client has not shared this health data. Send it again once they have, in their app under Account → Health data.',
        'Der Klient hat diese Gesundheitsdaten nicht freigegeben. Sende die Änderung erneut, sobald er das in seiner App unter Konto → Gesundheitsdaten getan hat.',
      ],
      reasonClientLost: [
        'This client is no longer assigned to you.',
        'Dieser Klient ist dir nicht mehr zugewiesen.',
      ],
      reasonAssignedTwice: [
        'This course had been assigned to them before. If it is missing now, assign it again.',
        'Dieser Kurs war schon einmal zugewiesen. Fehlt er jetzt, weise ihn noch einmal zu.',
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
        'It is unclear whether the server already has this change. Look at the entry first.',
        'Es ist unklar, ob der Server diese Änderung schon hat. Sieh dir erst den Eintrag an.',
      ],
      reasonParentMissing: [
        'The entry that it belongs to no longer exists.',
        'Den zugehörigen Eintrag gibt es nicht mehr.',
      ],
      reasonSharingChanged: [
        'The client has changed what they share since then. Discard this and enter it again.',
        'Der Klient hat seine Freigaben seitdem geändert. Verwirf dies und trage es neu ein.',
      ],
      reasonServerFails: [
        'The server keeps failing on this change, although it saves others.',
        'Der Server scheitert immer wieder an dieser Änderung, obwohl er andere speichert.',
      ],
      reasonUnknown: [
        'The server did not accept the change.',
        'Der Server hat die Änderung nicht angenommen.',
      ],
    },
  },
} satisfies Words;
