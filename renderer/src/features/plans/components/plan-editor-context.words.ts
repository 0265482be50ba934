/*
 * English and German texts for the editor header, in that order within each pair. They tell
 * whether a change reaches the template or one client's plan.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  editorContext: {
    template: ['Template', 'Vorlage'],
    templateHint: [
      'Clients keep their plans as they are: changes here apply to the template only.',
      'Klienten behalten ihre Pläne, wie sie sind: Änderungen hier gelten nur für die Vorlage.',
    ],
    clientPlan: ['Client plan', 'Klientenplan'],
    clientPlanHint: [
      'Changes apply to this client only. The template stays as it is.',
      'Änderungen gelten nur für diesen Klienten. Die Vorlage bleibt, wie sie ist.',
    ],
  },
} satisfies Words;
