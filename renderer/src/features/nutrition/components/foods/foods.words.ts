/*
 * Holds the texts of the food search, the amount form and the portion presets, each as a pair with
 * English first and German second. Components look them up by dotted path, such as
 * `nutrition.foodDb.add`. Some paths are put together at run time, from a filter bucket, a search
 * outcome or a preset's label, so a search for the full path won't find each use of a key before
 * it is renamed.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * `satisfies` checks the shape but keeps the exact keys in the type. Names in double braces are
 * filled in by the caller and must be the same in both languages.
 */
export const words = {
  nutrition: {
    foodFilter: {
      label: ['Filter by verification', 'Nach Prüfung filtern'],
      verified: ['Verified', 'Geprüft'],
      all: ['All', 'Alle'],
      unverified: ['Unverified', 'Ungeprüft'],
    },
    foodDb: {
      title: ['Food database', 'Lebensmittel'],
      search: ['Search by name or barcode', 'Nach Name oder Barcode suchen'],
      prompt: [
        'Type at least two letters, or a barcode.',
        'Gib mindestens zwei Buchstaben oder einen Barcode ein.',
      ],
      searchFailed: ['The food search failed', 'Die Lebensmittelsuche ist fehlgeschlagen'],
      noResults: ['No food matches.', 'Kein Lebensmittel passt.'],
      filteredOut: ['The filter hides every match.', 'Der Filter blendet alle Treffer aus.'],
      results: ['Foods found', 'Gefundene Lebensmittel'],
      per100: ['Per 100 {{unit}}', 'Pro 100 {{unit}}'],
      ownSource: ['Own entry', 'Eigener Eintrag'],
      amount: ['Amount', 'Menge'],
      unit: ['Unit', 'Einheit'],
      amountInvalid: ['Enter an amount above 0.', 'Gib eine Menge über 0 ein.'],
      back: ['Back to search', 'Zurück zur Suche'],
      add: ['Add', 'Hinzufügen'],
      addFood: ['Add food', 'Lebensmittel hinzufügen'],
    },
    portionPreset: {
      teaspoon: ['Teaspoon {{amount}} g', 'Teelöffel {{amount}} g'],
      tablespoon: ['Tablespoon {{amount}} g', 'Esslöffel {{amount}} g'],
      handful: ['Handful {{amount}} g', 'Handvoll {{amount}} g'],
      glass: ['Glass {{amount}} ml', 'Glas {{amount}} ml'],
    },
  },
  enums: { foodSource: { curated: ['Curated', 'Redaktionell'] } },
} satisfies Words;
