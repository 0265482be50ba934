/*
 * English and German texts for the machine picker, each pair with English first.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The picker builds the keys of the failure and empty texts at run time, so searching for their
 * full paths finds no use.
 */
export const words = {
  workouts: {
    equipmentVariant: {
      label: ['Machine', 'Gerät'],
      anyVariant: ['Any machine', 'Beliebiges Gerät'],
      unknownMachine: ['Unknown machine', 'Unbekanntes Gerät'],
      loadingVariants: ['Loading machines …', 'Geräte werden geladen …'],
      loadFailed: ['Machines could not be loaded', 'Geräte konnten nicht geladen werden'],
      noVariantsForEquipment: ['No machines of this type', 'Keine Geräte dieses Typs'],
      noVariantsYet: ['No machines yet', 'Noch keine Geräte'],
      global: ['Catalogue', 'Katalog'],
    },
  },
} satisfies Words;
