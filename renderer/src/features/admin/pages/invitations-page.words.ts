/*
 * Holds the English and German wording for inviting people by e-mail: the list with its search and
 * states, the form with its hints, and the question asked before an invitation is revoked. Each
 * text is a pair, English first and German second, and its place in the nesting gives its key,
 * such as admin.invitations.create. A placeholder such as {{email}} is filled in at translation
 * time, so it has to be spelt alike in both languages.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The satisfies clause checks the tree against Words without widening it, so the exact keys stay
 * in the type. The clients branch stands beside admin because its key starts at the root:
 * clients.onboarding.openClient.
 */
export const words = {
  admin: {
    invitations: {
      subtitle: ['Who is still waiting, and until when', 'Wer noch wartet und bis wann'],
      search: ['Search address', 'Adresse suchen'],
      open: ['Open', 'Offen'],
      status: {
        pending: ['Pending', 'Ausstehend'],
        sent: ['Sent', 'Gesendet'],
        accepted: ['Accepted', 'Angenommen'],
        revoked: ['Revoked', 'Zurückgezogen'],
        expired: ['Expired', 'Abgelaufen'],
      },
      email: ['E-mail address', 'E-Mail-Adresse'],
      created_at: ['Invited', 'Eingeladen'],
      expires_at: ['Expires', 'Gültig bis'],
      code: ['Code', 'Code'],
      empty: ['No invitations yet', 'Noch keine Einladungen'],
      emptyHint: ['Invite a client or a colleague.', 'Lade einen Klienten oder Kollegen ein.'],
      invite: ['Invite somebody', 'Person einladen'],
      emailHint: [
        'The person joins with this address.',
        'Mit dieser Adresse tritt die Person bei.',
      ],
      isInvited: ['This address is invited already.', 'Diese Adresse ist schon eingeladen.'],
      hasAccount: [
        'An account with this address exists already: the invitation belongs to it.',
        'Mit dieser Adresse gibt es schon ein Konto: Die Einladung gilt für dieses.',
      ],
      message: ['Message (optional)', 'Nachricht (optional)'],
      create: ['Create invitation', 'Einladung erstellen'],
      created: ['{{email}} is invited', '{{email}} ist eingeladen'],
      revoke: ['Revoke', 'Zurückziehen'],
      revokeTitle: ['Revoke this invitation?', 'Einladung zurückziehen?'],
      revokeMessage: [
        '{{email}} can then no longer join with its code.',
        '{{email}} kann dann nicht mehr mit diesem Code beitreten.',
      ],
    },
  },
  clients: { onboarding: { openClient: ['Open client', 'Klient öffnen'] } },
} satisfies Words;
