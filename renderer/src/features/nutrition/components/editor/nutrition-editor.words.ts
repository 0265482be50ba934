/*
 * Holds the editor's texts in two languages and makes their type known to the catalogue. Each text
 * is a pair, English first and German second, under nested keys that components join with dots, as
 * in `nutrition.templateEditor.addMeal`. The declaration at the end concerns types alone and adds
 * nothing at run time.
 */
import type { Words } from '@/i18n/catalogue';

/**
 * Names in double braces are filled in by the caller and must be spelled alike in both languages.
 * `MealSummary` asks for `foodCount` without a suffix: a count of 1 takes `foodCount_one`, "1
 * food", and 3 takes `foodCount_other`, "3 foods". The keys under `columns` must match
 * `SNAPSHOT_KEYS`, because `MealSlotEditor` builds them from that list, so a search for the full
 * key finds no use. `satisfies` checks the shape yet keeps the exact keys in the type.
 */
export const words = {
  nutrition: {
    templateEditor: {
      name: ['Name', 'Name'],
      nameToSave: ['Nothing is saved without a name.', 'Ohne Namen wird nichts gespeichert.'],
      missing: [
        'This template or plan no longer exists',
        'Diese Vorlage oder diesen Plan gibt es nicht mehr',
      ],
      notes: ['Notes', 'Notizen'],
      days: ['Days of the plan', 'Tage des Plans'],
      everyDay: ['Every day', 'Jeden Tag'],
      dayNumber: ['Day {{number}}', 'Tag {{number}}'],
      dailyTargets: ['Daily targets', 'Tagesziele'],
      macrosAddUp: ['The macros add up to {{kcal}} kcal.', 'Die Makros ergeben {{kcal}} kcal.'],
      useCalories: ['Use {{kcal}} kcal', '{{kcal}} kcal nehmen'],
      scaleMacros: ['Scale macros', 'Makros anpassen'],
      micronutrients: ['Micronutrients', 'Mikronährstoffe'],
      addMicronutrient: ['Add micronutrient', 'Mikronährstoff hinzufügen'],
      removeMicronutrient: ['Remove micronutrient', 'Mikronährstoff entfernen'],
      micronutrientNamePlaceholder: ['Nutrient', 'Nährstoff'],
      micronutrientAmount: ['Amount', 'Menge'],
      addMeal: ['Add meal', 'Mahlzeit hinzufügen'],
      customMeal: ['Custom meal', 'Eigene Mahlzeit'],
      noMeals: [
        'No meals yet. Add one to give it targets and foods.',
        'Noch keine Mahlzeiten. Füge eine hinzu, um ihr Ziele und Lebensmittel zu geben.',
      ],
      mealAndFoods: ['Meal and foods', 'Mahlzeit und Lebensmittel'],
      columns: {
        calories: ['kcal', 'kcal'],
        protein_g: ['Protein', 'Protein'],
        carbs_g: ['Carbs', 'KH'],
        fat_g: ['Fat', 'Fett'],
        fiber_g: ['Fibre', 'Ballast'],
      },
      mealDetails: ['Show or hide the meal', 'Mahlzeit ein- oder ausklappen'],
      reorderMeal: ['Move meal', 'Mahlzeit verschieben'],
      removeMeal: ['Remove meal', 'Mahlzeit entfernen'],
      mealName: ['Name of the meal', 'Name der Mahlzeit'],
      mealTime: ['Time', 'Uhrzeit'],
      target: ['Target', 'Ziel'],
      sum: ['Sum', 'Summe'],
      addFood: ['Add food', 'Lebensmittel'],
      useAsTarget: ['Use as target', 'Als Ziel'],
      foodCount_one: ['{{count}} food', '{{count}} Lebensmittel'],
      foodCount_other: ['{{count}} foods', '{{count}} Lebensmittel'],
      quantityOf: ['Quantity of {{name}}', 'Menge von {{name}}'],
      servings: ['Servings', 'Portionen'],
      removeFood: ['Remove {{name}}', '{{name}} entfernen'],
    },
  },
  dayTemplates: {
    title: ['Day templates', 'Tagesvorlagen'],
    hint: ['Named targets for other kinds of day', 'Benannte Ziele für besondere Tage'],
    add: ['Add day template', 'Tagesvorlage hinzufügen'],
    delete: ['Delete day template', 'Tagesvorlage löschen'],
    name: ['Name', 'Name'],
    save: ['Save', 'Speichern'],
    cancel: ['Cancel', 'Abbrechen'],
    invalid: [
      'Enter a name and four whole numbers of 0 or more.',
      'Gib einen Namen und vier ganze Zahlen ab 0 ein.',
    ],
  },
} satisfies Words;

/**
 * Merges into the interface of that module, so the path must name the same module as the import
 * above.
 */
declare module '@/i18n/catalogue' {
  interface WordFiles {
    /**
     * The property has to be unique among the files that extend this interface, since TypeScript
     * rejects one name with two types.
     */
    nutritionEditor: typeof words;
  }
}
