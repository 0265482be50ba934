/*
 * Holds the English and German texts of the dashboard preset panel, from its introduction to the
 * question before a removal.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The panel sets clients.dashboardSettings as its key prefix and uses the short names, so these
 * two levels must match that prefix. Of the first three texts it shows one: needsContract comes
 * before the other two, which depend on whether a preset is configured.
 */
export const words = {
  clients: {
    dashboardSettings: {
      presetIntro: [
        'The cards of this client’s Today tab, in order. The client can’t change a locked card.',
        'Die Karten im Heute-Tab dieses Klienten, der Reihe nach. Eine gesperrte Karte kann der Klient nicht ändern.',
      ],
      notConfigured: [
        'No preset yet: the client sees the app’s default cards, and can’t change those you lock.',
        'Noch keine Vorgabe: Der Klient sieht die Standardkarten der App. Gesperrte Karten kann er nicht ändern.',
      ],
      needsContract: ['A preset needs a contract.', 'Eine Vorgabe braucht einen Vertrag.'],
      savePreset: ['Save preset', 'Vorgabe speichern'],
      presetSaved: ['Preset saved', 'Vorgabe gespeichert'],
      resetPreset: ['Remove preset', 'Vorgabe entfernen'],
      presetRemoved: ['Preset removed', 'Vorgabe entfernt'],
      resetQuestion: ['Remove this client’s preset?', 'Die Vorgabe dieses Klienten entfernen?'],
      takeOverTemplate: ['Use company template', 'Unternehmensvorlage übernehmen'],
    },
  },
} satisfies Words;
