import type { Words } from '@/i18n/catalogue';

export const words = {
  crashDialog: {
    rendererCrashed: {
      title: ['This window has crashed', 'Dieses Fenster ist abgestürzt'],
      message: [
        'You can reload it or quit the application.',
        'Du kannst es neu laden oder die Anwendung beenden.',
      ],
      reload: ['Reload', 'Neu laden'],
      quit: ['Quit', 'Beenden'],
    },
    unresponsive: {
      title: ['This window is not responding', 'Dieses Fenster reagiert nicht'],
      message: ['Do you want to wait or reload it?', 'Willst du warten oder es neu laden?'],
      wait: ['Wait', 'Warten'],
      reload: ['Reload', 'Neu laden'],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    languageSync: typeof words;
  }
}
