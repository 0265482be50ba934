/*
 * Shows one recipe in a tab, either as a blank form or filled from a stored company recipe.
 * RecipeEditorPage chooses by the id, StoredRecipe finds the row in the company list and waits for
 * it, and RecipeForm gives the row to useRecipeEditor and spreads the resulting values over the
 * parts of the page. What the parts change goes back through editor.edit.
 */
import type { CompanyRecipeRow } from '@shared/nutrition/recipes';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState } from '@/components/ui';
import { LoadingState } from '@/components/ui/loading-state';
import type { PageProps } from '@/features/contribution';
import { useActorScope } from '@/hooks/use-actor-scope';
import { useTablePermission } from '@/hooks/use-table-permission';
import { IngredientList } from '../components/ingredient-list';
import { MacrosCard } from '../components/macros-card';
import { RecipeDetails } from '../components/recipe-details';
import { RecipeHeader } from '../components/recipe-header';
import { StepList } from '../components/step-list';
import { useRecipeEditor } from '../hooks/use-recipe-editor';
import { useCompanyRecipes } from '../hooks/use-recipes';
import type { CompanyRecipeData } from '../lib/recipe-data';
import { isNewRecipeId } from '../lib/recipe-tabs';

export function RecipeEditorPage({ params: { recipeId } }: PageProps) {
  // A different key makes React mount the page content anew, so the opened row and the edits of
  // one actor or recipe are not carried over to the next.
  const key = `${useActorScope()}:${recipeId}`;
  return isNewRecipeId(recipeId) ? (
    <RecipeForm key={key} initial={null} />
  ) : (
    <StoredRecipe key={key} recipeId={recipeId} />
  );
}

function StoredRecipe({ recipeId }: { recipeId: string | undefined }) {
  const { t } = useTranslation();
  const { data, error, isFetching, refetch } = useCompanyRecipes();
  const listed = data?.find(({ id }) => id === recipeId);
  // Kept, so that unsaved edits stay on screen when somebody deletes the recipe.
  const [opened, setOpened] = useState(listed);
  // Setting state while rendering makes React render again at once, now with the row. The check
  // for opened stops this after one round and also keeps the first row: a later fetch with a newer
  // one does not replace what the form started from.
  if (listed && !opened) setOpened(listed);

  // Comes before the error check, so that a failed refetch does not take the open form away.
  if (opened) return <RecipeForm initial={opened} />;
  if (error)
    return (
      <ErrorState
        title={t('nutrition.recipes.loadFailedTitle')}
        error={error}
        onRetry={refetch}
        className="pt-24"
      />
    );
  // A list without the recipe may just be out of date, so “not found” has to wait until no fetch
  // is running.
  return !data || isFetching ? (
    <LoadingState />
  ) : (
    <EmptyState icon="book" title={t('nutrition.recipes.notFound')} />
  );
}

function RecipeForm({ initial }: { initial: CompanyRecipeRow | null }) {
  const { t } = useTranslation();
  const editing = useRecipeEditor(initial);
  const { editor, values, baseline, action, refused } = editing;
  // Only these two refusals belong at the name field. The code is also the last part of the text
  // key.
  const isNameRefused = refused === 'nameRequired' || refused === 'nameTaken';
  const { data } = values;
  const rights = useTablePermission('company_recipes');
  const canWrite = baseline ? rights.canEdit : rights.canCreate;
  // Replaces only the given fields inside data: change({ steps }) keeps the ingredients.
  // RecipeDetails calls editor.edit directly, because its fields sit beside data and not only
  // within it.
  const change = (fields: Partial<CompanyRecipeData>) =>
    editor.edit((before) => ({ data: { ...before.data, ...fields } }));

  // The header stays outside the fieldset, which disables the form controls within it when it is
  // disabled itself.
  return (
    <div className="@container flex h-full flex-col">
      <RecipeHeader editing={editing} canWrite={canWrite} canDelete={rights.canDelete} />
      <div className="relative min-h-0 flex-1 overflow-y-auto">
        <fieldset
          disabled={!canWrite || action === 'reload' || action === 'delete'}
          className="contents"
        >
          {/* A fieldset does not pass its height on. */}
          <div className="flex min-h-full @min-[1000px]:flex-row flex-col">
            <div className="flex min-w-0 flex-1 flex-col gap-6 p-6">
              <RecipeDetails
                values={values}
                nameError={isNameRefused ? t(`nutrition.recipes.${refused}`) : undefined}
                onChange={(fields) => editor.edit(() => fields)}
              />
              <IngredientList
                ingredients={data.ingredients}
                onChange={(ingredients) => change({ ingredients })}
              />
              <StepList
                steps={data.steps}
                isBusy={editing.isBusy}
                onAddImage={editing.addStepImage}
                onChange={(steps) => change({ steps })}
              />
            </div>
            <div className="@min-[1000px]:w-85 max-w-160 shrink-0 border-hairline @min-[1000px]:border-l p-6">
              <MacrosCard data={data} onChange={change} />
            </div>
          </div>
        </fieldset>
      </div>
    </div>
  );
}
