/*
 * Holds the overview page's texts as pairs, English first and German second, nested along the key
 * paths given to `t`. The four tile names must stay equal to the names of the page's counts, from
 * which it builds the keys, and both languages need the `{{days}}` placeholder the page fills.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  admin: {
    overview: {
      subtitle: [
        'What needs your attention in the company',
        'Was im Unternehmen deine Aufmerksamkeit braucht',
      ],
      openInvitations: {
        label: ['Open invitations', 'Offene Einladungen'],
        hint: ['Invited, but not yet joined', 'Eingeladen, aber noch nicht beigetreten'],
      },
      expiringContracts: {
        label: ['Contracts ending soon', 'Bald endende Verträge'],
        hint: [
          'Active, with an end date within {{days}} days',
          'Aktiv, mit Enddatum in höchstens {{days}} Tagen',
        ],
      },
      clientsWithoutTrainer: {
        label: ['Clients without a trainer', 'Klienten ohne Trainer'],
        hint: ['Nobody coaches them', 'Niemand betreut sie'],
      },
      trainersWithoutClients: {
        label: ['Trainers without clients', 'Trainer ohne Klienten'],
        hint: ['Free to take somebody on', 'Frei für neue Klienten'],
      },
    },
  },
} satisfies Words;
