/*
 * Holds the wording of the adherence cards as pairs, English first and German second, nested by
 * the key path under which the component asks for them.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The `bucket` keys are the codes found in the payload's rows, so renaming one here breaks its
 * lookup. `gaugeDetail` is requested without its suffix: a `count` of 1 takes `_one`, 9 takes
 * `_other`.
 */
export const words = {
  clients: {
    insightsPack: {
      adherence: {
        title: ['Doses by time of day', 'Einnahmen nach Tageszeit'],
        hint: ['against the supplement schedule', 'gemessen am Supplementplan'],
        takenGauge: ['Taken', 'Genommen'],
        gaugeDetail_one: ['{{taken}} of {{count}} dose', '{{taken}} von {{count}} Einnahme'],
        gaugeDetail_other: ['{{taken}} of {{count}} doses', '{{taken}} von {{count}} Einnahmen'],
        noSchedule: ['No doses were scheduled', 'Keine Einnahmen geplant'],
        bucket: {
          morning: ['Morning', 'Morgens'],
          midday: ['Midday', 'Mittags'],
          afternoon: ['Afternoon', 'Nachmittags'],
          evening: ['Evening', 'Abends'],
          night: ['Night', 'Nachts'],
          unscheduled: ['No set time', 'Ohne Uhrzeit'],
        },
        scheduled: ['Planned', 'Geplant'],
        taken: ['Taken', 'Genommen'],
        missed: ['Missed', 'Verpasst'],
        missRate: ['Miss rate', 'Ausfall'],
        itemsTitle: ['Doses by supplement', 'Einnahmen nach Supplement'],
        supplement: ['Supplement', 'Supplement'],
      },
    },
  },
} satisfies Words;
