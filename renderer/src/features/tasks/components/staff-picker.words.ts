/*
 * Holds the picker's texts and the role names as English and German pairs; satisfies checks their
 * shape but keeps the exact keys.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  tasks: {
    staffPicker: {
      search: ['Search the team', 'Team durchsuchen'],
      left: ['No longer in the team', 'Nicht mehr im Team'],
      noMatches: ['Nobody matches.', 'Niemand passt zur Suche.'],
    },
    roles: {
      owner: ['Owner', 'Inhaber'],
      admin: ['Admin', 'Admin'],
      manager: ['Manager', 'Manager'],
      trainer: ['Trainer', 'Trainer'],
    },
  },
} satisfies Words;
