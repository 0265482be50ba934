/*
 * Holds the texts of the sign-in page, each as a pair with English first and German second. The
 * page takes its labels from here, and `useSignIn` takes its messages, both by keys such as
 * `auth.email`. `satisfies` checks the shape against `Words` yet keeps the exact keys in the type
 * of `words`.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  auth: {
    email: ['E-mail', 'E-Mail'],
    password: ['Password', 'Passwort'],
    signIn: ['Sign in', 'Anmelden'],
    forgotPassword: ['Forgot password?', 'Passwort vergessen?'],
    resetEmailAgain: ['Send the e-mail again', 'E-Mail erneut senden'],
    enterEmailFirst: ['Enter your e-mail address first', 'Gib zuerst deine E-Mail-Adresse ein'],
    emailInvalid: ['This is not a valid e-mail address', 'Das ist keine gültige E-Mail-Adresse'],
    passwordRequired: ['Enter your password', 'Gib dein Passwort ein'],
    loginFailed: [
      'Sign-in failed. Check your e-mail address and password.',
      'Anmeldung fehlgeschlagen. Prüfe E-Mail-Adresse und Passwort.',
    ],
    resetEmailSent: [
      'We have sent you an e-mail to reset your password.',
      'Wir haben dir eine E-Mail zum Zurücksetzen deines Passworts gesendet.',
    ],
    resetEmailFailed: [
      'The e-mail could not be sent. Please try again.',
      'Die E-Mail konnte nicht gesendet werden. Bitte versuche es erneut.',
    ],
  },
} satisfies Words;
