/*
 * Holds the English and German texts of the custom field editor, as pairs in that order.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `refreshFailed` serves twice: as the notice above the fields and as the error of a save refused
 * meanwhile. `loadFailed` is for the case where there is nothing to show yet.
 */
export const words = {
  customFields: {
    title: ['Custom fields', 'Eigene Felder'],
    emptyTitle: ['No custom fields', 'Keine eigenen Felder'],
    emptyClient: [
      'Owners and managers define fields for clients in the settings, under custom fields.',
      'Inhaber und Manager legen Felder für Klienten in den Optionen unter „Eigene Felder“ an.',
    ],
    emptyContract: [
      'Owners and managers define fields for contracts in the settings, under custom fields.',
      'Inhaber und Manager legen Felder für Verträge in den Optionen unter „Eigene Felder“ an.',
    ],
    loadFailed: [
      'The custom fields could not be loaded.',
      'Die eigenen Felder konnten nicht geladen werden.',
    ],
    refreshFailed: [
      'The fields could not be refreshed. Your input stays, but is not saved until they are.',
      'Die Felder konnten nicht aktualisiert werden. Deine Eingabe bleibt, wird bis dahin aber nicht gespeichert.',
    ],
  },
} satisfies Words;
