/*
 * Lists the company's recipes and the clients' own ones under a single search field. Each list has
 * its own read and its own ReadView, while matches filters both of them and also yields the hit
 * count for the search report. A click on a company recipe is reported first and then opens its
 * tab.
 */
import type { CompanyRecipeRow } from '@shared/nutrition/recipes';
import { containsText } from '@shared/text/contains-text';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, SearchInput, UIcon } from '@/components/ui';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useSearchReport } from '@/hooks/use-search-report';
import { useTablePermission } from '@/hooks/use-table-permission';
import { openTab } from '@/stores/layout-store';
import { ClientRecipeCard, CompanyRecipeCard } from '../components/recipe-cards';
import { useClientRecipes, useCompanyRecipes } from '../hooks/use-recipes';
import { localizedRecipeView } from '../lib/personal-recipe';
import { newRecipeTab, recipeTab } from '../lib/recipe-tabs';

/**
 * The least that matches needs, so that a company row and a localized client recipe both fit.
 */
interface Searchable {
  readonly name: string;
  readonly description: string | null;
}

export function RecipeListPage() {
  const { t, i18n } = useTranslation();
  const { canCreate } = useTablePermission('company_recipes');
  const [search, setSearch] = useState('');
  const company = useCompanyRecipes();
  const client = useClientRecipes();
  const create = () => openTab(newRecipeTab(t('nutrition.recipes.new')));
  useCreateRequest('recipe', create);

  // Only picks the texts for an empty list. Blanks alone do not count as a search.
  const isSearching = search.trim() !== '';
  const matches = ({ name, description }: Searchable) => containsText(search, name, description);
  // Stays undefined until both reads have data, so that no count of just one list is reported.
  // With 3 hits in the company list and 2 among the clients, the count is 5.
  const found =
    company.data &&
    client.data &&
    [...company.data, ...client.data.map((row) => localizedRecipeView(row, i18n.language))].filter(
      matches,
    );
  const reportClick = useSearchReport('recipe', 'library', search, found?.length);
  const open = (recipe: CompanyRecipeRow) => {
    // Passes the company hits in the order in which their cards appear, without the client
    // recipes.
    reportClick(recipe.id, company.data?.filter(matches) ?? []);
    openTab(recipeTab(recipe));
  };
  // The value of empty is a text key and, with “Hint” added, a second one: noClient leads to
  // noClient and noClientHint. The hint is about a library without recipes, so it is left out when
  // a search finds nothing.
  const grid = (cards: readonly ReactNode[], empty: 'noCompany' | 'noClient') =>
    cards.length > 0 ? (
      <div className="grid grid-cols-[repeat(auto-fill,minmax(316px,1fr))] gap-3">{cards}</div>
    ) : (
      <EmptyState
        icon="book"
        title={isSearching ? t('common.nothingFound') : t(`nutrition.recipes.${empty}`)}
        description={!isSearching && t(`nutrition.recipes.${empty}Hint`)}
      />
    );

  return (
    <PageFrame
      title={t('nutrition.recipes.title')}
      actions={
        canCreate && (
          <Button onClick={create}>
            <UIcon name="plus" size={14} />
            {t('nutrition.recipes.new')}
          </Button>
        )
      }
    >
      <SearchInput
        value={search}
        onChange={setSearch}
        placeholder={t('nutrition.recipes.search')}
        className="max-w-80"
      />
      <h2 className="font-semibold">{t('nutrition.recipes.company')}</h2>
      <ReadView read={company}>
        {(rows) =>
          grid(
            rows
              .filter(matches)
              .map((row) => (
                <CompanyRecipeCard key={row.id} recipe={row} onOpen={() => open(row)} />
              )),
            'noCompany',
          )
        }
      </ReadView>
      <h2 className="mt-4 font-semibold">{t('nutrition.recipes.client')}</h2>
      <ReadView read={client}>
        {(rows) =>
          grid(
            rows.flatMap((row) => {
              // The search runs on the localized view, so it compares the wording in the reader's
              // language where there is one. flatMap translates and filters in one pass, since an
              // empty array adds no card.
              const view = localizedRecipeView(row, i18n.language);
              return matches(view) ? (
                <ClientRecipeCard key={row.id} recipe={row} view={view} />
              ) : (
                []
              );
            }),
            'noClient',
          )
        }
      </ReadView>
    </PageFrame>
  );
}
