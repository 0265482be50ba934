import type { Words } from '@/i18n/catalogue';

export const words = {
  shell: { detached: { poppedOut: ['Popped out', 'Eigenes Fenster'] } },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    detachedShell: typeof words;
  }
}
