/*
 * Seeds the demo's recipes in two forms: a company recipe for staff, and a personal copy that
 * belongs to a client. One pass over RECIPES writes both, and both take their calories from
 * caloriesOf, so the figures agree. The position in the list matters, since it decides
 * publication, the client who gets the copy, the favourite and the dates.
 */
import type { DataContext } from '../data/demo-data';

/**
 * The figures per serving are written by hand. Nothing derives them from the ingredients, so
 * changing a quantity calls for adjusting them too.
 */
const RECIPES = [
  {
    name: 'Overnight Oats mit Beeren',
    english: 'Overnight oats with berries',
    category: 'breakfast',
    servings: 1,
    perServing: { protein_g: 28, carbs_g: 52, fat_g: 8, fiber_g: 10 },
    ingredients: { Haferflocken: 60, Skyr: 180, Heidelbeeren: 100, Chiasamen: 10 },
    steps: ['Haferflocken, Skyr und Chiasamen verrühren.', 'Über Nacht kühlen, Beeren darüber.'],
  },
  {
    name: 'Linsencurry mit Spinat',
    category: 'dinner',
    servings: 4,
    perServing: { protein_g: 22, carbs_g: 44, fat_g: 13, fiber_g: 11 },
    ingredients: { 'Rote Linsen': 300, Kokosmilch: 250, Blattspinat: 200, Tomaten: 400 },
    steps: ['Linsen mit Tomaten und Kokosmilch 15 Minuten köcheln.', 'Spinat unterheben.'],
  },
  {
    name: 'Hähnchen-Reis-Bowl',
    category: 'lunch',
    servings: 2,
    perServing: { protein_g: 45, carbs_g: 62, fat_g: 9, fiber_g: 6 },
    ingredients: { Hähnchenbrust: 300, Basmatireis: 150, Brokkoli: 300, Sesamöl: 10 },
    steps: ['Reis kochen, Brokkoli dämpfen.', 'Hähnchen in Streifen anbraten und anrichten.'],
  },
];

type Recipe = (typeof RECIPES)[number];

/**
 * Counts 4 kcal per gram of protein and carbohydrates and 9 per gram of fat; fibre is left out.
 * The oats come to 4 * (28 + 52) + 9 * 8 = 392.
 */
const caloriesOf = ({ perServing: { protein_g, carbs_g, fat_g } }: Recipe) =>
  4 * (protein_g + carbs_g) + 9 * fat_g;

/**
 * The macros hold for one serving, not for the whole recipe: the curry for four is stored with 381
 * calories.
 */
const companyData = (recipe: Recipe) => ({
  servings: recipe.servings,
  ingredients: Object.entries(recipe.ingredients).map(([name, quantity]) => ({
    name,
    quantity,
    unit: 'g',
  })),
  steps: recipe.steps.map((text) => ({ text })),
  tags: ['Meal Prep'],
  macros: { calories: caloriesOf(recipe), ...recipe.perServing },
});

/** The clients' app has its own form of a recipe. */
const personalData = (recipe: Recipe) => ({
  servings: recipe.servings,
  ingredients: Object.entries(recipe.ingredients).map(([foodName, grams], index) => ({
    id: String(index + 1),
    foodName,
    portionSize: `${grams} g`,
  })),
  cookingSteps: recipe.steps.map((instruction, index) => ({ stepNumber: index + 1, instruction })),
  caloriesPerServing: caloriesOf(recipe),
  proteinPerServing: recipe.perServing.protein_g,
  carbsPerServing: recipe.perServing.carbs_g,
  fatPerServing: recipe.perServing.fat_g,
});

/** Two published recipes and a draft; three clients each keep a version of one. */
export function fill({ seed, add, people }: DataContext): void {
  // Indexes 0 and 1 are published, so a recipe added at the end becomes another draft, while one
  // inserted earlier turns a published recipe into a draft.
  for (const [index, recipe] of RECIPES.entries()) {
    const { name, category } = recipe;
    const common = { name, category, description: null, difficulty: 'easy' };
    add(
      'company_recipes',
      {
        id: seed.id('recipe', name),
        ...common,
        data: companyData(recipe),
        is_published: index < 2,
        company_id: people.companyId,
        created_by: people.owner.id,
      },
      seed.instant(-60 + index),
    );

    const client = people.clients[index];
    // With fewer clients than recipes, the company recipe is still added and only the personal
    // copy is skipped.
    if (!client) continue;
    // The copy has a seed key of its own, so its id differs from that of the company recipe. Its
    // times_cooked falls with the index, 9, 5 and 1, and a fourth recipe would get -3.
    const id = seed.id('personal-recipe', name);
    add(
      'personal_recipes',
      {
        id,
        ...common,
        user_id: client.id,
        is_favorite: index === 0,
        times_cooked: 9 - 4 * index,
        data: personalData(recipe),
        translations: recipe.english && { en: { name: recipe.english } },
      },
      seed.instant(-20 + index),
    );
  }
}
