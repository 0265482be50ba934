/*
 * Holds the English and German texts for the dashboard card settings, including the names of the
 * cards. They are nested as in the keys, so `clients.dashboardSettings.locked` leads to the text
 * of that switch.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * i18next fills in the names in double braces, so they must be the same in both languages. The
 * endings `_one` and `_other` are its plural forms: the code asks for the key without an ending
 * and passes a count.
 */
export const words = {
  clients: {
    dashboardSettings: {
      cards: {
        night: ['Last night', 'Letzte Nacht'],
        pillarRow: ['Pillars', 'Säulen'],
        habits: ['Habits', 'Gewohnheiten'],
        calorieCompact: ['Calories', 'Kalorien'],
        workout: ['Workout', 'Training'],
        supplements: ['Supplements', 'Supplemente'],
        checkIn: ['Check-in', 'Check-in'],
        goals: ['Goals', 'Ziele'],
        weight: ['Weight', 'Gewicht'],
        weeklyRecap: ['Weekly recap', 'Wochenrückblick'],
      },
      alwaysFirst: ['Always first', 'Immer zuerst'],
      dragToReorder: ['Drag to reorder', 'Zum Sortieren ziehen'],
      dragHandle: ['Move {{label}}', '{{label}} verschieben'],
      visible: ['Visible', 'Sichtbar'],
      locked: ['Locked', 'Gesperrt'],
      toggleVisible: ['Show {{label}}', '{{label}} anzeigen'],
      toggleLocked: ['Lock {{label}}', '{{label}} sperren'],
      storeTemplate: ['Save template', 'Vorlage speichern'],
      templateSaved: ['Template saved', 'Vorlage gespeichert'],
      applyToAll: ['Apply to all clients', 'Auf alle Klienten anwenden'],
      appliedToAll_one: ['Applied to {{count}} client', 'Auf {{count}} Klienten angewendet'],
      appliedToAll_other: ['Applied to {{count}} clients', 'Auf {{count}} Klienten angewendet'],
    },
  },
} satisfies Words;
