/*
 * Draws the recipe cards of a library, one kind for the company's recipes and one for a client's
 * own. The company card parses the stored data itself and opens the recipe on a click. The client
 * card gets a prepared view and is read-only. Both share the same layout classes, the category
 * badge and the way their facts are joined into one line.
 */
import type { CompanyRecipeRow, PersonalRecipeRow } from '@shared/nutrition/recipes';
import { useTranslation } from 'react-i18next';
import { LibraryDescription } from '@/components/library/library-description';
import { Badge, UIcon } from '@/components/ui';
import { enumLabel } from '@/lib/enum-label';
import { formatDate, formatNumber } from '@/lib/format';
import type { localizedRecipeView } from '../lib/personal-recipe';
import { effectiveMacros, parseCompanyRecipeData } from '../lib/recipe-data';

const CARD = 'flex size-full flex-col gap-1 rounded-card border border-hairline p-3 text-left';
const HEAD = 'flex w-full items-center gap-2';
const FACTS = 'figures flex flex-wrap items-center gap-2 text-2xs text-foreground-muted';

/**
 * Exported because the header of the recipe editor shows the same badge.
 */
export function PublicationBadge({ isPublished }: { isPublished: boolean }) {
  const { t } = useTranslation();
  return (
    <Badge variant={isPublished ? 'success' : 'default'}>
      {t(isPublished ? 'nutrition.recipes.published' : 'nutrition.recipes.draft')}
    </Badge>
  );
}

/**
 * An empty category returns the empty string, for which React shows nothing.
 */
function CategoryBadge({ category }: { category: string }) {
  const { t } = useTranslation();
  return (
    category && (
      <Badge variant="secondary">{enumLabel(t, 'recipeCategory', category, category)}</Badge>
    )
  );
}

export function CompanyRecipeCard({
  recipe,
  onOpen,
}: {
  recipe: CompanyRecipeRow;
  onOpen(): void;
}) {
  const { t } = useTranslation();
  // The stored data is parsed before use, and the counts and calories below rely on the parsed
  // form.
  const data = parseCompanyRecipeData(recipe.data);
  const { calories } = effectiveMacros(data);
  // Calories that are unknown become false and are filtered out before joining, so no stray
  // separator remains. A known 0 is still shown, as the check is against undefined.
  const facts = [
    t('nutrition.recipes.ingredientCount', { count: data.ingredients.length }),
    t('nutrition.recipes.stepCount', { count: data.steps.length }),
    calories !== undefined && `${formatNumber(calories)} kcal`,
  ];
  // The whole card is one button, which is why its contents are spans. The name may be cut off, so
  // its title holds the full text.
  return (
    <LibraryDescription description={recipe.description}>
      <button type="button" onClick={onOpen} className={`${CARD} hover:border-edge`}>
        <span className={HEAD}>
          <span title={recipe.name} className="truncate font-medium">
            {recipe.name}
          </span>
          <span className="ml-auto flex">
            <PublicationBadge isPublished={recipe.is_published} />
          </span>
        </span>
        <span className={FACTS}>
          <CategoryBadge category={recipe.category} />
          {facts.filter(Boolean).join(' · ')}
        </span>
        <span className="figures text-2xs text-foreground-subtle">
          {formatDate(recipe.updated_at)}
        </span>
      </button>
    </LibraryDescription>
  );
}

/**
 * There is no onOpen here: the card is an article, not a button. It can take focus all the same,
 * so that its description can be reached by keyboard.
 */
export function ClientRecipeCard({
  recipe,
  view,
}: {
  recipe: PersonalRecipeRow;
  /**
   * Built by the caller, and tied to the return type of localizedRecipeView so that the two can't
   * drift apart.
   */
  view: ReturnType<typeof localizedRecipeView>;
}) {
  const { t } = useTranslation();
  const favorite = t('nutrition.recipes.favorite');
  // A recipe that was never cooked yields false for the last fact, which is filtered out, so the
  // line ends with the steps.
  const facts = [
    t('nutrition.recipes.ingredientCount', { count: view.ingredientCount }),
    t('nutrition.recipes.stepCount', { count: view.stepCount }),
    recipe.times_cooked > 0 && t('nutrition.recipes.timesCooked', { count: recipe.times_cooked }),
  ];
  return (
    <LibraryDescription description={view.description}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the focus shows its description */}
      <article tabIndex={0} aria-label={view.name} className={CARD}>
        <span className={HEAD}>
          <span title={view.name} className="truncate font-medium">
            {view.name}
          </span>
          {recipe.is_favorite && (
            <UIcon
              name="star"
              size={14}
              title={favorite}
              label={favorite}
              className="text-warning-ink"
            />
          )}
          <Badge className="ml-auto shrink-0">{t('nutrition.recipes.readOnly')}</Badge>
        </span>
        <span className={FACTS}>
          <CategoryBadge category={recipe.category} />
          {facts.filter(Boolean).join(' · ')}
          {view.isMerged && (
            <span title={t('nutrition.recipes.mergedHint')} className="text-info-ink">
              {t('nutrition.recipes.merged')}
            </span>
          )}
        </span>
      </article>
    </LibraryDescription>
  );
}
