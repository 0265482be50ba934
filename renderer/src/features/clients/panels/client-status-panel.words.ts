/*
 * Supplies the status panel's texts as pairs of English and German. The sentences under
 * `clients.status` are fetched by path, while `enums.clientStatus` labels the groups and rows,
 * whose keys the panel builds its layout from.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `daysAgo_one` can say “Yesterday” because English and German use that form for exactly 1; the
 * panel handles 0 before it gets here. `notLately` receives its number of days, but the 30 and 90
 * days in the row labels are fixed text and must be changed by hand if those periods change.
 * Renaming a key under `clientStatus` means renaming it in the panel's `groups` as well.
 */
export const words = {
  clients: {
    overview: {
      engagementTooltip: ['Engagement: {{score}} of 100', 'Engagement: {{score}} von 100'],
    },
    status: {
      noContract: ['None', 'Keiner'],
      notLately: ['Not in {{days}} days', 'In {{days}} Tagen nicht'],
      daysAgo_one: ['Yesterday', 'Gestern'],
      daysAgo_other: ['{{count}} days ago', 'Vor {{count}} Tagen'],
    },
  },
  enums: {
    clientStatus: {
      coaching: ['Coaching', 'Betreuung'],
      contract: ['Contract', 'Vertrag'],
      reliability: ['Reliability', 'Zuverlässigkeit'],
      lastMessage: ['Direct chat with you', 'Direktchat mit dir'],
      lastNote: ['Last note', 'Letzte Notiz'],
      training: ['Training', 'Training'],
      sessions: ['Sessions in 30 days', 'Einheiten in 30 Tagen'],
      adherence: ['Started sessions completed, 90 days', 'Zu Ende trainiert, 90 Tage'],
      volume: ['Volume per session', 'Volumen pro Einheit'],
      lastWorkout: ['Last logged workout', 'Zuletzt eingetragen'],
      goals: ['Goals', 'Ziele'],
      completion: ['Completed', 'Erreicht'],
      activeGoals: ['Active', 'Aktiv'],
      goalsAtRisk: ['Behind schedule', 'Im Rückstand'],
      tracking: ['Tracking', 'Messungen'],
      metrics: ['Metrics', 'Messwerte'],
      entriesPerWeek: ['Readings per week (30 days)', 'Messwerte pro Woche (30 Tage)'],
      lastEntry: ['Last entry by hand', 'Von Hand erfasst'],
    },
  },
} satisfies Words;
