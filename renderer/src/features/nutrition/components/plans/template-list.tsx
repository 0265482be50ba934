import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, EmptyState, ErrorState, SearchInput, Spinner } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { ChoiceList } from '@/features/workouts/components/plans/choice-list';
import { enumLabel } from '@/lib/enum-label';
import { useNutritionTemplates } from '../../hooks/use-nutrition-templates';

const SEARCH_ABOVE = 5;

interface TemplateListProps {
  selectedId: string | null;
  onSelect: (id: string) => void;
}

export function TemplateList(choice: TemplateListProps) {
  const { t } = useTranslation();
  // Null until somebody types: a field that was just cleared must not vanish under the cursor.
  const [typed, setTyped] = useState<string | null>(null);
  const search = typed ?? '';
  const { templates, paging, isLoading, isFetching, error, refetch } = useNutritionTemplates(
    search.trim(),
    { followNavigation: false },
  );
  return (
    <div className="flex flex-col gap-2">
      {(typed !== null || templates.length > SEARCH_ABOVE) && (
        <SearchInput
          value={search}
          onChange={setTyped}
          placeholder={t('nutrition.plan.searchTemplates')}
        />
      )}
      {isLoading && <Spinner size="sm" />}
      {error && (
        <ErrorState
          title={t('templateFolders.loadTemplatesError')}
          error={error}
          onRetry={refetch}
          retryDisabled={isFetching}
        />
      )}
      {!isLoading && !error && templates.length === 0 && (
        <EmptyState
          icon="carrot"
          title={t('nutrition.plan.noTemplates')}
          description={t(
            search ? 'nutrition.plan.noTemplatesSearch' : 'nutrition.plan.createTemplateFirst',
          )}
        />
      )}
      <ChoiceList
        {...choice}
        label={t('nutrition.plan.templates')}
        items={templates.map((item) => ({
          ...item,
          description: (
            <>
              {item.category && (
                <Badge className="mr-2">{enumLabel(t, 'nutritionCategory', item.category)}</Badge>
              )}
              {item.description}
            </>
          ),
        }))}
      />
      <PageNavigation paging={paging} />
    </div>
  );
}
