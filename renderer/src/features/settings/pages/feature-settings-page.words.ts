/*
 * Texts of the cycle tracking setting, each an English and a German one in that order. The page
 * picks between the two under inherit by the default's state, so their keys must stay the values
 * that onOff returns.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  featureSettings: {
    title: ['Features', 'Funktionen'],
    subtitle: [
      'These switches apply to the whole company.',
      'Diese Schalter gelten für das ganze Unternehmen.',
    ],
    ownerOnly: [
      'Only the owner can change these switches.',
      'Nur der Inhaber kann diese Schalter ändern.',
    ],
    health: ['Health', 'Gesundheit'],
    cycleTracking: ['Cycle tracking', 'Zyklustracking'],
    cycleTrackingHint: [
      'Shows the cycle panel in the clients’ workspaces.',
      'Zeigt den Bereich Zyklus bei den Klienten.',
    ],
    inherit: { on: ['Default (on)', 'Standard (an)'], off: ['Default (off)', 'Standard (aus)'] },
    on: ['On', 'An'],
    off: ['Off', 'Aus'],
  },
} satisfies Words;
