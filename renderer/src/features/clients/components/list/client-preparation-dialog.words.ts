/*
 * Holds the English and German wording for preparing a client before that client has signed in.
 * Each entry is a pair with English first and German second, and `satisfies Words` checks that
 * shape while the literal keys stay known to the compiler. The result texts cover three outcomes:
 * an account was created, one existed already, or the address belongs to someone else.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * $t(...) nests another entry, so `intro` ends with the sentence from `whoInvites`, which in turn
 * takes menu labels from keys outside this object. Renaming such a key breaks the sentences that
 * nest it. The names in {{name}} and {{owner}} must be spelled alike in both languages, because
 * values are filled in by name.
 */
export const words = {
  clients: {
    preparation: {
      title: ['Prepare a client', 'Klienten vorbereiten'],
      intro: [
        'Start planning before the client signs in. No invitation is sent. $t(clients.preparation.whoInvites)',
        'Beginne mit der Planung, bevor sich der Klient anmeldet. Es wird keine Einladung verschickt. $t(clients.preparation.whoInvites)',
      ],
      whoInvites: [
        'Owners and managers invite to the app under “$t(desktopNav.compact.company)”, “$t(admin.sidebar.items.admin-invitations)”.',
        'In die App laden Inhaber und Manager ein, unter „$t(desktopNav.compact.company)“, „$t(admin.sidebar.items.admin-invitations)“.',
      ],
      contractTitle: ['Contract title', 'Vertragstitel'],
      submit: ['Prepare', 'Vorbereiten'],
      created: [
        '{{name}} now has an account and a pending contract.',
        '{{name}} hat jetzt ein Konto und einen Vertrag in Vorbereitung.',
      ],
      linked: [
        '{{name}} already had an account and has a contract.',
        '{{name}} hatte schon ein Konto und hat einen Vertrag.',
      ],
      belongsTo: [
        'This address belongs to {{owner}}. {{name}} was not created and needs an address of their own.',
        'Diese Adresse gehört {{owner}}. {{name}} wurde nicht angelegt und braucht eine eigene Adresse.',
      ],
      otherAddress: ['Enter another address', 'Andere Adresse eingeben'],
      ready: ['The workspace is ready.', 'Der Arbeitsbereich ist bereit.'],
      waiting: [
        'The client appears in your list in a few seconds.',
        'Der Klient erscheint in wenigen Sekunden in deiner Liste.',
      ],
      refresh: ['Check again', 'Erneut prüfen'],
      open: ['Open workspace', 'Arbeitsbereich öffnen'],
    },
  },
} satisfies Words;
