/*
 * Holds the names of the colours in English and German. The keys must match those in MARK_COLORS,
 * since ColorChoice builds its text keys from them.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  colorChoice: {
    none: ['No colour', 'Keine Farbe'],
    indigo: ['Indigo', 'Indigo'],
    violet: ['Violet', 'Violett'],
    pink: ['Pink', 'Pink'],
    red: ['Red', 'Rot'],
    orange: ['Orange', 'Orange'],
    yellow: ['Yellow', 'Gelb'],
    green: ['Green', 'Grün'],
    teal: ['Teal', 'Petrol'],
    cyan: ['Cyan', 'Cyan'],
    blue: ['Blue', 'Blau'],
    slate: ['Slate', 'Schiefer'],
    purple: ['Purple', 'Lila'],
  },
} satisfies Words;
