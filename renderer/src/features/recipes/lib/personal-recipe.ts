/** A recipe in the form that the clients' apps keep. */
import { asRecord, isRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import { jsonList, jsonRecord } from '@shared/core/json-column';
import { overlayOnWireRaw } from '@shared/core/wire-raw';
import type { MacroSnapshot } from '@shared/nutrition/food-snapshot';
import type { PersonalRecipeRow } from '@shared/nutrition/recipes';
import { type CompanyRecipeData, saysSomething, storedQuantity } from './recipe-data';

/**
 * An empty base has no raw keys to carry along, so only the given fields remain, less those that
 * are undefined.
 */
const withoutUnset = (fields: UnknownRecord) => overlayOnWireRaw({}, fields);

/**
 * Nutrients of an ingredient count for its whole line, those of `perServing` for one serving.
 * Blank lines are filtered out before numbering: an id would make every line say something, and
 * numbering first would leave gaps. Lentils with 200 and "g" become id "1" with portion "200 g";
 * salt with only "pinch" becomes id "2" with portion "pinch".
 */
export const toPersonalRecipeData = (data: CompanyRecipeData, perServing: MacroSnapshot) =>
  withoutUnset({
    servings: data.servings,
    ingredients: data.ingredients
      .map(({ name, quantity, unit, foodDatabaseId, macros, notes }) =>
        withoutUnset({
          foodName: name,
          portionSize: [storedQuantity(quantity), unit].filter(Boolean).join(' '),
          foodDatabaseId,
          calories: macros.calories,
          proteinG: macros.protein_g,
          carbsG: macros.carbs_g,
          fatG: macros.fat_g,
          fiberG: macros.fiber_g,
          notes: notes || undefined,
        }),
      )
      .filter(saysSomething)
      // Translations find their ingredient by this id alone.
      .map((ingredient, index) => ({ id: String(index + 1), ...ingredient })),
    cookingSteps: data.steps
      .map(({ text, durationMinutes, imageMediaId }) =>
        withoutUnset({ instruction: text, durationMinutes, imageMediaId }),
      )
      .filter(saysSomething)
      .map((step, index) => ({ stepNumber: index + 1, ...step })),
    tags: data.tags.length > 0 ? data.tags : undefined,
    caloriesPerServing: perServing.calories,
    proteinPerServing: perServing.protein_g,
    carbsPerServing: perServing.carbs_g,
    fatPerServing: perServing.fat_g,
    fiberPerServing: perServing.fiber_g,
  });

/**
 * The position counts only when an item has neither id nor step number. The map in `merge`
 * compares strictly, so an id "1" doesn't match an id 1.
 */
const identityOf = (item: unknown, index: number) =>
  asRecord(item).id ?? asRecord(item).stepNumber ?? index;

/** What a translation doesn't restate, such as a step's photo, survives. */
function merge(base: unknown, translated: unknown): unknown {
  // The base decides length and order. A translated item without a counterpart is dropped, and a
  // base item without a translation is returned unchanged.
  if (Array.isArray(base) && Array.isArray(translated)) {
    const byIdentity = new Map(translated.map((item, index) => [identityOf(item, index), item]));
    return base.map((item, index) => merge(item, byIdentity.get(identityOf(item, index))));
  }
  // Null or undefined in the translation keeps the base value, but an empty string replaces it.
  if (!isRecord(base) || !isRecord(translated)) return translated ?? base;
  return Object.fromEntries(
    Object.keys({ ...base, ...translated }).map((key) => [key, merge(base[key], translated[key])]),
  );
}

export function localizedRecipeView(row: PersonalRecipeRow, language: string) {
  const translations = jsonRecord(row.translations);
  // The exact tag wins; otherwise "en-GB" falls back to "en".
  const found = translations[language] ?? translations[language.split('-')[0] ?? ''];
  const translation = asRecord(found);
  const data = asRecord(merge(jsonRecord(row.data), jsonRecord(translation.data)));
  // Counts are taken from the merged data, with steps under either spelling of their key. Without
  // a translation the row's own texts are shown and `isMerged` is false.
  return {
    name: textOrNull(translation.name) ?? row.name,
    description: textOrNull(translation.description) ?? row.description,
    data,
    ingredientCount: jsonList(data.ingredients).length,
    stepCount: jsonList(data.cookingSteps ?? data.cooking_steps).length,
    isMerged: isRecord(found),
  };
}
