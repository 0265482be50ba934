/*
 * Holds the English and German texts for the body drawing, the muscle filter and the muscle load.
 * A leaf is a pair with English first and German second, and the nesting spells the dotted key
 * under which a component asks for it, such as workouts.muscleMap.presets.push.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * The suffixes of more_one and more_other are the plural forms i18next picks by count, so they
 * can't be renamed freely: a count of 1 gives "und 1 weiterer", a count of 3 "und 3 weitere".
 */
export const words = {
  workouts: {
    anatomy: { front: ['Front', 'Vorderseite'], back: ['Back', 'Rückseite'] },
    muscleFilter: {
      all: ['All', 'Alle'],
      unknownGroup: ['Unassigned', 'Nicht zugeordnet'],
      unknownGroupHint: [
        'Muscles that belong to no known group',
        'Muskeln, die zu keiner bekannten Partie gehören',
      ],
    },
    muscleMap: {
      clickHint: ['Click muscles to filter', 'Muskeln anklicken, um zu filtern'],
      deepToggle: ['Show deep muscles', 'Tiefe Muskeln anzeigen'],
      selection: ['Selection', 'Auswahl'],
      offMap: ['Not on the map', 'Nicht auf der Karte'],
      deep: ['Deep', 'Tiefe'],
      superficial: ['Surface', 'Oberfläche'],
      mode: {
        chips: ['Chips', 'Chips'],
        map: ['Body', 'Körper'],
        list: ['List', 'Liste'],
      },
      presets: {
        label: ['Presets', 'Schnellwahl'],
        push: ['Push', 'Push'],
        pull: ['Pull', 'Pull'],
        legs: ['Legs', 'Beine'],
        core: ['Core', 'Rumpf'],
        upperBody: ['Upper body', 'Oberkörper'],
      },
    },
    muscleLoad: {
      empty: [
        'No muscles are recorded for these exercises.',
        'Für diese Übungen sind keine Muskeln hinterlegt.',
      ],
      more_one: ['and {{count}} more', 'und {{count}} weiterer'],
      more_other: ['and {{count}} more', 'und {{count}} weitere'],
      role: {
        primary: ['primary', 'primär'],
        secondary: ['secondary', 'sekundär'],
        stabilizer: ['stabilising', 'stabilisierend'],
      },
    },
  },
} satisfies Words;
