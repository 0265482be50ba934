import type { Words } from '@/i18n/catalogue';

export const words = {
  nutrition: {
    replaceDay: {
      plan: ['Plan', 'Plan'],
      ownPlan: ['The day’s own plan', 'Der Plan des Tages'],
      template: ['Day template', 'Tagesvorlage'],
      ownTargets: ['The plan’s own targets', 'Die Ziele des Plans'],
      noTemplates: [
        'Add day templates to a nutrition plan to choose one here.',
        'Erstelle in einem Ernährungsplan Tagesvorlagen, um hier eine zu wählen.',
      ],
    },
  },
} satisfies Words;

declare module '@/i18n/catalogue' {
  interface WordFiles {
    nutritionReplacePicker: typeof words;
  }
}
