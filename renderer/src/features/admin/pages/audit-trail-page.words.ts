/*
 * Supplies the wording of the change log in English and German, including the names of the three
 * kinds of change. It is data only: the nesting gives each text its dotted path, such as
 * admin.audit.row_old.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair is English first, German second, and both must keep the same placeholder name, here
 * {{key}}. `satisfies` checks the shape but leaves the literal keys in the type. Keys are
 * case-sensitive, so INSERT is found and insert is not.
 */
export const words = {
  admin: {
    audit: {
      subtitle: ['Who changed what, and when', 'Wer wann was geändert hat'],
      changed_by: ['Changed by', 'Geändert von'],
      table_name: ['Kind of record', 'Art des Eintrags'],
      allUsers: ['Everybody', 'Alle Personen'],
      allTables: ['All kinds of record', 'Alle Arten'],
      record: ['Record {{key}}', 'Eintrag {{key}}'],
      field: ['Field', 'Feld'],
      row_old: ['Before', 'Vorher'],
      row_new: ['After', 'Nachher'],
      withheld: ['Hidden: not shared at present', 'Ausgeblendet: derzeit nicht freigegeben'],
      pulling: ['Fetching the newest entries', 'Neueste Einträge werden geladen'],
      pullFailed: [
        'The newest entries could not be fetched.',
        'Die neuesten Einträge konnten nicht geladen werden.',
      ],
      empty: ['No changes yet', 'Noch keine Änderungen'],
      emptyHint: [
        'Changes to people, contracts and the company will appear here.',
        'Hier stehen künftig Änderungen an Personen, Verträgen und am Unternehmen.',
      ],
    },
  },
  enums: {
    auditAction: {
      INSERT: ['Created', 'Erstellt'],
      UPDATE: ['Changed', 'Geändert'],
      DELETE: ['Deleted', 'Gelöscht'],
    },
  },
} satisfies Words;
