/*
 * Labels for the states of a contract, English before German, keyed by the state.
 */
import type { Words } from '../catalogue';

export const contracts = {
  status: {
    active: ['Active', 'Aktiv'],
    pending: ['Pending', 'In Vorbereitung'],
    inactive: ['Inactive', 'Inaktiv'],
    terminated: ['Terminated', 'Gekündigt'],
    archived: ['Archived', 'Archiviert'],
  },
} satisfies Words;
