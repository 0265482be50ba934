/*
 * Texts for the states of a video, each a pair of English and German in that order. The caller
 * fills in {{codec}} by name, so both languages have to spell it alike.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  common: {
    videoProcessing: ['Video is being processed', 'Video wird verarbeitet'],
    videoLoadFailed: ['Video could not be loaded', 'Video konnte nicht geladen werden'],
    videoUndecodable: [
      'This video’s picture can’t be shown on this computer',
      'Das Bild dieses Videos lässt sich auf diesem Computer nicht anzeigen',
    ],
    videoCodecUnsupported: [
      'This computer can’t play videos in the format {{codec}}',
      'Dieser Computer kann Videos im Format {{codec}} nicht abspielen',
    ],
  },
} satisfies Words;
