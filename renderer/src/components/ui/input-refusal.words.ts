/*
 * Holds the sentences for refused entries, which `refusalOf` picks by key.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Each pair is English, then German. The keys `email`, `url`, `number` and `date` equal input
 * types, since `refusalOf` builds the key from the type. `{{limit}}` must stay in both languages,
 * or the bound goes missing.
 */
export const words = {
  refusal: {
    missing: ['Fill in this field', 'Fülle dieses Feld aus'],
    email: ['Enter a valid e-mail address', 'Gib eine gültige E-Mail-Adresse ein'],
    url: ['Enter a full address, with https://', 'Gib die ganze Adresse ein, mit https://'],
    number: ['Enter a number', 'Gib eine Zahl ein'],
    pasted: [
      'Only one number can be pasted here',
      'Hier lässt sich nur eine einzelne Zahl einfügen',
    ],
    wholeNumber: ['Enter a whole number', 'Gib eine ganze Zahl ein'],
    date: ['Enter a full date', 'Gib ein vollständiges Datum ein'],
    other: ['Check this entry', 'Prüfe diese Eingabe'],
    tooLow: ['At least {{limit}}', 'Mindestens {{limit}}'],
    tooHigh: ['At most {{limit}}', 'Höchstens {{limit}}'],
    tooEarly: ['Not before {{limit}}', 'Nicht vor dem {{limit}}'],
    tooLate: ['Not after {{limit}}', 'Nicht nach dem {{limit}}'],
  },
} satisfies Words;
