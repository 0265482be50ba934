/*
 * English and German texts of the offline notice, English first in each pair, read by the guard
 * under the path `analytics.offlineGuard`.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  analytics: {
    offlineGuard: {
      serverRequired: ['Server connection required', 'Serververbindung erforderlich'],
      serverRequiredDesc: [
        'These analyses are computed on the server. They come back with the connection.',
        'Diese Analysen werden auf dem Server berechnet und sind mit der Verbindung wieder da.',
      ],
      retryConnection: ['Retry connection', 'Erneut verbinden'],
    },
  },
} satisfies Words;
