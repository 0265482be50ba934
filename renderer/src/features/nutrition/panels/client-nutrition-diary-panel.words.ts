/*
 * Holds the English and German texts of the nutrition diary, plus the label for entries logged by
 * hand.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * English comes first in each pair. "entryCount" is looked up without its ending, and i18next adds
 * _one or _other by the count. The source label sits under "enums", apart from the diary's own
 * texts.
 */
export const words = {
  nutrition: {
    diary: {
      today: ['Today', 'Heute'],
      previousWeek: ['Previous week', 'Vorherige Woche'],
      nextWeek: ['Next week', 'Nächste Woche'],
      cal: ['Energy', 'Energie'],
      entryCount_one: ['{{count}} entry', '{{count}} Eintrag'],
      entryCount_other: ['{{count}} entries', '{{count}} Einträge'],
      noEntries: ['No entries', 'Leer'],
      empty: ['Nothing logged on this day', 'An diesem Tag wurde nichts eingetragen'],
      emptyHelp: [
        'What the client logs in their app appears here.',
        'Was der Klient in seiner App einträgt, erscheint hier.',
      ],
      planMeal: ['Plan meal', 'Mahlzeit aus dem Plan'],
      unknownFood: ['Unnamed food', 'Unbenanntes Lebensmittel'],
      favorite: ['Favourite', 'Favorit'],
      logFood: ['Log food', 'Lebensmittel eintragen'],
      logInto: ['Log into', 'Eintragen bei'],
      logged: ['{{name}} logged', '{{name}} eingetragen'],
    },
  },
  enums: { diarySource: { manual: ['Manual', 'Manuell'] } },
} satisfies Words;
