import type { Words } from '@/i18n/catalogue';

export const words = {
  editorContext: {
    template: ['Template', 'Vorlage'],
    templateHint: [
      'Changes apply to the template. Plans that were made from it stay as they are.',
      'Änderungen gelten für die Vorlage. Daraus erstellte Pläne bleiben, wie sie sind.',
    ],
    clientPlan: ['Client plan', 'Klientenplan'],
    clientPlanHint: [
      'Changes apply to this client only. The template stays as it is.',
      'Änderungen gelten nur für diesen Klienten. Die Vorlage bleibt, wie sie ist.',
    ],
  },
} satisfies Words;
