/*
 * Holds the picker's texts as pairs, English first and German second.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The nesting gives the key paths used by t, such as nutrition.replaceDay.plan, so renaming a key
 * means changing the picker too. The satisfies clause checks the shape without widening the type.
 */
export const words = {
  nutrition: {
    replaceDay: {
      plan: ['Plan', 'Plan'],
      ownPlan: ['The day’s own plan', 'Der Plan des Tages'],
      outOfPeriod: [
        'This plan doesn’t run on that day, so the day keeps its own.',
        'Dieser Plan läuft an dem Tag nicht, daher behält der Tag seinen eigenen.',
      ],
      template: ['Day template', 'Tagesvorlage'],
      ownTargets: ['The plan’s own targets', 'Die Ziele des Plans'],
      noTemplates: [
        'Add day templates to a nutrition plan to choose one here.',
        'Erstelle in einem Ernährungsplan Tagesvorlagen, um hier eine zu wählen.',
      ],
    },
  },
} satisfies Words;
