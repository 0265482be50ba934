/*
 * Texts of the profile page and of the online status setting, each an English and a German one in
 * that order. They cover field labels, validation messages and the results of saving, uploading,
 * changing the password and deleting the account. The two settings have separate top-level keys,
 * so the online status texts are not found under settings.profile. Failures are worded by the step
 * that failed: choosing the file, uploading the picture and saving it in the profile each have
 * their own message, because what the user can do next differs.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Some texts repeat limits as plain digits: 8 and 128 characters for a password, and 30 days until
 * an account is erased. They don't follow a constant, so a change of such a limit has to be made
 * here in both languages too, including thirtyDays. {{address}} and {{date}} are filled in when
 * the text is shown and must keep the same name in both languages. The keys of presencePrivacy mix
 * upper and lower case, and lookups are case-sensitive, so title would not find Title.
 * deleteFailed speaks of a closure that was not confirmed, deleteError of a request that did not
 * go through; they are not interchangeable.
 */
export const words = {
  settings: {
    profile: {
      loadFailed: ['Your profile could not be loaded.', 'Dein Profil konnte nicht geladen werden.'],
      details: ['Your details', 'Deine Angaben'],
      picture: ['Picture', 'Bild'],
      pictureHint: ['PNG, JPEG, GIF or WebP', 'PNG, JPEG, GIF oder WebP'],
      changePicture: ['Change picture', 'Bild ändern'],
      firstName: ['First name', 'Vorname'],
      lastName: ['Last name', 'Nachname'],
      email: ['E-mail', 'E-Mail'],
      phone: ['Phone', 'Telefon'],
      bio: ['About you', 'Über dich'],
      save: ['Save profile', 'Profil speichern'],
      nameRequired: ['Enter your first name', 'Gib deinen Vornamen ein'],
      emailInvalid: ['Enter a valid e-mail address', 'Gib eine gültige E-Mail-Adresse ein'],
      phoneInvalid: ['Enter a valid phone number', 'Gib eine gültige Telefonnummer ein'],
      fixErrors: ['Correct the marked fields first.', 'Korrigiere zuerst die markierten Felder.'],
      profileUpdated: ['Profile saved', 'Profil gespeichert'],
      profileUpdateFailed: [
        'Your profile could not be saved.',
        'Dein Profil konnte nicht gespeichert werden.',
      ],
      error: [
        'Something went wrong. Please try again.',
        'Etwas ist schiefgelaufen. Bitte versuche es erneut.',
      ],
      avatarUploaded: ['Picture changed', 'Bild geändert'],
      avatarUploadFailed: [
        'The picture could not be uploaded.',
        'Das Bild konnte nicht hochgeladen werden.',
      ],
      avatarSaveFailed: [
        'The picture could not be saved in your profile.',
        'Das Bild konnte nicht in deinem Profil gespeichert werden.',
      ],
      fileSelectError: ['The file could not be opened.', 'Die Datei konnte nicht geöffnet werden.'],
      password: ['Password', 'Passwort'],
      passwordHint: [
        'A new password signs you out on your other devices. If you have only signed in by code so far, leave the current one empty.',
        'Ein neues Passwort meldet dich auf deinen anderen Geräten ab. Hast du dich bisher nur per Code angemeldet, lass das aktuelle leer.',
      ],
      currentPassword: ['Current password', 'Aktuelles Passwort'],
      newPassword: ['New password', 'Neues Passwort'],
      confirmPassword: ['Repeat new password', 'Neues Passwort wiederholen'],
      changePassword: ['Change password', 'Passwort ändern'],
      passwordTooShort: ['Use at least 8 characters', 'Verwende mindestens 8 Zeichen'],
      passwordTooLong: ['Use at most 128 characters', 'Verwende höchstens 128 Zeichen'],
      passwordMismatch: ['The passwords differ', 'Die Passwörter stimmen nicht überein'],
      passwordSameAsCurrent: ['This is your current password', 'Das ist dein aktuelles Passwort'],
      passwordChanged: ['Password changed', 'Passwort geändert'],
      passwordChangeFailed: [
        'The password could not be changed.',
        'Das Passwort konnte nicht geändert werden.',
      ],
      sendReset: ['Send reset e-mail', 'E-Mail zum Zurücksetzen senden'],
      resetSent: [
        'We have sent an e-mail to {{address}} to reset your password.',
        'Wir haben eine E-Mail zum Zurücksetzen an {{address}} geschickt.',
      ],
      resetFailed: ['The e-mail could not be sent.', 'Die E-Mail konnte nicht gesendet werden.'],
      account: ['Account', 'Konto'],
      deleteAccount: ['Delete account', 'Konto löschen'],
      deleteQuestion: ['Delete your account?', 'Dein Konto löschen?'],
      deleteHint: [
        'You are signed out at once. Your account and its data are erased for good after 30 days.',
        'Du wirst sofort abgemeldet. Dein Konto und seine Daten werden nach 30 Tagen endgültig gelöscht.',
      ],
      deleteScheduled: [
        'Your account is closed. Final deletion: {{date}}',
        'Dein Konto ist geschlossen. Endgültige Löschung: {{date}}',
      ],
      thirtyDays: ['30 days', '30 Tage'],
      deleteFailed: [
        'The server has not confirmed that your account is closed. Please try again.',
        'Der Server hat nicht bestätigt, dass dein Konto geschlossen ist. Bitte versuche es erneut.',
      ],
      deleteError: [
        'The deletion could not be requested. Please try again.',
        'Die Löschung konnte nicht beantragt werden. Bitte versuche es erneut.',
      ],
    },
  },
  presencePrivacy: {
    Title: ['Online status', 'Online-Status'],
    Help: ['Who sees in the chat that you are online', 'Wer im Chat sieht, dass du online bist'],
    contacts: ['My contacts', 'Meine Kontakte'],
    nobody: ['Nobody', 'Niemand'],
    LoadFailed: [
      'The setting could not be loaded.',
      'Die Einstellung konnte nicht geladen werden.',
    ],
    SaveFailed: [
      'The setting could not be saved.',
      'Die Einstellung konnte nicht gespeichert werden.',
    ],
  },
} satisfies Words;
