/*
 * Labels of the console's sidebar, English before German. Their keys do more than find a text:
 * `admin-nav.ts` derives its group and entry ids from them. Removing a key therefore breaks the
 * compilation wherever that id is used, while a new one still needs an entry in `ADMIN_NAV_GROUPS`
 * to appear.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  admin: {
    sidebar: {
      groups: {
        people: ['People', 'Personen'],
        coaching: ['Coaching', 'Betreuung'],
        business: ['Business', 'Geschäft'],
        company: ['Company', 'Firma'],
        system: ['System', 'System'],
      },
      items: {
        'admin-overview': ['Overview', 'Übersicht'],
        'admin-members': ['Members', 'Mitglieder'],
        'admin-invitations': ['Invitations', 'Einladungen'],
        'admin-client-groups': ['Client groups', 'Klientengruppen'],
        'admin-contracts': ['Contracts', 'Verträge'],
        'contract-templates': ['Contract templates', 'Vertragsvorlagen'],
        'admin-payments': ['Payments', 'Zahlungen'],
        'admin-company': ['Company settings', 'Firmendaten'],
        'admin-privacy': ['Privacy', 'Datenschutz'],
        'admin-audit': ['Audit trail', 'Änderungsprotokoll'],
        'admin-recycle-bin': ['Recycle bin', 'Papierkorb'],
      },
    },
  },
} satisfies Words;
