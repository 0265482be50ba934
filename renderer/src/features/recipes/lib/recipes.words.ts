/*
 * Holds the English and German texts of the recipe screens, each as a pair with English first. The
 * keys nest under nutrition.recipes, so a component asks for t('nutrition.recipes.title').
 * `satisfies` checks the object against Words but leaves it its own type, and the module
 * augmentation at the end hands that type to the catalogue's WordFiles interface. Texts with a
 * number in them come as _one and _other keys, or carry a placeholder that the caller fills in.
 */
import type { Words } from '@/i18n/catalogue';

export const words = {
  nutrition: {
    recipes: {
      title: ['Recipes', 'Rezepte'],
      new: ['New recipe', 'Neues Rezept'],
      search: ['Search recipes', 'Rezepte suchen'],
      company: ['Company recipes', 'Rezepte des Unternehmens'],
      client: ['Clients’ own recipes', 'Eigene Rezepte der Klienten'],
      noCompany: ['No recipes yet', 'Noch keine Rezepte'],
      noClient: ['No client keeps a recipe yet', 'Noch kein Klient hat ein eigenes Rezept'],
      noCompanyHint: [
        'Write a recipe once and publish it for all clients.',
        'Schreibe ein Rezept einmal und veröffentliche es für alle Klienten.',
      ],
      noClientHint: [
        'Recipes that clients save in their app appear here.',
        'Hier erscheinen Rezepte, die Klienten in ihrer App speichern.',
      ],
      published: ['Published', 'Veröffentlicht'],
      draft: ['Draft', 'Entwurf'],
      readOnly: ['Read-only', 'Nur lesbar'],
      favorite: ['Favourite', 'Favorit'],
      merged: ['Translated', 'Übersetzt'],
      mergedHint: [
        'Shown in your language where a translation exists',
        'In deiner Sprache, soweit eine Übersetzung vorliegt',
      ],
      ingredientCount_one: ['{{count}} ingredient', '{{count}} Zutat'],
      ingredientCount_other: ['{{count}} ingredients', '{{count}} Zutaten'],
      stepCount_one: ['{{count}} step', '{{count}} Schritt'],
      stepCount_other: ['{{count}} steps', '{{count}} Schritte'],
      timesCooked: ['cooked {{count}}×', '{{count}}× gekocht'],
      category: {
        breakfast: ['Breakfast', 'Frühstück'],
        lunch: ['Lunch', 'Mittagessen'],
        dinner: ['Dinner', 'Abendessen'],
        snack: ['Snack', 'Snack'],
        dessert: ['Dessert', 'Dessert'],
        drink: ['Drink', 'Getränk'],
        other: ['Other', 'Sonstiges'],
      },
      difficulty: {
        easy: ['Easy', 'Einfach'],
        medium: ['Medium', 'Mittel'],
        hard: ['Demanding', 'Anspruchsvoll'],
      },
      difficultyLabel: ['Difficulty', 'Schwierigkeit'],
      noDifficulty: ['Not stated', 'Keine Angabe'],
      name: ['Name', 'Name'],
      description: ['Description', 'Beschreibung'],
      servings: ['Servings', 'Portionen'],
      tags: ['Tags', 'Schlagwörter'],
      tagsPlaceholder: ['Separated by commas', 'Durch Kommas getrennt'],
      ingredients: ['Ingredients', 'Zutaten'],
      ingredient: {
        name: ['Ingredient', 'Zutat'],
        unit: ['Unit', 'Einheit'],
        notes: ['Note', 'Hinweis'],
      },
      addIngredient: ['Add ingredient', 'Zutat hinzufügen'],
      addFromCatalogue: ['Add from the food database', 'Aus den Lebensmitteln hinzufügen'],
      steps: ['Steps', 'Schritte'],
      step: ['Step {{number}}', 'Schritt {{number}}'],
      addStep: ['Add step', 'Schritt hinzufügen'],
      duration: ['Duration', 'Dauer'],
      images: ['Pictures', 'Bilder'],
      addImage: ['Choose a picture', 'Bild wählen'],
      removeImage: ['Remove picture', 'Bild entfernen'],
      moveUp: ['Move up', 'Nach oben'],
      moveDown: ['Move down', 'Nach unten'],
      perServing: ['Per serving', 'Pro Portion'],
      derivedFrom: [
        'From {{backed}} of {{lines}} ingredients, divided by {{servings}}.',
        'Aus {{backed}} von {{lines}} Zutaten, geteilt durch {{servings}}.',
      ],
      noNutritionYet: [
        'Follows from the ingredients once there are some.',
        'Ergibt sich aus den Zutaten, sobald es welche gibt.',
      ],
      incompleteNutrition: [
        '{{backed}} of {{lines}} ingredients have nutrition values. Enter below what they don’t state.',
        '{{backed}} von {{lines}} Zutaten haben Nährwerte. Trage unten ein, was sie nicht angeben.',
      ],
      uncounted_one: [
        'Replace the other one with a food from the database to count it.',
        'Ersetze die andere durch ein Lebensmittel aus der Datenbank, damit sie zählt.',
      ],
      uncounted_other: [
        'Replace the other {{count}} with foods from the database to count them.',
        'Ersetze die anderen {{count}} durch Lebensmittel aus der Datenbank, damit sie zählen.',
      ],
      kcal: ['Calories', 'Kalorien'],
      protein: ['Protein', 'Protein'],
      carbs: ['Carbs', 'Kohlenhydrate'],
      fat: ['Fat', 'Fett'],
      fiber: ['Fibre', 'Ballaststoffe'],
      fromIngredients: ['From ingredients', 'Aus den Zutaten'],
      enterManually: ['Enter by hand', 'Selbst eintragen'],
      notNegative: ['Enter 0 or more', 'Gib 0 oder mehr ein'],
      saved: ['Recipe saved', 'Rezept gespeichert'],
      publish: ['Publish', 'Veröffentlichen'],
      unpublish: ['Unpublish', 'Zurückziehen'],
      publishHint: [
        'Every client of the company sees a published recipe',
        'Ein veröffentlichtes Rezept sehen alle Klienten des Unternehmens',
      ],
      publishedToast: [
        'All clients can now see the recipe',
        'Alle Klienten sehen das Rezept jetzt',
      ],
      publishedSavedToast: [
        'Clients see the version saved last. Save to show them your changes.',
        'Klienten sehen den zuletzt gespeicherten Stand. Speichere, um ihnen deine Änderungen zu zeigen.',
      ],
      unpublishedToast: ['The recipe is a draft again', 'Das Rezept ist wieder ein Entwurf'],
      delete: ['Delete recipe', 'Rezept löschen'],
      deleteMessage: [
        'The recipe will be deleted. Copies that clients were given stay.',
        'Das Rezept wird gelöscht. An Klienten übergebene Kopien bleiben erhalten.',
      ],
      reload: ['Reload recipe', 'Rezept neu laden'],
      reloadMessage: [
        'Your unsaved changes will be lost.',
        'Deine ungespeicherten Änderungen gehen verloren.',
      ],
      giveToClient: ['Give to a client', 'An Klienten geben'],
      giveToClientTitle: ['Give the recipe to a client', 'Rezept an einen Klienten geben'],
      giveToClientDesc: [
        'The client gets their own copy of “{{name}}”. Later changes don’t reach it.',
        'Der Klient erhält eine eigene Kopie von „{{name}}“. Spätere Änderungen erreichen sie nicht.',
      ],
      handOver: ['Give', 'Kopie geben'],
      handedOver: ['Recipe handed over', 'Rezept übergeben'],
      noContract: ['This client has no contract.', 'Dieser Klient hat keinen Vertrag.'],
      nameRequired: ['Enter a name for the recipe.', 'Gib dem Rezept einen Namen.'],
      nameTaken: [
        'Another recipe already has this name.',
        'Ein anderes Rezept hat bereits diesen Namen.',
      ],
      invalidNutrition: [
        'Nutrients must be numbers of 0 or more.',
        'Nährwerte müssen Zahlen ab 0 sein.',
      ],
      sourceChanged: [
        'This recipe was changed elsewhere. Reload it before you save.',
        'Dieses Rezept wurde anderswo geändert. Lade es neu, bevor du speicherst.',
      ],
      imageUploadPending: [
        'Wait until the picture is uploaded.',
        'Warte, bis das Bild hochgeladen ist.',
      ],
      actionPending: [
        'The recipe is busy. Save again in a moment.',
        'Das Rezept wird gerade bearbeitet. Speichere gleich noch einmal.',
      ],
      notFound: ['This recipe no longer exists.', 'Dieses Rezept gibt es nicht mehr.'],
      loadFailedTitle: [
        'The recipes could not be loaded',
        'Die Rezepte konnten nicht geladen werden',
      ],
    },
  },
} satisfies Words;

/**
 * Adds to the types of the catalogue module and leaves nothing behind at run time. TypeScript
 * reads the block as an augmentation because this file is itself a module, through its import and
 * export; without those it would declare a module of that name instead of extending the existing
 * one. The path has to lead to the same module as the import at the top.
 */
declare module '@/i18n/catalogue' {
  // Interfaces of one name merge, so this adds a member to WordFiles and keeps those that are
  // declared elsewhere. A type alias could not be extended in this way. The property name must be
  // free: a second declaration of it with a different type does not compile.
  interface WordFiles {
    /**
     * Taken from the constant, so a key that is added or renamed above changes the interface
     * without a second edit. This relies on `satisfies`: with the annotation `: Words` the
     * constant would have the type Words, and the names of these keys would not get through to
     * here.
     */
    recipes: typeof words;
  }
}
