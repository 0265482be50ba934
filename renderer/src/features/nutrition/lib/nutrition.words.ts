/*
 * Holds the English and German texts for nutrition templates: nutrient names, search, the template
 * list and the form for a new template. Each entry is a pair with English first, and the nesting
 * forms the key, so `nutrition.list.title` is the heading of the list. `NUTRIENTS` refers to the
 * nutrient names by such keys, which means that renaming one here breaks its label there.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Both texts of a pair need the same placeholders: `{{max}}` is filled in by the caller, and
 * `$t(common.recycled)` inserts another entry of the catalogue. Some German nutrient names are
 * abbreviated, such as `Kohlenh.`.
 */
export const words = {
  nutrition: {
    category: ['Category', 'Kategorie'],
    meals: ['Meals', 'Mahlzeiten'],
    calories: ['Calories', 'Kalorien'],
    protein: ['Protein', 'Protein'],
    carbs: ['Carbs', 'Kohlenh.'],
    fat: ['Fat', 'Fett'],
    fiber: ['Fibre', 'Ballastst.'],
    sugar: ['Sugar', 'Zucker'],
    water: ['Water', 'Wasser'],
    salt: ['Salt', 'Salz'],
    searchTemplates: ['Search templates', 'Vorlagen suchen'],
    noMatchTitle: ['No template matches', 'Keine Vorlage passt'],
    noMatchDesc: ['Try another search.', 'Versuche eine andere Suche.'],
    sidebar: { allTemplates: ['All templates', 'Alle Vorlagen'] },
    list: {
      title: ['Nutrition templates', 'Ernährungsvorlagen'],
      new: ['New template', 'Neue Vorlage'],
      emptyTitle: ['No templates here yet', 'Hier gibt es noch keine Vorlagen'],
      emptyDesc: [
        'A template holds targets and meals that you can assign to any client.',
        'Eine Vorlage enthält Ziele und Mahlzeiten, die du jedem Klienten zuweisen kannst.',
      ],
      deleteTooltip: ['Delete template', 'Vorlage löschen'],
      deleteMessage: [
        '$t(common.recycled) Plans made from it stay.',
        '$t(common.recycled) Daraus erstellte Pläne bleiben erhalten.',
      ],
    },
    templateList: {
      allCategories: ['All categories', 'Alle Kategorien'],
      newTemplateTitle: ['New nutrition template', 'Neue Ernährungsvorlage'],
      templateName: ['Template name', 'Name der Vorlage'],
      namePlaceholder: ['For example: Moderate deficit', 'Zum Beispiel: Moderates Defizit'],
      nameInvalid: [
        'Enter a name of at most {{max}} characters.',
        'Gib einen Namen mit höchstens {{max}} Zeichen ein.',
      ],
      descriptionOptional: ['Description (optional)', 'Beschreibung (optional)'],
      descriptionPlaceholder: ['Whom the template is for', 'Für wen die Vorlage gedacht ist'],
    },
  },
} satisfies Words;
