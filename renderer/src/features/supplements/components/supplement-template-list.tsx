import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { EmptyState, ErrorState, SearchInput, Spinner } from '@/components/ui';
import { PageNavigation } from '@/components/ui/page-navigation';
import { ChoiceList } from '@/features/workouts/components/plans/choice-list';
import { useSupplementTemplates } from '../hooks/use-supplement-templates';

const SEARCH_ABOVE = 5;

interface SupplementTemplateListProps {
  selectedId: string | null;
  onSelect: (id: string) => void;
}

export function SupplementTemplateList({ selectedId, onSelect }: SupplementTemplateListProps) {
  const { t } = useTranslation();
  const [search, setSearch] = useState('');
  const { templates, paging, isLoading, isFetching, error, refetch } = useSupplementTemplates(
    search.trim(),
    { followNavigation: false },
  );
  return (
    <div className="flex flex-col gap-2">
      {(search || paging.total > SEARCH_ABOVE) && (
        <SearchInput
          value={search}
          onChange={setSearch}
          placeholder={t('supplements.plan.searchTemplates')}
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
          icon="flask"
          title={t('supplements.plan.noTemplates')}
          description={t(
            search ? 'supplements.plan.noTemplatesSearch' : 'supplements.plan.createTemplateFirst',
          )}
        />
      )}
      <ChoiceList
        label={t('supplements.list.title')}
        items={templates}
        selectedId={selectedId}
        onSelect={onSelect}
      />
      <PageNavigation paging={paging} />
    </div>
  );
}
