/*
 * Holds the English and German texts of the trainer's metric tiles, nested along the dotted keys
 * that are passed to `t`: 'clients.trainerMetrics.empty' leads to "No metrics pinned" or "Keine
 * Messwerte angeheftet". The caller has to supply `max` for the hint. `satisfies` checks the shape
 * against `Words` without widening the type of the object.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  health: {
    consent: {
      notShared: ['Not shared', 'Nicht freigegeben'],
      unknown: ['Consent unknown', 'Freigabe unbekannt'],
    },
  },
  clients: {
    progress: {
      form: {
        yes: ['Yes', 'Ja'],
        no: ['No', 'Nein'],
      },
    },
    trainerMetrics: {
      title: ['My metrics', 'Meine Messwerte'],
      configure: ['Choose my metrics', 'Meine Messwerte wählen'],
      hint: [
        'Up to {{max}} metrics, shown to you for every client',
        'Bis zu {{max}} Messwerte, die du bei jedem Klienten siehst',
      ],
      empty: ['No metrics pinned', 'Keine Messwerte angeheftet'],
      add: ['Add a metric', 'Messwert hinzufügen'],
      down: ['Move down', 'Nach unten'],
      failed: ['Could not load', 'Laden fehlgeschlagen'],
      noData: ['No data', 'Keine Daten'],
      unsaved: [
        'Kept on this computer, saved to the server later',
        'Auf diesem Computer behalten, wird später auf dem Server gespeichert',
      ],
    },
  },
} satisfies Words;
