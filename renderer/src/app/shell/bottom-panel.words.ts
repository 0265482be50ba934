/*
 * Texts of the synchronisation panel, English before German. The keys complete, pendingStatus,
 * inProgress and idle are put together at runtime in the panel, so a search for the full path does
 * not find their use.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Only mutationsWaiting needs plural forms; pending reads the same for one change and for several.
 */
export const words = {
  shell: {
    bottomPanel: {
      output: ['Output', 'Ausgabe'],
      pending: ['{{count}} pending', '{{count}} ausstehend'],
      connectionLabel: ['Connection', 'Verbindung'],
      initialSyncLabel: ['First synchronisation', 'Erste Synchronisierung'],
      complete: ['Complete', 'Abgeschlossen'],
      pendingStatus: ['Pending', 'Ausstehend'],
      pendingMutationsLabel: ['Pending changes', 'Ausstehende Änderungen'],
      syncStatusLabel: ['Synchronisation', 'Synchronisierung'],
      inProgress: ['In progress', 'Läuft'],
      idle: ['Idle', 'Bereit'],
      mutationsWaiting_one: [
        '{{count}} change is waiting to be sent',
        '{{count}} Änderung wartet auf das Senden',
      ],
      mutationsWaiting_other: [
        '{{count}} changes are waiting to be sent',
        '{{count}} Änderungen warten auf das Senden',
      ],
    },
  },
} satisfies Words;
