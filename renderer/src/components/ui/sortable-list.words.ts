/*
 * Texts for the sortable list, each as an English and German pair. Names in double braces are
 * filled in at the time of translation, so both languages must use the same ones.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  sorting: {
    handle: ['movable', 'verschiebbar'],
    help: [
      'Press Space to pick it up, move it with the arrow keys, and press Space to drop it or Escape to cancel.',
      'Leertaste zum Aufnehmen, Pfeiltasten zum Verschieben, Leertaste zum Ablegen, Escape zum Abbrechen.',
    ],
    lifted: ['Picked up', 'Aufgenommen'],
    position: ['Position {{position}} of {{count}}', 'Position {{position}} von {{count}}'],
    dropped: ['Dropped: {{place}}', 'Abgelegt: {{place}}'],
    cancelled: ['Back in its place', 'Wieder an der alten Stelle'],
  },
} satisfies Words;
