/*
 * Holds the status bar's English and German label for a popped-out window.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  shell: { detached: { poppedOut: ['Popped out', 'Eigenes Fenster'] } },
} satisfies Words;
