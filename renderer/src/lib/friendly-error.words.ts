/*
 * Holds the sentences that a user reads when something fails, each written here as a pair of
 * English and German. friendlyError picks a key by code, reason, status, exception or message and
 * has i18n look it up under "errors". The keys are also the source of its Sentence type, so a
 * table there that names a removed key no longer compiles. Sentences about full or read-only
 * storage come from the shared storage failures. Words in double braces are filled in by the
 * caller: limit, kinds, wait and count.
 */
import { STORAGE_FAILURES } from '@shared/core/storage-failure';
import type { Words } from '@/i18n/catalogue';

/**
 * A wait is put together in two steps. For 61 seconds, count is 2, i18next takes the form ending
 * in _other, and "2 Minuten" becomes the wait of "Bitte versuche es in {{wait}} erneut". Callers
 * name waitMinutes without the ending, so both forms of a pair are needed. A new sentence with a
 * placeholder must also be excluded from Sentence, or it could be shown without its value. Where a
 * wait may be unknown, a second sentence ending in ForNow stands in. Keys written below the spread
 * replace shared ones of the same name.
 */
export const words = {
  errors: {
    ...STORAGE_FAILURES,
    generic: [
      'Something went wrong. Please try again.',
      'Etwas ist schiefgelaufen. Bitte versuche es erneut.',
    ],
    stillSyncing: [
      'Your changes have not reached the server yet. Try again once they have.',
      'Deine Änderungen sind noch nicht beim Server. Versuche es danach erneut.',
    ],
    unsavedEditors: [
      'Not everything is saved yet. Save or discard it, then try again.',
      'Es ist noch nicht alles gespeichert. Speichere oder verwirf es und versuche es dann erneut.',
    ],
    unreadableDocument: [
      'The stored content is damaged and cannot be read. It stays as it is, and nothing is saved over it.',
      'Der gespeicherte Inhalt ist beschädigt und nicht lesbar. Er bleibt, wie er ist, und wird nicht überschrieben.',
    ],
    network: [
      'The server cannot be reached. Check your connection and try again.',
      'Der Server ist nicht erreichbar. Prüfe deine Verbindung und versuche es erneut.',
    ],
    unanswered: [
      "The server's response did not arrive. Check whether it has worked before you try again.",
      'Die Antwort des Servers ist nicht angekommen. Prüfe, ob es geklappt hat, bevor du es erneut versuchst.',
    ],
    cancelled: ['The operation was cancelled.', 'Der Vorgang wurde abgebrochen.'],
    keyring: [
      'The keyring of this device is not answering. Unlock it, or restart the device, and try again. It needs some free storage, too.',
      'Der Schlüsselbund dieses Geräts antwortet nicht. Entsperre ihn oder starte das Gerät neu und versuche es erneut. Er braucht auch etwas freien Speicherplatz.',
    ],
    notAllowed: [
      'This device does not allow that. Check its permissions.',
      'Dieses Gerät erlaubt das nicht. Prüfe seine Berechtigungen.',
    ],
    timeout: [
      'That took too long. Please try again.',
      'Das hat zu lange gedauert. Bitte versuche es erneut.',
    ],
    validation: [
      'Some entries are not valid. Check them and try again.',
      'Einige Angaben sind ungültig. Prüfe sie und versuche es erneut.',
    ],
    forbidden: ['You are not allowed to do that.', 'Dafür fehlt dir die Berechtigung.'],
    notFound: [
      'This was not found. It may no longer exist.',
      'Das wurde nicht gefunden. Vielleicht gibt es das nicht mehr.',
    ],
    programUnpublished: [
      'This programme isn’t published any more. Publish it, then assign it again.',
      'Dieses Programm ist nicht mehr veröffentlicht. Veröffentliche es und weise es dann noch einmal zu.',
    ],
    conflict: [
      'This was changed elsewhere in the meantime. Look at it again, then repeat your change.',
      'Das wurde inzwischen an anderer Stelle geändert. Sieh es dir noch einmal an und wiederhole deine Änderung.',
    ],
    tooLarge: [
      'The file is too large. Choose a smaller one.',
      'Die Datei ist zu groß. Wähle eine kleinere.',
    ],
    largerThan: [
      'The file is too large. It may have {{limit}} MB at most.',
      'Die Datei ist zu groß. Möglich sind höchstens {{limit}} MB.',
    ],
    emptyFile: ['The file is empty. Choose another one.', 'Die Datei ist leer. Wähle eine andere.'],
    otherKind: [
      'This file is damaged or of a kind that cannot be shown. Choose one of these: {{kinds}}.',
      'Diese Datei ist beschädigt oder von einer Art, die nicht angezeigt werden kann. Möglich sind {{kinds}}.',
    ],
    fileGone: [
      'The file or its folder is no longer there. Choose again.',
      'Die Datei oder ihr Ordner ist nicht mehr da. Wähle neu aus.',
    ],
    fileInUse: [
      'The file is open in another program. Close it there and try again.',
      'Die Datei ist in einem anderen Programm geöffnet. Schließe sie dort und versuche es erneut.',
    ],
    noFileAccess: [
      'You have no access to this file or folder. Choose another one.',
      'Du hast keinen Zugriff auf diese Datei oder diesen Ordner. Wähle etwas anderes aus.',
    ],
    isFolder: ['This is a folder. Choose a file.', 'Das ist ein Ordner. Wähle eine Datei.'],
    longFileName: [
      'The name of the file is too long. Choose a shorter one.',
      'Der Dateiname ist zu lang. Wähle einen kürzeren.',
    ],
    unsupported: ['This kind of file is not supported.', 'Diese Dateiart wird nicht unterstützt.'],
    rateLimit: [
      'Too many requests. Please wait a moment and try again.',
      'Zu viele Anfragen. Bitte warte kurz und versuche es erneut.',
    ],
    server: [
      'The server has a problem right now. Please try again later.',
      'Der Server hat gerade ein Problem. Bitte versuche es später erneut.',
    ],
    unknownStatus: [
      'The server refused the request. Please try again.',
      'Der Server hat die Anfrage abgelehnt. Bitte versuche es erneut.',
    ],
    healthConsentRequired: [
      'Your client has not shared this health data. They can do so in their app under Account → Health data.',
      'Dein Klient hat diese Gesundheitsdaten nicht freigegeben. In seiner App geht das unter Konto → Gesundheitsdaten.',
    ],
    desktopStaffOnly: [
      'This application is for coaches and their teams. As a client, please use the mobile app. If you were invited as a coach, accept the invitation first.',
      'Diese Anwendung ist für Trainer und ihre Teams. Nutze als Klient bitte die mobile App. Bist du als Trainer eingeladen, nimm zuerst die Einladung an.',
    ],
    desktopAdminAppOnly: [
      'This account belongs to the platform team. Please use the admin app.',
      'Dieses Konto gehört zum Plattform-Team. Nutze bitte die Admin-App.',
    ],
    chatPinRequiresGroupAdmin: [
      'Only admins of the group can pin messages. Ask one of them to do it.',
      'Nur Admins der Gruppe können Nachrichten anheften. Bitte einen von ihnen darum.',
    ],
    chatCreatorCannotBeRemoved: [
      'Whoever created the group cannot be removed. They can leave it themselves.',
      'Wer die Gruppe erstellt hat, kann nicht entfernt werden. Verlassen kann die Person sie selbst.',
    ],
    chatLastAdminCannotLeave: [
      'You are the only admin left. Make somebody else an admin, then leave the group.',
      'Du bist der letzte Admin. Ernenne zuerst jemand anderen, dann kannst du die Gruppe verlassen.',
    ],
    chatDeleteRequiresGroup: [
      'Only groups can be deleted. Archive this conversation instead.',
      'Nur Gruppen können gelöscht werden. Archiviere diese Unterhaltung stattdessen.',
    ],
    chatDeleteRequiresAdmin: [
      'Only admins can delete the group. Ask one of them, or leave it.',
      'Nur Admins können die Gruppe löschen. Bitte einen von ihnen darum oder verlasse sie.',
    ],
    emailTaken: [
      'Somebody else signs in with this e-mail address.',
      'Mit dieser E-Mail-Adresse meldet sich schon jemand anderes an.',
    ],
    emailIsStaff: [
      'This e-mail address belongs to a member of staff.',
      'Diese E-Mail-Adresse gehört einem Teammitglied.',
    ],
    clientOtherCompany: [
      'This person is a client of another company.',
      'Diese Person ist Klient eines anderen Unternehmens.',
    ],
    loginRateLimited: [
      'Too many sign-in attempts. Please try again in {{wait}}.',
      'Zu viele Anmeldeversuche. Bitte versuche es in {{wait}} erneut.',
    ],
    loginRateLimitedForNow: [
      'Too many sign-in attempts. Please try again a little later.',
      'Zu viele Anmeldeversuche. Bitte versuche es etwas später erneut.',
    ],
    codeOnItsWay: [
      'Your code is already on its way. You can request a new one in {{wait}}.',
      'Dein Code ist schon unterwegs. In {{wait}} kannst du einen neuen anfordern.',
    ],
    codeOnItsWayForNow: [
      'Your code is already on its way. You can request a new one a little later.',
      'Dein Code ist schon unterwegs. Etwas später kannst du einen neuen anfordern.',
    ],
    waitSeconds_one: ['{{count}} second', '{{count}} Sekunde'],
    waitSeconds_other: ['{{count}} seconds', '{{count}} Sekunden'],
    waitMinutes_one: ['{{count}} minute', '{{count}} Minute'],
    waitMinutes_other: ['{{count}} minutes', '{{count}} Minuten'],
  },
} satisfies Words;
