/*
 * Labels of the three tabs, keyed by mode, English before German.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  assignmentDialog: {
    template: ['Template', 'Vorlage'],
    create: ['New', 'Neu'],
    copy: ['Copy', 'Kopie'],
  },
} satisfies Words;
