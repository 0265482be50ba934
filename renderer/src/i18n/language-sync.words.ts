/*
 * Supplies the texts of the dialogs for a crashed and for a hanging window. `language-sync.ts`
 * reads both groups as whole objects and passes their members on by name, so a key renamed here
 * has to be renamed there as well.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  crashDialog: {
    rendererCrashed: {
      title: ['This window has crashed', 'Dieses Fenster ist abgestürzt'],
      message: [
        'The window has crashed. You can reload it or quit the application.',
        'Das Fenster ist abgestürzt. Du kannst es neu laden oder die Anwendung beenden.',
      ],
      reload: ['Reload', 'Neu laden'],
      quit: ['Quit', 'Beenden'],
    },
    unresponsive: {
      title: ['This window is not responding', 'Dieses Fenster reagiert nicht'],
      message: [
        'The window is not responding. Do you want to wait or reload it?',
        'Das Fenster reagiert nicht. Willst du warten oder es neu laden?',
      ],
      wait: ['Wait', 'Warten'],
      reload: ['Reload', 'Neu laden'],
    },
  },
} satisfies Words;
