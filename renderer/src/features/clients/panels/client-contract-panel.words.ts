/*
 * Holds the texts of the contract panel, each as an English and German pair.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The panel asks for contractCount and i18next chooses the form: 1 takes contractCount_one, while
 * 0 and 2 take contractCount_other.
 */
export const words = {
  clients: {
    contract: {
      contractCount_one: ['{{count}} contract', '{{count}} Vertrag'],
      contractCount_other: ['{{count}} contracts', '{{count}} Verträge'],
      manageInAdmin: ['Manage contracts', 'Verträge verwalten'],
      openInAdmin: ['Open contract', 'Vertrag öffnen'],
      emptyTitle: ['No contract', 'Kein Vertrag'],
      emptyAdminHint: [
        'Contracts are created under “$t(desktopNav.compact.company)”.',
        'Verträge werden unter „$t(desktopNav.compact.company)“ erstellt.',
      ],
      noTrainer: ['No trainer assigned', 'Kein Trainer zugewiesen'],
    },
  },
} satisfies Words;
